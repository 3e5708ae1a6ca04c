import { type AgencyBooks, findRecord, listAgencyRecords } from '../access/record.ts'
import {
  accountKey,
  accounts,
  cashBankAccounts,
  chartAccounts,
  findAccount,
  type LedgerAccount,
  splitAccountKey,
} from '../posting/accounts.ts'
import { type Party, parties } from './party.ts'
import { suppliers } from './supplier.ts'

const partyLabel = ({ name, party_type }: Party) => `${name} (${party_type})`

export function accountLabel(books: AgencyBooks, key: string): string {
  const [code, id] = splitAccountKey(key)
  const party = id ? findRecord(books, parties, id) : undefined
  if (party) return partyLabel(party)
  const supplier = id ? findRecord(books, suppliers, id) : undefined
  if (supplier) return `${supplier.name} (Supplier)`
  const account = findAccount(books, code)
  return account ? `${code} — ${account.name}` : code
}

/** Whether a line can be posted to this key: the account is in the chart, and the party still exists. */
export function isAccountKey(books: AgencyBooks, key: string): boolean {
  const [code, id] = splitAccountKey(key)
  if (!id) return findAccount(books, code) !== undefined
  if (code === accounts.receivables) return findRecord(books, parties, id) !== undefined
  return code === accounts.payables && findRecord(books, suppliers, id) !== undefined
}

export interface AccountOption {
  value: string
  label: string
}

const optionOf = ({ code, name }: LedgerAccount): AccountOption => ({ value: code, label: `${code} — ${name}` })

/** Every account of the chart, then every party and every supplier. */
export const accountOptions = (books: AgencyBooks): AccountOption[] => [
  ...chartAccounts(books).map(optionOf),
  ...listAgencyRecords(books, parties).map((party) => ({
    value: accountKey(accounts.receivables, party.uid),
    label: partyLabel(party),
  })),
  ...listAgencyRecords(books, suppliers).map(({ uid, name }) => ({
    value: accountKey(accounts.payables, uid),
    label: `${name} (Supplier)`,
  })),
]

/** Where money can be received into or paid from. */
export const cashBankOptions = (books: AgencyBooks): AccountOption[] => cashBankAccounts(books).map(optionOf)
