import type { Movement } from '#core/closing/drawer.ts'
import { cashMoment, changeCash } from '#core/closing/lateCash.ts'
import { type DocOf, newestFirst } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { removeDoc } from '#core/database/documents/familyDocs.ts'
import { looseDecimal, looseInteger, looseText } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { methodLabel } from '#editions/shopTemplate/parties/payment.ts'
import { addRecord, booksFamily, changeRecord } from '#editions/shopTemplate/records.ts'
import type { IconKey } from '#kit/icons/IconKey.ts'
import type { Tone } from '#kit/theme/styling.ts'
import { undoneCash } from '../closing/dayClosing.ts'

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
  order: newestFirst('date', 'createdAt'),
})

export type BooksExpense = DocOf<typeof expenses>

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
  checkAmount(values.amount ?? 0)
  const before = liveDoc(tx, expenses, uid)
  const added = addRecord(tx, expenses, uid, { ...values, date: cashMoment(tx, values.date) })
  changeCash(tx, uid, cashOf(before), cashOf(added), undoneCash)
  return added
}

const cashOf = (expense?: BooksExpense): Movement[] =>
  expense ? [{ at: expense.date, row: 'exp', amount: expense.method === 'cash' ? -expense.amount : 0 }] : []

export function changeExpense(tx: Tx, uid: string, changes: Partial<BooksExpense>): BooksExpense {
  if (changes.amount !== undefined) checkAmount(changes.amount)
  const before = liveDoc(tx, expenses, uid)
  const date = changes.date && { date: cashMoment(tx, changes.date) }
  const changed = changeRecord(tx, expenses, uid, { ...changes, ...date }, 'Kharcha')
  changeCash(tx, uid, cashOf(before), cashOf(changed), undoneCash)
  return changed
}

export function deleteExpense(tx: Tx, uid: string): void {
  changeCash(tx, uid, cashOf(removeDoc(tx, expenses, uid)), [], undoneCash)
}

function checkAmount(amount: number): void {
  if (!(amount > 0)) refuse('Raqam likhein')
}
