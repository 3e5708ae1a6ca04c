/*
 * Writes to the expenses and their categories, each after a check of who is asking. Saving,
 * deleting and adding a category need the 'expenses' permission at the counter, while restoring a
 * backup needs the owner.
 */
import { deleteExpense, type Expense, expenses, saveExpense } from '#core/closing/expense.ts'
import { upsertDoc } from '#core/database/documents/documents.ts'
import { listOf, looseDecimal, looseInteger, looseText } from '#core/database/field.ts'
import { wasDeleted } from '#core/database/records.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { requireOwner } from '#editions/shared/staff/staff.ts'
import { restaurantSettings, restaurantSettingsOf } from '../settings/settings.ts'
import { restaurantStaff, staffAtCounter } from '../staff/staffUser.ts'

type ExpenseValues = Partial<Pick<Expense, 'title' | 'amount' | 'category' | 'note'>>

/** The restaurant's expenses are the shop's ordinary ones; these operations add the check of the permission. */
function saveRestaurantExpense(tx: Tx, uid: string, values: ExpenseValues, isNew = false): void {
  staffAtCounter(tx, 'expenses')
  const stored = tx.find(expenses, 'uid', uid)
  if (!stored && !isNew) refuse('Yeh kharcha delete ho chuka hai')
  // Later spreads win: the given values replace the stored ones, and `uid` comes last so that they
  // can't change it. A uid that is already stored is changed, even if the caller called it new.
  saveExpense(tx, { ...stored, ...values, uid }, !stored)
}

function deleteRestaurantExpense(tx: Tx, id: number): void {
  staffAtCounter(tx, 'expenses')
  deleteExpense(tx, id)
}

function addExpenseCategory(tx: Tx, name: string): void {
  staffAtCounter(tx, 'expenses')
  const { expCats } = restaurantSettingsOf(tx)
  // Compares the exact spelling, and writes the whole list with the name at its end.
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

/** Adds those of a backup's expenses that the shop lacks, and has not deleted. Answers their number. */
function restoreExpenses(tx: Tx, saved: unknown): number {
  requireOwner(tx, restaurantStaff)
  let added = 0
  for (const expense of savedExpenses.read(saved)) {
    const { uid } = expense
    // Looks among the stored expenses and the deleted ones. As each expense is saved before the
    // next is checked, a uid that occurs twice in the backup is added once.
    if (uid && (tx.find(expenses, 'uid', uid) || wasDeleted(tx, expenses, uid))) continue
    saveExpense(tx, expense)
    added++
  }
  return added
}

export const expenseOperations = {
  writes: { saveRestaurantExpense, deleteRestaurantExpense, addExpenseCategory, restoreExpenses },
}
