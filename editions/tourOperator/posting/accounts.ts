import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, oneOf } from '#core/database/field.ts'
import { type AgencyBooks, agencyRecords, listAgencyRecords } from '../access/record.ts'

/** The codes of the built-in accounts. */
export const accounts = {
  cash: '1001',
  bank: '1002',
  receivables: '1100',
  vault: '1200',
  stock: '1300',
  payables: '2001',
  capital: '3001',
  ticketSales: '4001',
  packageSales: '4002',
  currencySales: '4003',
  hotelSales: '4004',
  visaSales: '4005',
  transportSales: '4006',
  serviceSales: '4007',
  counterSales: '4008',
  officeExpenses: '5001',
  supplierCost: '5002',
  bankCharges: '5003',
} as const

/** Their figures tell cost or profit, which not every user may see. */
export const costAccounts: readonly string[] = [accounts.stock, accounts.currencySales, accounts.supplierCost]

const accountGroups = ['Assets', 'Liabilities', 'Capital', 'Revenue', 'Expenses'] as const
export type AccountGroup = (typeof accountGroups)[number]

export interface LedgerAccount {
  code: string
  name: string
  group: AccountGroup
  /** the side on which its balance grows */
  nature: 'Dr' | 'Cr'
  /** empty for a built-in account, like `l2` and `created_by` */
  id: string
  /** the sub head under which it is filed */
  l2: string
  created_by: string
}

export const natureOf = (group: AccountGroup): LedgerAccount['nature'] =>
  group === 'Assets' || group === 'Expenses' ? 'Dr' : 'Cr'

const builtIn = (code: string, name: string, group: AccountGroup): LedgerAccount => ({
  code,
  name,
  group,
  nature: natureOf(group),
  id: '',
  l2: '',
  created_by: '',
})

const builtInAccounts = [
  builtIn(accounts.cash, 'Cash in Hand', 'Assets'),
  builtIn(accounts.bank, 'Bank Account', 'Assets'),
  builtIn(accounts.receivables, 'Client Receivables', 'Assets'),
  builtIn(accounts.vault, 'Forex Vault (FCY)', 'Assets'),
  builtIn(accounts.stock, 'Inventory Stock', 'Assets'),
  builtIn(accounts.payables, 'Supplier Payables', 'Liabilities'),
  builtIn(accounts.capital, 'Owner Capital', 'Capital'),
  builtIn(accounts.ticketSales, 'Ticket Sales Revenue', 'Revenue'),
  builtIn(accounts.packageSales, 'Package/Group Revenue', 'Revenue'),
  builtIn(accounts.currencySales, 'Forex Sale Revenue', 'Revenue'),
  builtIn(accounts.hotelSales, 'Hotel Revenue', 'Revenue'),
  builtIn(accounts.visaSales, 'Visa Revenue', 'Revenue'),
  builtIn(accounts.transportSales, 'Transport Revenue', 'Revenue'),
  builtIn(accounts.serviceSales, 'Other Services Revenue', 'Revenue'),
  builtIn(accounts.counterSales, 'Product Sales (POS)', 'Revenue'),
  builtIn(accounts.officeExpenses, 'Office Expenses', 'Expenses'),
  builtIn(accounts.supplierCost, 'Supplier Cost (COGS)', 'Expenses'),
  builtIn(accounts.bankCharges, 'Bank Charges', 'Expenses'),
]

/** The accounts that the agency has added. */
export const ownAccounts = agencyRecords('jd_cfg', 'acc_', {
  code: looseText(),
  name: looseText(),
  head: oneOf(...accountGroups),
  nature: oneOf('Dr', 'Cr'),
  l2: looseText(),
  opening: looseDecimal(),
})

/** The heads and sub heads that the agency has added to the chart. */
export const accountHeads = agencyRecords('jd_cfg', 'coh_', {
  head: oneOf(...accountGroups),
  level: looseInteger(1),
  name: looseText(),
  /** of a sub head: its head, a record or a built-in one such as "v:rcv" */
  parent: looseText(),
})

export type HeadRecord = DocOf<typeof accountHeads>

/** All accounts by code. Where two devices have given out the same code, it is the older account's. */
export function chartAccounts(books: AgencyBooks): LedgerAccount[] {
  const byCode = new Map(builtInAccounts.map((account) => [account.code, account]))
  for (const { uid, code, name, head, nature, l2, created_by } of listAgencyRecords(books, ownAccounts).toReversed())
    if (code && !byCode.has(code)) byCode.set(code, { code, name, group: head, nature, id: uid, l2, created_by })
  return [...byCode.values()].sort((a, b) => (a.code < b.code ? -1 : 1))
}

export const findAccount = (books: AgencyBooks, code: string): LedgerAccount | undefined =>
  builtInAccounts.find((account) => account.code === code) ??
  chartAccounts(books).find((account) => account.code === code)

export const isCashOrBank = (code: string): boolean => code.length === 4 && code.startsWith('10')

/** The built-in sub heads of the chart under which cash and bank accounts are filed. */
export const cashBankHeads = ['v:cash', 'v:bank']

export const cashBankAccounts = (books: AgencyBooks): LedgerAccount[] =>
  chartAccounts(books).filter(({ code }) => isCashOrBank(code))

export const paymentModes = ['Cash', 'Bank Transfer', 'Cheque'] as const

export const accountForMode = (mode: string): string => (mode === 'Cash' ? accounts.cash : accounts.bank)
export const modeForAccount = (code: string): string => (code === accounts.cash ? 'Cash' : 'Bank Transfer')

/** The account that a payment record went into or came from. */
export const paymentAccount = (payment: { acc?: string; pay_acc?: string }): string =>
  payment.acc || payment.pay_acc || accounts.cash

// An account key is a code, or a code with the party whose share of that account is meant: "1100|cli_…".

export const accountKey = (code: string, party = ''): string => (party ? `${code}|${party}` : code)

export function splitAccountKey(key: string): [code: string, party: string] {
  const at = key.indexOf('|')
  return at < 0 ? [key, ''] : [key.slice(0, at), key.slice(at + 1)]
}
