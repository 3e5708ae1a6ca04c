/*
 * Carries out the changes to the chart of accounts inside a transaction. Each operation opens a
 * batch under ledger:c, refuses input that breaks a rule, and then writes the record and an
 * activity through that same batch. The checks come before the first write, and the code below a
 * refusal is written for input that has passed it. Heads live in accountHeads and accounts in
 * ownAccounts; an account points to its head through l2, a sub head through parent.
 */
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { listAgencyRecords, sumIn } from '../../access/record.ts'
import {
  type AccountGroup,
  accountHeads,
  cashBankHeads,
  findAccount,
  type HeadRecord,
  isCashOrBank,
  type LedgerAccount,
  ownAccounts,
} from '../../posting/accounts.ts'
import {
  addActivity,
  deleteWithActivity,
  openBatch,
  saveWithActivity,
  softDelete,
  stampRecord,
} from '../../posting/batch.ts'
import { postLedgerLine, turnoverBook } from '../../posting/ledgerLine.ts'
import { postings } from '../../posting/postings.ts'

/**
 * Here head is the account group, while l2 holds the id of the head that the account hangs under;
 * deleteAccountHead searches by that id.
 */
interface NewAccount extends Pick<LedgerAccount, 'code' | 'name' | 'nature' | 'l2'> {
  head: AccountGroup
  opening?: number
  /** of the opening balance; today when empty */
  date?: string
}

/**
 * Stores the account and posts its opening balance in one batch. The code must be free and exactly
 * four digits, so 999 and 10030 are both refused.
 */
function createAccount(tx: Tx, { code, name, head, nature, l2, opening = 0, date }: NewAccount): void {
  const batch = openBatch(tx, 'ledger:c')
  if (!name || !code) refuse('Name aur Code zaroori hain')
  if (findAccount(tx, code)) refuse('Code duplicate hai!')
  if (!/^\d{4}$/.test(code)) refuse('Code 4 hindson ka hona chahiye.')
  // The code alone makes an account count as money.
  if (isCashOrBank(code) !== cashBankHeads.includes(l2))
    refuse('Cash aur Bank accounts ka code 1003 se 1099 tak hota hai, baqi accounts ka nahi.')
  stampRecord(batch, ownAccounts, { code, name, head, nature, l2, opening })
  // Nature alone decides the sign: an opening of 5000 is posted as 5000 for Dr and as -5000 for
  // Cr. The floor at zero keeps a negative figure from swapping the side.
  const amount = Math.max(0, opening)
  postLedgerLine(batch, postings.openingBalance(code, nature === 'Dr' ? amount : -amount), {
    desc: `Opening balance: ${name}`,
    dt: date,
    mode: 'Opening',
  })
  addActivity(batch, 'coa_add', `${code} ${name}`)
}

/**
 * Passing an id makes stampRecord change that record, where createAccount passes none. The code
 * for the activity comes from the record it returns, as the caller sends just id and name. Default
 * accounts have an empty id and so are refused here.
 */
function renameAccount(tx: Tx, id: string, name: string): void {
  const batch = openBatch(tx, 'ledger:c')
  if (!name || !id) refuse('Name zaroori hai')
  const { code } = stampRecord(batch, ownAccounts, { name }, id)
  addActivity(batch, 'coa_edit', `${code} ${name}`)
}

/**
 * An unknown code ends quietly, so deleting the same account twice is no error. An empty id marks
 * a default account, which stays, and so does an account for which turnoverBook holds a figure
 * other than zero.
 */
function deleteAccount(tx: Tx, code: string): void {
  const batch = openBatch(tx, 'ledger:c')
  const account = findAccount(tx, code)
  if (!account) return
  if (!account.id) refuse('Default account delete nahi ho sakta.')
  if (sumIn(tx, turnoverBook, code) !== 0) refuse('Is account mein entries hain — delete nahi ho sakta.')
  softDelete(batch, ownAccounts, account.id)
  addActivity(batch, 'coa_del', `${code} ${account.name}`)
}

function addAccountHead(tx: Tx, head: Pick<HeadRecord, 'head' | 'level' | 'name' | 'parent'>): string {
  const batch = openBatch(tx, 'ledger:c')
  if (!head.name) refuse('Name zaroori hai')
  return saveWithActivity(batch, accountHeads, head, '', 'coa_head')
}

/**
 * A head can be in use in two ways: as the parent of a sub head or as the l2 of an account. Either
 * blocks the deletion, since the dependent record would be left pointing at a deleted head.
 */
function deleteAccountHead(tx: Tx, id: string): void {
  const batch = openBatch(tx, 'ledger:c')
  const isUsed =
    listAgencyRecords(tx, accountHeads).some(({ parent }) => parent === id) ||
    listAgencyRecords(tx, ownAccounts).some(({ l2 }) => l2 === id)
  if (isUsed) refuse('Pehle is head ke andar wale accounts / sub heads delete karein.')
  deleteWithActivity(batch, accountHeads, id, 'coa_head_del')
}

/**
 * The parents are fixed ids, so these sub heads need no parent created first, unlike the
 * Consultants pair in seedAccountHeads.
 */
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
  // An empty parent makes a level 1 head, any other a level 2 head. The returned id lets a new
  // head serve at once as the parent of the next.
  const add = (head: AccountGroup, parent: string, name: string) =>
    saveWithActivity(batch, accountHeads, { head, level: parent ? 2 : 1, name, parent }, '', 'coa_head')
  // A head counts as present when both parent and name match, so the same name under another
  // parent does not stop it from being added.
  const missing = defaultSubHeads.filter(
    ([, parent, name]) => !stored.some((head) => head.parent === parent && head.name === name),
  )
  for (const subHead of missing) add(...subHead)
  // The Consultants pair is added together or not at all, judged by the name Consultants. With two
  // of the five sub heads present and no Consultants, the answer is 3 + 2 = 5; with Consultants
  // present it is 3.
  if (stored.some(({ name }) => name === 'Consultants')) return missing.length
  // The inner call runs first and yields the id under which Consultant Accounts is stored.
  add('Assets', add('Assets', '', 'Consultants'), 'Consultant Accounts')
  return missing.length + 2
}

/**
 * The chart's forms reach these through agencyCalls under the same names, so renaming one here
 * means renaming it there.
 */
export const chartOperations = {
  writes: { createAccount, renameAccount, deleteAccount, addAccountHead, deleteAccountHead, seedAccountHeads },
}
