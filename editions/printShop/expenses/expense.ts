/*
 * Defines how an expense is stored and read, newest first, and which categories the form offers.
 */
import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText } from '#core/database/field.ts'
import { methodField } from '../payments/payment.ts'

/**
 * The first name is what a new expense starts with, so a change of order here changes that
 * default.
 */
export const expenseCategories = [
  'Bijli',
  'Kiraya',
  'Tankhwah',
  'Machine repair',
  'Transport',
  'Chai / khana',
  'Material',
  'Ink',
  'Other',
]

export const expenses = docFamily(
  'xk_log',
  'exp_',
  { date: looseInteger(), cat: looseText('Other'), amount: looseDecimal(), method: methodField, note: looseText() },
  { tag: 'exp', load: 'history', onRestore: 'keep', order: newestFirst('date') },
)

export type PrintExpense = DocOf<typeof expenses>
