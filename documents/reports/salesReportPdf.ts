/*
 * Describes the bills of a period as a one-table report, has it drawn as a PDF and saves that.
 * salesReport only builds the description, while salesReportPdf waits for the drawing and stores
 * the file. The table and the sums read the same rows from billRows, so they agree with each
 * other.
 */
import { type DateRange, formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { Sale } from '#core/sales/sale.ts'
import { countIn } from '#core/sales/saleQueries.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { themeFor } from '#kit/theme/KindTheme.ts'
import { saveFile } from '../files/saveFile.ts'
import type { PdfReport } from '../pdf/drawReport.ts'
import { makePdf } from '../pdf/makePdf.ts'
import { billRows } from './billRows.ts'

/** Saves the bills of a period as a printable report. What came back in it is listed with a minus. */
export async function salesReportPdf(
  shop: ShopController,
  period: DateRange & { name: string },
  sales: readonly Sale[],
): Promise<void> {
  const title = `Sales Report (${period.name})`
  const pdf = await makePdf(title, 'report', salesReport(shop, period, sales))
  // Without a finished PDF nothing is saved.
  if (pdf) saveFile(pdf, 'application/pdf', `Sales_Report_${Date.now()}.pdf`, title)
}

function salesReport(shop: ShopController, period: DateRange & { name: string }, sales: readonly Sale[]): PdfReport {
  const { businessName, currencySymbol } = shop.prefs
  const rows = billRows(sales, period)
  // Returns are rows with negative totals, so a bill of 900 sold and returned within the period
  // adds 0 to the revenue.
  const sum = (field: 'grandTotal' | 'totalProfit' | 'balanceDue') =>
    `${currencySymbol} ${money(sumOf(rows, (sale) => sale[field]))}`
  // Bills are counted from the sales with countIn, not from the rows, because a bill sold and
  // returned within the period takes two rows. A customer name over 20 characters is cut to 18 and
  // two dots, so it fills at most 20. A returned bill shows RETURNED in place of its payment
  // method.
  return {
    title: businessName.trim() || 'Tallivo',
    lines: [
      `Sales & Billing Statement (${period.name})`,
      `Generated on: ${formatDate(Date.now(), 'dd/MM/yyyy hh:mm a')}`,
    ],
    logo: shopLogo(shop),
    accent: themeFor(kindOf(shop)).main,
    tables: [
      {
        columns: [
          { label: 'Bill No' },
          { label: 'Date & Time' },
          { label: 'Customer' },
          { label: 'Payment' },
          { label: 'Total', align: 'right' },
          { label: 'Profit', align: 'right' },
        ],
        rows: rows.map((sale) => [
          sale.billNumber,
          formatDate(sale.timestamp, 'dd/MM/yy hh:mm a'),
          sale.customerName.length > 20 ? `${sale.customerName.slice(0, 18)}..` : sale.customerName,
          sale.isReturned ? 'RETURNED' : sale.paymentMethod,
          money(sale.grandTotal),
          money(sale.totalProfit),
        ]),
      },
    ],
    summary: [
      { text: `Bills: ${sales.filter((sale) => countIn(period, sale) > 0).length}`, bold: true },
      { text: `Revenue: ${sum('grandTotal')}`, bold: true, marked: true },
      { text: `Profit: ${sum('totalProfit')}`, bold: true },
      { text: `Udhaar: ${sum('balanceDue')}` },
    ],
  }
}

const money = (amount: number) => amountText(amount, 2)
