/*
 * Defines the expense records of the agency and takes each one's amount off the profit of its
 * date. The record's own posting does this with a negative amount: an expense of 500 posts -500.
 */
import type { DocOf } from '../../../../core/database/documents/docFamily.ts'
import { looseDecimal, looseText } from '../../../../core/database/field.ts'
import { postProfit } from '../ledger/profit.ts'
import { agencyRecords } from '../posting/record.ts'

/**
 * The category field is free text, so stored expenses may hold others; its default has to stay the
 * last entry here.
 */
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

export const expenses = agencyRecords(
  'jd_log',
  'exp_',
  {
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
  },
  { post: (expense, post) => postProfit(post, 'expenses', expense.expense_date, -expense.amount) },
)

export type Expense = DocOf<typeof expenses>

/**
 * Takes the first that is not empty, so an expense from the quick desk shows its description.
 */
export const expenseTitle = ({ title, description, category }: Expense): string => title || description || category

export const receiptSlot = 'receipt'
