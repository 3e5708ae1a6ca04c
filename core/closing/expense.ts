import { decimal, integer, text } from '../database/field.ts'
import { enqueue } from '../database/outbox.ts'
import { deleteRecord, enqueueEdit } from '../database/records.ts'
import { type RecordOf, recordTable } from '../database/recordTable.ts'
import type { Tx } from '../database/Tx.ts'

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
  const stored = tx.insert(
    expenses,
    expenses.make({ dateTimestamp: tx.now, ...expense, uid: expense.uid || tx.newUid() }),
  )
  if (before) enqueueEdit(tx, expenses, before, stored)
  else enqueue(tx, 'UPSERT', 'expense', stored.uid, isNew ? { isNew } : undefined)
  return stored
}

export const deleteExpense = (tx: Tx, id: number): void => deleteRecord(tx, expenses, id)
