import { decimal, integer, text } from '../database/field.ts'
import { enqueue } from '../database/outbox.ts'
import { deleteRecord, enqueueEdit } from '../database/records.ts'
import { type RecordOf, recordTable } from '../database/recordTable.ts'
import type { Tx } from '../database/Tx.ts'
import { cashMoment, undoCash } from './lateCash.ts'

export const expenses = recordTable(
  'expenses',
  {
    title: text(),
    amount: decimal(),
    category: text('General'),
    dateTimestamp: integer(),
    note: text(),
    uid: text(),
    method: text('cash'),
  },
  { entity: 'expense', autoincrement: true },
)

export type Expense = RecordOf<typeof expenses>

/** Adds an expense, or replaces the one with its id. One that comes back after its deletion is not new. */
export function saveExpense(tx: Tx, expense: Partial<Expense>, isNew = !expense.uid): Expense {
  const before = expense.id ? tx.get(expenses, expense.id) : undefined
  const spent = expenses.make({ dateTimestamp: tx.now, ...expense, uid: expense.uid || tx.newUid() })
  if (before?.dateTimestamp !== spent.dateTimestamp || before.method !== spent.method)
    spent.dateTimestamp = cashMoment(tx, spent.dateTimestamp, spent.method === 'cash' ? -spent.amount : 0)
  const stored = tx.insert(expenses, spent)
  if (before) enqueueEdit(tx, expenses, before, stored)
  else enqueue(tx, 'UPSERT', 'expense', stored.uid, isNew ? { isNew } : undefined)
  return stored
}

export function deleteExpense(tx: Tx, id: number): void {
  const spent = tx.get(expenses, id)
  if (!spent) return
  const { uid, dateTimestamp: at, amount, method } = spent
  deleteRecord(tx, expenses, id)
  undoCash(tx, uid, { at, row: 'expenses', amount: -amount, isBank: method === 'bank' })
}
