import { type Expense, expenses } from '../records/expense.ts'
import { deleteRecord } from './deleteRecord.ts'
import { enqueue } from './outbox.ts'
import type { Tx } from './Tx.ts'

/** Adds an expense, or replaces the one with its id. */
export function saveExpense(tx: Tx, expense: Partial<Expense>): Expense {
  const stored = tx.insert(
    expenses,
    expenses.make({ dateTimestamp: tx.now, ...expense, uid: expense.uid || tx.newUid() }),
  )
  enqueue(tx, 'UPSERT', 'expense', stored.uid)
  return stored
}

export const deleteExpense = (tx: Tx, id: number): void => deleteRecord(tx, expenses, id)
