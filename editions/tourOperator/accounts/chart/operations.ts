import type { Tx } from '#core/database/Tx.ts'
import { listAgencyRecords } from '../../access/record.ts'
import { type AccountGroup, accountHeads } from '../../posting/accounts.ts'
import { openBatch, saveWithActivity } from '../../posting/batch.ts'

const defaultSubHeads: [head: AccountGroup, parent: string, name: string][] = [
  ['Assets', 'v:rcv', 'Staff Advances'],
  ['Assets', 'v:rcv', 'Security Deposits'],
  ['Liabilities', 'v:pay', 'Loans & Borrowings'],
  ['Expenses', 'v:exp', 'Salaries & Commission'],
  ['Revenue', 'v:inc', 'Other Income'],
]

/** Adds those of the usual heads that the chart lacks, and answers their number. */
function seedAccountHeads(tx: Tx): number {
  const batch = openBatch(tx, 'ledger:c')
  const stored = listAgencyRecords(tx, accountHeads)
  const add = (head: AccountGroup, parent: string, name: string) =>
    saveWithActivity(batch, accountHeads, { head, level: parent ? 2 : 1, name, parent }, '', 'coa_head')
  const missing = defaultSubHeads.filter(
    ([, parent, name]) => !stored.some((head) => head.parent === parent && head.name === name),
  )
  for (const subHead of missing) add(...subHead)
  if (stored.some(({ name }) => name === 'Consultants')) return missing.length
  add('Assets', add('Assets', '', 'Consultants'), 'Consultant Accounts')
  return missing.length + 2
}

export const seedOperations = { writes: { seedAccountHeads } }
