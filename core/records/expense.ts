import { decimal, integer, text } from './field.ts'
import { type RecordOf, recordTable } from './recordTable.ts'

export const expenses = recordTable(
  'expenses',
  {
    title: text(),
    amount: decimal(),
    category: text('General'),
    dateTimestamp: integer(),
    note: text(),
    uid: text(),
  },
  { entity: 'expense' },
)

export type Expense = RecordOf<typeof expenses>
