/*
 * Turns account keys into labels and offers them as choices. A key is a chart code alone, or a
 * code joined with the id of a party (under receivables) or a supplier (under payables). The
 * option lists build such keys, and the label and the check split them again to look up what they
 * name.
 */
import { recordChoices } from '#kit/fields/namedChoices.ts'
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
import { parties } from './party.ts'
import { suppliers } from './supplier.ts'

/**
 * Tries party, supplier and chart account in that order. An id that finds nobody falls back to the
 * account's label, and an unknown code is shown bare.
 */
export function accountLabel(books: AgencyBooks, key: string): string {
  const [code, id] = splitAccountKey(key)
  const party = id ? findRecord(books, parties, id) : undefined
  if (party) return `${party.name} (${party.party_type})`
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
  // An id under a code other than these two is refused, even if its record exists.
  return code === accounts.payables && findRecord(books, suppliers, id) !== undefined
}

export interface AccountOption {
  value: string
  label: string
}

const optionOf = ({ code, name }: LedgerAccount): AccountOption => ({ value: code, label: `${code} — ${name}` })

/** Every account of the chart, then every party and every supplier. */
export function accountOptions(books: AgencyBooks): AccountOption[] {
  // Kept because the labels below read `clients[at]`, which relies on `recordChoices` giving one
  // choice per record in the same order.
  const clients = listAgencyRecords(books, parties)
  return [
    ...chartAccounts(books).map(optionOf),
    ...recordChoices(clients).map(({ value, label }, at) => ({
      value: accountKey(accounts.receivables, value),
      label: `${label} (${clients[at].party_type})`,
    })),
    ...recordChoices(listAgencyRecords(books, suppliers)).map(({ value, label }) => ({
      value: accountKey(accounts.payables, value),
      label: `${label} (Supplier)`,
    })),
  ]
}

/** Where money can be received into or paid from. */
export const cashBankOptions = (books: AgencyBooks): AccountOption[] => cashBankAccounts(books).map(optionOf)
