import { decimal, integer, text } from '../database/field.ts'
import { enqueue } from '../database/outbox.ts'
import { deleteRecord, enqueueEdit } from '../database/records.ts'
import { type RecordOf, recordTable } from '../database/recordTable.ts'
import type { Tx } from '../database/Tx.ts'
import type { Movement } from './drawer.ts'
import { cashMoment, changeCash } from './lateCash.ts'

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

const cashOf = ({ dateTimestamp: at, amount, method }: Expense): Movement[] => [
  { at, row: 'expenses', amount: -amount, isBank: method === 'bank' },
]

/** Adds an expense, or replaces the one with its id. One that comes back after its deletion is not new. */
export function saveExpense(tx: Tx, expense: Partial<Expense>, isNew = !expense.uid): Expense {
  const before = expense.id ? tx.get(expenses, expense.id) : undefined
  const spent = expenses.make({ dateTimestamp: tx.now, ...expense, uid: expense.uid || tx.newUid() })
  if (before?.dateTimestamp !== spent.dateTimestamp) spent.dateTimestamp = cashMoment(tx, spent.dateTimestamp)
  const stored = tx.insert(expenses, spent)
  if (before) enqueueEdit(tx, expenses, before, stored)
  else enqueue(tx, 'UPSERT', 'expense', stored.uid, isNew ? { isNew } : undefined)
  changeCash(tx, stored.uid, before ? cashOf(before) : [], cashOf(stored))
  return stored
}

export function deleteExpense(tx: Tx, id: number): void {
  const spent = tx.get(expenses, id)
  if (!spent) return
  deleteRecord(tx, expenses, id)
  changeCash(tx, spent.uid, cashOf(spent), [])
}
