/*
 * Checks the sales export against its exact text, and how billRows places a returned bill in
 * periods. The text is built by salesCsvText directly, so no file is saved.
 */
import { expect, test } from 'vitest'
import { type Sale, sales } from '#core/sales/sale.ts'
import { billRows } from './billRows.ts'
import { salesCsvText } from './salesCsv.ts'

test('bills as lines that a spreadsheet reads, whatever stands in a name', () => {
  // The name holds quotes, a comma and Urdu letters: the quotes come back doubled inside a quoted
  // cell. Months count from 0, so month 1 is February.
  const sale = {
    billNumber: 'A1B-00012',
    timestamp: new Date(2026, 1, 14, 19, 5).getTime(),
    customerName: 'Haji "Saleem", چینی والے',
    paymentMethod: 'Cash',
    totalAmount: 1170,
    discountAmount: 20.5,
    grandTotal: 1149.5,
    amountPaid: 1149.5,
    balanceDue: 0,
    totalCost: 900,
    totalProfit: 249.5,
    isReturned: true,
  } as Sale
  const header = 'Bill No,Date,Customer,Payment,Subtotal,Discount,Grand Total,Paid,Udhaar,Cost,Profit,Returned'
  expect(salesCsvText([])).toBe(`\ufeff${header}\n`)
  expect(salesCsvText([sale])).toBe(
    `\ufeff${header}\n"A1B-00012","2026-02-14 19:05","Haji ""Saleem"", چینی والے","Cash",` +
      '1170.00,20.50,1149.50,1149.50,0.00,900.00,249.50,YES\n',
  )
})

test('a period keeps what it sold; what came back later stands below zero where it came back', () => {
  // Sold at 5 and returned at 15: 0 to 20 covers both and lists the return first, 6 to 14 covers
  // neither.
  const sold = sales.make({ billNumber: 'A', timestamp: 5, grandTotal: 900, isReturned: true, returnedAt: 15 })
  const rows = (start: number, end: number) => billRows([sold], { start, end }).map((sale) => sale.grandTotal)
  expect([rows(0, 10), rows(11, 20), rows(0, 20), rows(6, 14)]).toEqual([[900], [-900], [-900, 900], []])
})
