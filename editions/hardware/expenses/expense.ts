import { type DocOf, newestFirst } from '../../../core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText } from '../../../core/database/field.ts'
import { booksFamily } from '../../books/records.ts'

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

export const expenseCategories = new Map([
  ['bijli', 'Bijli / Gas / Pani'],
  ['kiraya', 'Vodevu kiraya'],
  ['tankhwah', 'Tankhwah (staff)'],
  ['mazdoori', 'Mazdoori / labour'],
  ['chai', 'Chai / khana'],
  ['transport', 'Petrol / transport'],
  ['marammat', 'Marammat / repair'],
  ['mobile', 'Mobile / internet'],
  ['other', 'Doosra kharcha'],
])

export const expenseCategoryLabel = (key: string): string => expenseCategories.get(key) ?? 'Doosra kharcha'
