/*
 * Turns the bills of a period into comma-separated text and saves it. billRows picks the rows,
 * then each becomes one line under the fixed header. The header and csvRow must keep the same
 * twelve columns in the same order, since nothing else ties them together.
 */
import { type DateRange, formatDate } from '#core/formats/dates.ts'
import type { Sale } from '#core/sales/sale.ts'
import { saveFile } from '../files/saveFile.ts'
import { billRows } from './billRows.ts'
import { csvCell } from './reportFormats.ts'

const header = 'Bill No,Date,Customer,Payment,Subtotal,Discount,Grand Total,Paid,Udhaar,Cost,Profit,Returned'

/** Saves the bills of a period for a spreadsheet. */
export function salesCsv(sales: readonly Sale[], period: DateRange & { name: string }): void {
  const name = `Sales_${period.name.replaceAll(' ', '_')}_${Date.now()}.csv`
  saveFile(new Blob([salesCsvText(billRows(sales, period))]), 'text/csv', name, `Sales Export (${period.name})`)
}

/** Begins with a byte order mark, so that spreadsheet programs read it as UTF-8. */
export const salesCsvText = (sales: readonly Sale[]): string =>
  `\ufeff${[header, ...sales.map(csvRow)].map((line) => `${line}\n`).join('')}`

/**
 * Only the texts go through csvCell. Amounts are written bare with two decimals and no thousands
 * separator, which would split the cell: 1170 becomes 1170.00.
 */
function csvRow(sale: Sale): string {
  const texts = [sale.billNumber, formatDate(sale.timestamp, 'yyyy-MM-dd HH:mm'), sale.customerName, sale.paymentMethod]
  const amounts = [
    sale.totalAmount,
    sale.discountAmount,
    sale.grandTotal,
    sale.amountPaid,
    sale.balanceDue,
    sale.totalCost,
    sale.totalProfit,
  ]
  return [...texts.map(csvCell), ...amounts.map((amount) => amount.toFixed(2)), sale.isReturned ? 'YES' : 'NO'].join(
    ',',
  )
}
