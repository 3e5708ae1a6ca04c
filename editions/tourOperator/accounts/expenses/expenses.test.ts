/*
 * Runs an expense through save, edit, refused edit and deletion in a test agency, then checks the
 * profit and the ledger lines.
 */
import { expect, test } from 'vitest'
import { periodProfit } from '../../posting/profit.ts'
import { testAgency } from '../../testAgency.ts'

test('an edit and a deletion take the money back to the account that paid', () => {
  const agency = testAgency()
  const rent = { category: 'Office Rent', title: 'January', amount: 1_000, expense_date: '2025-12-30' }
  const id = agency.do.saveExpense(rent)
  agency.do.saveExpense({ ...rent, amount: 1_500, payment_mode: 'Cheque', expense_date: '2026-01-02' }, id)
  // The edit moved the expense to January, so December is back at 0.
  expect(agency.tx((tx) => ['2025-12', '2026-01', '2026-01-02'].map((period) => periodProfit(tx, period)))).toEqual([
    0, -1_500, -1_500,
  ])
  // The refused edit leaves no line: below, the 1,500 is followed directly by its deletion.
  expect(agency.do.saveExpense({ ...rent, amount: 0 }, id)).toEqual({ refused: 'Amount zaroori hai' })
  agency.do.deleteExpense(id)
  expect(agency.lines()).toEqual([
    ['5001', '1001', 1_000, 'Expense: Office Rent — January'],
    ['1001', '5001', 1_000, 'Reversal: expense #1 edited'],
    ['5001', '1002', 1_500, 'Expense: Office Rent — January'],
    ['1002', '5001', 1_500, 'Reversal: expense #1 deleted'],
  ])
})
