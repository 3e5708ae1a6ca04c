/*
 * Defines how a shop expense is stored and which categories it can be shown under, and holds the
 * functions that write it inside a transaction. Adding and changing both pass through one amount
 * check before the record is written, so the rule holds whichever form calls them. Reading is
 * lenient: missing fields have defaults, and unknown categories have a fallback.
 */
import { type DocOf, newestFirst } from '#core/database/documents/docFamily.ts'
import { removeDoc } from '#core/database/documents/familyDocs.ts'
import { looseDecimal, looseInteger, looseText } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { methodLabel } from '#editions/shopTemplate/parties/payment.ts'
import { addRecord, booksFamily, changeRecord } from '#editions/shopTemplate/records.ts'
import type { IconKey } from '#kit/icons/IconKey.ts'
import type { Tone } from '#kit/theme/styling.ts'

/**
 * The defaults fit the lookups below: `other` is the key of the last category, and `cash` is the
 * method that `sourceLabel` names Galla.
 */
const expenseFields = {
  date: looseInteger(),
  cat: looseText('other'),
  amount: looseDecimal(),
  /** `cash` means the drawer */
  method: looseText('cash'),
  note: looseText(),
  by: looseText(),
  createdAt: looseInteger(),
}

export const expenses = booksFamily('hw_log', 'exp_', [expenseFields, {}], {
  tag: 'exp',
  onRestore: 'keep',
  order: newestFirst('date', 'createdAt'),
})

export type BooksExpense = DocOf<typeof expenses>

/**
 * The order is that of the chips on the screen and in the dialog. `other` must stay last, because
 * the lookup falls back to the last entry; new categories go above it.
 */
export const expenseCategories: readonly { key: string; label: string; icon: IconKey; tone: Tone }[] = [
  { key: 'bijli', label: 'Bijli / Gas / Pani', icon: 'gas', tone: 'amber' },
  { key: 'kiraya', label: 'Dukaan kiraya', icon: 'store', tone: 'indigo' },
  { key: 'tankhwah', label: 'Tankhwah (staff)', icon: 'salary', tone: 'green' },
  { key: 'mazdoori', label: 'Mazdoori / labour', icon: 'labour', tone: 'orange' },
  { key: 'chai', label: 'Chai / khana', icon: 'tea', tone: 'pink' },
  { key: 'transport', label: 'Petrol / transport', icon: 'fuel', tone: 'blue' },
  { key: 'marammat', label: 'Marammat / repair', icon: 'repair', tone: 'violet' },
  { key: 'mobile', label: 'Mobile / internet', icon: 'phone', tone: 'cyan' },
  { key: 'other', label: 'Doosra kharcha', icon: 'expense', tone: 'slate' },
]

/** The last category stands for every unknown key. */
export const expenseCategoryOf = (key: string) =>
  expenseCategories.find((category) => category.key === key) ?? expenseCategories[expenseCategories.length - 1]

export const expenseCategoryLabel = (key: string): string => expenseCategoryOf(key).label

/** Where the money of an expense came from. */
export const sourceLabel = (method: string): string => (method === 'cash' ? 'Galla' : methodLabel(method))

export function addExpense(tx: Tx, uid: string, values: Partial<BooksExpense>): BooksExpense {
  // A missing amount counts as 0 and is therefore refused.
  checkAmount(values.amount ?? 0)
  return addRecord(tx, expenses, uid, values)
}

export function changeExpense(tx: Tx, uid: string, changes: Partial<BooksExpense>): BooksExpense {
  // An absent amount means it was not changed, so a new note alone passes. An explicit 0 is still
  // checked and refused.
  if (changes.amount !== undefined) checkAmount(changes.amount)
  return changeRecord(tx, expenses, uid, changes, 'Kharcha')
}

export const deleteExpense = (tx: Tx, uid: string): unknown => removeDoc(tx, expenses, uid)

function checkAmount(amount: number): void {
  // Written as a negated comparison so that NaN is refused too; `amount <= 0` would let it
  // through.
  if (!(amount > 0)) refuse('Raqam likhein')
}
