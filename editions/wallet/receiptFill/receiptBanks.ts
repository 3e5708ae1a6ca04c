/*
 * Finds which banks and wallets a receipt names and where, so that the parser can tell the shop's
 * side from the customer's. The name table is compiled once into patterns, whose order decides
 * which name wins when two overlap.
 */
import { bankCatalogue } from '../accounts/bankCatalogue.ts'

/** How receipts write the banks and wallets. A text stands before any shorter one that it contains. */
const namesByCode = {
  EPB: ['easypaisa bank', 'telenor microfinance'],
  EP: ['easypaisa', 'easy paisa'],
  JC: ['jazzcash', 'jazz cash'],
  NP: ['nayapay'],
  SP: ['sadapay'],
  UP: ['upaisa'],
  ZI: ['zindigi'],
  KN: ['konnect'],
  HBM: ['hbl microfinance'],
  HMB: ['habib metro'],
  BAH: ['al habib', 'al-habib'],
  HBL: ['habib bank', 'hbl'],
  MIB: ['mcb islamic'],
  MCB: ['mcb'],
  UBL: ['united bank', 'ubl'],
  ABL: ['allied bank', 'abl'],
  ABP: ['al baraka'],
  APN: ['apna microfinance'],
  ASK: ['askari'],
  BAF: ['alfalah'],
  BIP: ['bankislami', 'bank islami'],
  BOK: ['bank of khyber'],
  BOP: ['bank of punjab', 'bop'],
  DIB: ['dubai islamic'],
  FBL: ['faysal bank'],
  FMB: ['finca'],
  FWB: ['first women'],
  JS: ['js bank'],
  KMB: ['khushhali'],
  MMB: ['mobilink microfinance'],
  MZN: ['meezan'],
  NBP: ['national bank', 'nbp'],
  NRS: ['nrsp'],
  SCB: ['standard chartered'],
  SDB: ['sindh bank'],
  SLK: ['silkbank', 'silk bank'],
  SNR: ['soneri'],
  UMB: ['u microfinance'],
  ZTB: ['zarai taraqiati', 'ztbl'],
}

/**
 * Names of up to three letters must stand as whole words, or "available" would name ABL. The g
 * flag is required by matchAll.
 */
const receiptBankTable = Object.entries(namesByCode).flatMap(([code, names]) =>
  names.map((name) => ({ code, pattern: new RegExp(name.length <= 3 ? `\\b${name}\\b` : name, 'g') })),
)

/**
 * A code that the catalogue lacks counts as no wallet.
 */
export const isWalletCode = (code: string): boolean =>
  bankCatalogue.some((entry) => entry.code === code && entry.kind === 'wallet')

/**
 * `end` is exclusive, so two hits that merely touch do not overlap.
 */
export interface BankHit {
  code: string
  start: number
  end: number
}

/** The banks and wallets that a lower-case text names, in its order. */
export function findBankHits(text: string): BankHit[] {
  const hits: BankHit[] = []
  for (const { code, pattern } of receiptBankTable)
    for (const { index: start, 0: name } of text.matchAll(pattern)) {
      const end = start + name.length
      // The earlier table entry keeps the place: in "mcb islamic" MIB takes 0 to 11, and MCB at 0
      // to 3 is then skipped.
      if (!hits.some((hit) => start < hit.end && hit.start < end)) hits.push({ code, start, end })
    }
  // Hits were collected in table order, but callers search them by position in the text.
  return hits.sort((a, b) => a.start - b.start)
}
