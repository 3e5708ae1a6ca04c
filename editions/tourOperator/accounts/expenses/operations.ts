/*
 * Saves and deletes expenses together with their ledger lines. A posted line is not changed: an
 * edit posts a reversal of the old values and then a new line, and a deletion posts just the
 * reversal. Both work in one batch, which also takes the activity entry.
 */
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { accountForMode } from '../../posting/accounts.ts'
import {
  addActivity,
  type Draft,
  openBatch,
  openSave,
  overwriteRecord,
  type SaveAs,
  softDelete,
  stampRecord,
} from '../../posting/batch.ts'
import { postRecordLine, postReversal } from '../../posting/ledgerLine.ts'
import { saveRecordPhoto } from '../../posting/pictures.ts'
import { type Expense, expenseLine, expenses, receiptSlot } from './expense.ts'

/** `picture` is the receipt, as base64. */
export function saveExpense(
  tx: Tx,
  entry: Draft<Expense> & { amount: number },
  as: SaveAs = '',
  picture?: string,
): string {
  const { batch, stored, repeated } = openSave(tx, expenses, as, 'expenses', 'quick:c')
  // A repeated save gives back its id before anything is checked or posted, so the money is not
  // booked twice.
  if (repeated) return repeated
  if (!(entry.amount > 0)) refuse('Amount zaroori hai')
  const payment_mode = entry.payment_mode || 'Cash'
  // An edit without a date keeps the stored day; a new expense falls to today. Without a `pay_acc`
  // the mode picks the account, so Cheque leads to 1002 in the test.
  const values = {
    ...entry,
    payment_mode,
    pay_acc: entry.pay_acc || accountForMode(payment_mode),
    expense_date: entry.expense_date || stored?.expense_date || batch.today,
  }
  const expense = stored
    ? overwriteRecord(batch, expenses, values, stored.uid)
    : stampRecord(batch, expenses, values, as)
  const amount = shopMoney(batch.tx, expense.amount)
  // Built from `stored`, the values before the edit, so the money returns to the account that paid
  // then, even if the mode has changed since.
  if (stored)
    postReversal(batch, stored.uid, expenseLine(stored), {
      desc: `expense #${stored.no} edited`,
      // its old day, which then holds no money of the mistake
      dt: stored.expense_date,
    })
  postRecordLine(batch, expense.uid, expenseLine(expense))
  if (stored) addActivity(batch, 'expense_edit', `#${expense.no} ${amount}`)
  else addActivity(batch, 'expense_add', `${expense.category} ${amount}`)
  saveRecordPhoto(batch, expense.uid, receiptSlot, picture)
  return expense.uid
}

function deleteExpense(tx: Tx, id: string): void {
  const batch = openBatch(tx, 'expenses:d')
  const expense = softDelete(batch, expenses, id)
  // Without a removed record there is nothing to reverse, and a reversal here would give back
  // money that was not spent.
  if (!expense) return
  postReversal(batch, id, expenseLine(expense), { desc: `expense #${expense.no} deleted` })
  addActivity(batch, 'expense_del', `expense ${expense.no} reversed`)
}

export const expenseOperations = { writes: { saveExpense, deleteExpense } }
