import { deleteExpense, type Expense, expenses, saveExpense } from '#core/closing/expense.ts'
import { upsertDoc } from '#core/database/documents/documents.ts'
import { createDoc } from '#core/database/documents/familyDocs.ts'
import { listOf, looseDecimal, looseInteger, looseText } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { requireOwner } from '#editions/shared/staff/staff.ts'
import { restaurantSettings, restaurantSettingsOf } from '../settings/settings.ts'
import { restaurantStaff, staffAtCounter } from '../staff/staffUser.ts'
import { expenseChanges } from './expenseChange.ts'

type ExpenseValues = Partial<Pick<Expense, 'title' | 'amount' | 'category' | 'note'>>

/** The restaurant's expenses are the shop's ordinary ones; these operations add the check of the permission. */
function saveRestaurantExpense(tx: Tx, uid: string, values: ExpenseValues, isNew = false): void {
  staffAtCounter(tx, 'expenses')
  const stored = tx.find(expenses, 'uid', uid)
  if (!stored && !isNew) refuse('Yeh kharcha delete ho chuka hai')
  noteChange(tx, stored, values.amount)
  saveExpense(tx, { ...stored, ...values, uid }, !stored)
}

function noteChange(tx: Tx, stored: Expense | undefined, after = stored?.amount): void {
  if (!stored || after === undefined || after === stored.amount) return
  const { title, amount: before } = stored
  createDoc(tx, expenseChanges, { title, before, after, by: staffAtCounter(tx).name, at: tx.now })
}

function deleteRestaurantExpense(tx: Tx, id: number): void {
  staffAtCounter(tx, 'expenses')
  noteChange(tx, tx.get(expenses, id), 0)
  deleteExpense(tx, id)
}

function addExpenseCategory(tx: Tx, name: string): void {
  staffAtCounter(tx, 'expenses')
  const { expCats } = restaurantSettingsOf(tx)
  if (!expCats.includes(name)) upsertDoc(tx, restaurantSettings.write({ expCats: [...expCats, name] }))
}

const savedExpenses = listOf({
  title: looseText(),
  amount: looseDecimal(),
  category: looseText('General'),
  dateTimestamp: looseInteger(),
  note: looseText(),
  uid: looseText(),
})

/** Adds those of a backup's expenses that the shop lacks, and answers their number. */
function restoreExpenses(tx: Tx, saved: unknown): number {
  requireOwner(tx, restaurantStaff)
  let added = 0
  for (const expense of savedExpenses.read(saved)) {
    if (expense.uid && tx.find(expenses, 'uid', expense.uid)) continue
    saveExpense(tx, expense)
    added++
  }
  return added
}

export const expenseOperations = {
  writes: { saveRestaurantExpense, deleteRestaurantExpense, addExpenseCategory, restoreExpenses },
}
