/*
 * Holds the writes of the wallet: entries, accounts and the closing of days. Each runs inside the
 * transaction it is given and stops at the first `refuse`. Entries are checked and their profit
 * reckoned here, so the profit is not taken from the caller. Edits and deletions end by looking
 * for deleted accounts that hold money again.
 */
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, markedKeys, removeDoc, restoreDoc } from '#core/database/documents/familyDocs.ts'
import { tally } from '#core/database/documents/tallies.ts'
import { readFields } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { storedChargesTable } from '#editions/shared/wallet/chargesTable.ts'
import {
  deleteWalletTx,
  refuseIfLocked,
  type WalletDayClosing,
  walletClosings,
} from '#editions/shared/wallet/walletClosing.ts'
import { cashId, type WalletTx, walletProfit, walletTallies, walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { type WalletAccount, walletAccounts } from '../accounts/walletAccount.ts'
import { type WalletTxValues, walletTxProblem } from './walletTxProblem.ts'

/** Refuses what the rules forbid, and gives the profit. `chosen` are the values that the user has just set. */
function checkedProfit(tx: Tx, values: WalletTxValues, chosen: Partial<WalletTxValues>): number {
  const problem = walletTxProblem(values, storedChargesTable(tx))
  if (problem) refuse(problem)
  // Looks up only the ids just set, so an old entry whose account is gone can still have its note
  // changed. An empty id and the cash are passed over, as neither is a listed account.
  for (const id of [chosen.accountId, chosen.toAccountId])
    if (id && id !== cashId && !liveDoc(tx, walletAccounts, id))
      refuse('Ye account ab list mein nahi. Doosra account chunein.')
  return roundMoney(walletProfit(values))
}

function addWalletTx(tx: Tx, uid: string, given: Partial<WalletTxValues>): WalletTx {
  // The entry is created at `tx.now` too, so the day that is checked is the day it falls on.
  refuseIfLocked(tx, tx.now)
  // Turns the partial input into a full set of fields, while `given` goes along separately to tell
  // which accounts the user chose.
  const values = readFields(walletTxs.fields, given) as WalletTxValues
  const profit = checkedProfit(tx, values, given)
  return createDoc(tx, walletTxs, { ...values, profit, createdAt: tx.now }, uid)
}

/** Figures that are reckoned from each other: of two counters that correct one entry, one has the say over them all. */
const amountKeys = ['amount', 'charges', 'cost', 'commission', 'udhaar'] as const

/** A form gives the entry as it has `seen` it: its figures were reckoned from those. */
function editWalletTx(tx: Tx, uid: string, changes: Partial<WalletTxValues>, seen?: WalletTx): WalletTx {
  // Looked up before the lock is asked, as the lock needs the time of the stored entry.
  const stored = liveDoc(tx, walletTxs, uid) ?? refuse('Ye transaction delete ho chuki hai.')
  // Goes by the day the entry was made: one from a closed day stays locked on the next, open day.
  refuseIfLocked(tx, stored.createdAt)
  // A figure sent along with its stored value does not count as changed.
  const isReckonedAnew = amountKeys.some((key) => key in changes && changes[key] !== stored[key])
  // Say the form saw charges of 20 and another counter has since stored 30. If the form sends 25,
  // all five figures come from what it saw, with 25 laid over them. If it sends only a note, this
  // is empty and the stored 30 stays.
  const amounts = isReckonedAnew ? Object.fromEntries(amountKeys.map((key) => [key, (seen ?? stored)[key]])) : {}
  const profit = checkedProfit(tx, { ...stored, ...amounts, ...changes }, changes)
  // Writes all five figures with the profit, also those the user left alone; the other branch
  // passes just the changes.
  if (isReckonedAnew) upsertDoc(tx, walletTxs.write({ ...amounts, ...changes, profit }, uid))
  else changeDoc(tx, walletTxs, uid, { ...changes, profit })
  // Changing the amount or the account can put money back into an account that was deleted when it
  // stood at zero.
  bringBackAccounts(tx)
  // Read again, so the caller gets the entry as it is now stored.
  return liveDoc(tx, walletTxs, uid)!
}

function removeWalletTx(tx: Tx, uid: string): void {
  deleteWalletTx(tx, uid)
  bringBackAccounts(tx)
}

const addWalletAccount = (tx: Tx, uid: string, values: Partial<WalletAccount>): WalletAccount =>
  createDoc(tx, walletAccounts, values, uid)

const editWalletAccount = (tx: Tx, uid: string, changes: Partial<WalletAccount>): WalletAccount =>
  changeDoc(tx, walletAccounts, uid, changes) ?? refuse('Ye account delete ho chuka hai.')

/**
 * The opening balance plus all that has moved since. `getDoc` is used because accounts marked as
 * deleted are asked about too, and their opening balance still counts. An opening of 47,500 and a
 * sale of 1,000 give 46,500.
 */
function heldIn(tx: Tx, uid: string): number {
  const stored = tx.getDoc(walletAccounts.collection, uid)
  return (stored ? walletAccounts.read(stored).openingBalance : 0) + tally(tx, walletTallies.moved, uid)
}

/** Money always stands in a listed account. After a pull, another counter may have used one that this one deleted. */
export function bringBackAccounts(tx: Tx): void {
  // Goes through the accounts marked as deleted and leaves alone those that hold nothing worth
  // showing.
  for (const uid of markedKeys(tx, walletAccounts))
    if (!showsAsZero(heldIn(tx, uid))) restoreDoc(tx, walletAccounts, uid)
}

/** Its money would leave the books with it. */
function deleteWalletAccount(tx: Tx, uid: string): void {
  const held = heldIn(tx, uid)
  // `refuse` ends the operation, so the removal below is reached only when the balance shows as
  // zero. The message names the other way out: marking the account as no longer in use.
  if (!showsAsZero(held))
    refuse(`Is account mein ${amountText(held)} hain. Ab istemal nahi hota to "Account chalu hai" band kar dein.`)
  removeDoc(tx, walletAccounts, uid)
}

type DayCount = Pick<WalletDayClosing, 'day' | 'expected' | 'counted' | 'note'>

/**
 * The key comes from the day, so closing a day again writes to the same document and sets a new
 * closing time.
 */
const closeWalletDay = (tx: Tx, count: DayCount): unknown =>
  upsertDoc(tx, walletClosings.write({ kind: 'meta', ...count, closedAt: tx.now }, walletClosings.keyOf(count.day)))

/**
 * Only the closing time is set back to 0; the counted and expected sums stay in the document.
 */
const reopenWalletDay = (tx: Tx, day: string): unknown =>
  changeDoc(tx, walletClosings, walletClosings.keyOf(day), { closedAt: 0 })

/**
 * `deleteWalletTx` is given the local `removeWalletTx`, since the imported function of that name
 * is followed there by the search for accounts to bring back.
 */
export const walletOperations = {
  writes: {
    addWalletTx,
    editWalletTx,
    deleteWalletTx: removeWalletTx,
    addWalletAccount,
    editWalletAccount,
    deleteWalletAccount,
    closeWalletDay,
    reopenWalletDay,
  },
}
