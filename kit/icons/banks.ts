/** The banks and wallets that shops hold accounts with. Their colour is that of the letter tile and of a new account. */
export const banks = {
  EP: { name: 'EasyPaisa', kind: 'wallet', colour: '#02853c' },
  JC: { name: 'JazzCash', kind: 'wallet', colour: '#c13234' },
  NP: { name: 'NayaPay', kind: 'wallet', colour: '#ad5002' },
  SP: { name: 'SadaPay', kind: 'wallet', colour: '#068076' },
  UP: { name: 'UPaisa', kind: 'wallet', colour: '#a03fa7' },
  ZI: { name: 'Zindigi', kind: 'wallet', colour: '#814ec6' },
  KN: { name: 'Konnect', kind: 'wallet', colour: '#017a9b' },
  ABL: { name: 'Allied Bank', kind: 'bank', colour: '#1b6ad4' },
  ABP: { name: 'Al Baraka Bank', kind: 'bank', colour: '#906606' },
  APN: { name: 'Apna Microfinance Bank', kind: 'bank', colour: '#5d7b05' },
  ASK: { name: 'Askari Bank', kind: 'bank', colour: '#585dd4' },
  BAF: { name: 'Bank Alfalah', kind: 'bank', colour: '#c13234' },
  BAH: { name: 'Bank AL Habib', kind: 'bank', colour: '#02853c' },
  BIP: { name: 'BankIslami', kind: 'bank', colour: '#a03fa7' },
  BOK: { name: 'Bank of Khyber', kind: 'bank', colour: '#ad5002' },
  BOP: { name: 'Bank of Punjab', kind: 'bank', colour: '#906606' },
  DIB: { name: 'Dubai Islamic Bank', kind: 'bank', colour: '#017a9b' },
  EPB: { name: 'Easypaisa Bank', kind: 'bank', colour: '#02853c' },
  FBL: { name: 'Faysal Bank', kind: 'bank', colour: '#1b6ad4' },
  FMB: { name: 'FINCA Microfinance Bank', kind: 'bank', colour: '#b83274' },
  FWB: { name: 'First Women Bank', kind: 'bank', colour: '#a03fa7' },
  HBL: { name: 'HBL', kind: 'bank', colour: '#068076' },
  HBM: { name: 'HBL Microfinance Bank', kind: 'bank', colour: '#017a9b' },
  HMB: { name: 'Habib Metro Bank', kind: 'bank', colour: '#585dd4' },
  JS: { name: 'JS Bank', kind: 'bank', colour: '#1b6ad4' },
  KMB: { name: 'Khushhali Microfinance Bank', kind: 'bank', colour: '#ad5002' },
  MCB: { name: 'MCB Bank', kind: 'bank', colour: '#5d7b05' },
  MIB: { name: 'MCB Islamic Bank', kind: 'bank', colour: '#02853c' },
  MMB: { name: 'Mobilink Microfinance Bank', kind: 'bank', colour: '#c13234' },
  MZN: { name: 'Meezan Bank', kind: 'bank', colour: '#814ec6' },
  NBP: { name: 'National Bank of Pakistan', kind: 'bank', colour: '#068076' },
  NRS: { name: 'NRSP Microfinance Bank', kind: 'bank', colour: '#906606' },
  SCB: { name: 'Standard Chartered', kind: 'bank', colour: '#1b6ad4' },
  SDB: { name: 'Sindh Bank', kind: 'bank', colour: '#c13234' },
  SLK: { name: 'Silkbank', kind: 'bank', colour: '#b83274' },
  SNR: { name: 'Soneri Bank', kind: 'bank', colour: '#ad5002' },
  UBL: { name: 'United Bank', kind: 'bank', colour: '#585dd4' },
  UMB: { name: 'U Microfinance Bank', kind: 'bank', colour: '#a03fa7' },
  ZTB: { name: 'Zarai Taraqiati Bank', kind: 'bank', colour: '#5d7b05' },
} satisfies Record<string, { name: string; kind: 'bank' | 'wallet'; colour: string }>

/**
 * The union of the codes above, such as 'EP' or 'MZN'. It stays this narrow because `banks` is
 * checked with `satisfies`; a `Record<string, …>` annotation there would widen the keys to plain
 * `string`. A bank added to the table joins the type by itself, and one removed turns code that
 * still names it as a `BankCode` into a type error.
 */
type BankCode = keyof typeof banks

/** The bank with this code in any letter case. */
export function findBank(code: string): BankCode | undefined {
  // The table's keys are all in capitals, so 'mzn' becomes 'MZN' and is found. Nothing else is
  // evened out: ' mzn' with a space stays unknown, and so does a full name, since 'easypaisa'
  // becomes 'EASYPAISA' while the key is 'EP'.
  const upper = code.toUpperCase()
  // The result is the key in capitals, not the bank's record, so a caller can index `banks` with
  // it directly. `Object.hasOwn` does not narrow a string's type, hence the cast, which holds only
  // because the same `upper` was just checked.
  return Object.hasOwn(banks, upper) ? (upper as BankCode) : undefined
}
