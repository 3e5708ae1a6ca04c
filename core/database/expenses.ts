import { type Expense, expenses } from '../records/expense.ts'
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

export function deleteExpense(tx: Tx, id: number): void {
  const stored = tx.get(expenses, id)
  if (!stored) return
  tx.remove(expenses, id)
  if (stored.uid) enqueue(tx, 'DELETE', 'expense', stored.uid)
}
