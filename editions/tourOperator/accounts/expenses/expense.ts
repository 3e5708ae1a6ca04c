/*
 * Describes an office expense as a stored record and the ledger line that follows from it. Its
 * `post` hook books the amount against the profit of the expense's day and names the one line the
 * ledger is expected to hold. That line comes from `expenseLine`, which the save and delete
 * operations also use to post and reverse, so record and ledger are compared on the same terms.
 */
import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseText, type ValuesOf } from '#core/database/field.ts'
import { agencyRecords } from '../../access/record.ts'
import { paymentAccount } from '../../posting/accounts.ts'
import { expectPostings } from '../../posting/expectedPostings.ts'
import type { PlannedLine } from '../../posting/ledgerLine.ts'
import { postings } from '../../posting/postings.ts'
import { postProfit } from '../../posting/profit.ts'

export const expenseCategories = [
  'Office Rent',
  'Utilities (Bijli / Gas / Pani)',
  'Staff Salaries',
  'Internet & Phone',
  'Tea & Refreshment',
  'Stationery & Printing',
  'Fuel & Travel',
  'Marketing',
  'Repair & Maintenance',
  'Miscellaneous',
]

const expenseFields = {
  expense_date: looseText(),
  category: looseText('Miscellaneous'),
  title: looseText(),
  /** the title again; the quick desk gives only this */
  description: looseText(),
  amount: looseDecimal(),
  payment_mode: looseText('Cash'),
  pay_acc: looseText(),
  receipt_no: looseText(),
  notes: looseText(),
}

export const expenses = agencyRecords('jd_log', 'exp_', expenseFields, {
  post: (expense, post) => {
    // Negative because spending lowers profit: an expense of 1,500 counts as -1,500 on its
    // `expense_date`.
    postProfit(post, 'expenses', expense.expense_date, -expense.amount)
    expectPostings(post, expense.uid, [expenseLine(expense)])
  },
})

export type Expense = DocOf<typeof expenses>

export const expenseTitle = ({ title, description, category }: Expense): string => title || description || category

/**
 * An empty title falls back to the description, and with neither the text ends after the category,
 * without a dash.
 */
export const expenseLine = (expense: ValuesOf<typeof expenseFields>): PlannedLine => ({
  ...postings.expense(paymentAccount(expense), expense.amount),
  desc: [`Expense: ${expense.category}`, expense.title || expense.description].filter(Boolean).join(' — '),
  dt: expense.expense_date,
  mode: expense.payment_mode,
  ref: expense.receipt_no,
})

export const receiptSlot = 'receipt'
