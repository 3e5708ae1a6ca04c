import { deleteExpense, saveExpense } from './expense.ts'

export const closingOperations = {
  writes: { deleteExpense, saveExpense },
}
