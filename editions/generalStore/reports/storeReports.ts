import { type DateRange, isWithin } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { nameKey } from '#core/formats/texts.ts'
import { supplierPayments } from '#core/khata/partyPayment.ts'
import { udhaarAges } from '#core/khata/udhaarAges.ts'
import { purchaseBills, supplierNow } from '#core/purchases/purchaseBill.ts'
import { billAddOns, billAddOnsUid } from '#core/sales/billAddOns.ts'
import { countIn, salesOfPeriod } from '#core/sales/saleQueries.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { largestFirst, type Report, type ReportRow, type ReportSection, withTotal } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { groupOf, shareOfBill, visitAll, visitSoldLines } from './salesHistory.ts'
import type { Work } from './useFigures.ts'

type Table = (shop: ShopController, period: DateRange) => Work<ReportSection>

const udhaar: Table = function* (shop) {
  // lets the page be drawn first
  yield
  const rows = udhaarAges(shop).map(({ customer, days, lastPaymentAt }) => [
    customer.name,
    customer.phone,
    customer.balanceToGet,
    days,
    lastPaymentAt > 0 ? dateText(lastPaymentAt) : '-',
  ])
  const headers = ['Customer', 'Mobile', 'Baqi', 'Din se', 'Aakhri wasooli']
  return withTotal({ headers, rows: largestFirst(rows, 2), amounts: [2], right: [4] })
}

const supplier: Table = function* (shop, period) {
  const sums = shop.suppliers.rows.map((supplier) => ({ supplier, bills: 0, bought: 0, paid: 0 }))
  const byUid = new Map(sums.map((sum) => [sum.supplier.uid, sum]))
  const byName = new Map(sums.map((sum) => [sum.supplier.name, sum]))
  // as in the supplier's khata, only a record without a uid goes by the name
  const sumFor = ({ supplierUid, supplierName, at }: { supplierUid: string; supplierName: string; at: number }) =>
    isWithin(period, at) ? (supplierUid ? byUid.get(supplierUid) : byName.get(supplierName)) : undefined
  yield* visitAll(shop.docs.of(purchaseBills).rows, (bill) => {
    const sum = sumFor(bill)
    if (!sum) return
    sum.bills++
    sum.bought += bill.total
    sum.paid += bill.paid
  })
  yield* visitAll(shop.docs.of(supplierPayments).rows, (payment) => {
    const sum = sumFor(payment)
    if (sum) sum.paid += payment.amount
  })
  const rows = sums
    .filter(({ supplier, bought, paid }) => [bought, paid, supplier.balanceToGive].some(roundMoney))
    .map(({ supplier, bills, bought, paid }) => [supplier.name, bills, bought, paid, supplier.balanceToGive])
  const headers = ['Supplier', 'Bills', 'Khareed', 'Diye', 'Baqi (ab)']
  return withTotal({ headers, rows: largestFirst(rows, 2), amounts: [2, 3, 4] }, [1])
}

/** Returns are listed too, with amounts below zero, so that the total is what was really bought. */
const purchase: Table = function* (shop, period) {
  const rows: ReportRow[] = []
  yield* visitAll(shop.docs.of(purchaseBills).rows, (bill) => {
    const { at, ref, lines, total, paid } = bill
    if (isWithin(period, at))
      rows.push([dateText(at), supplierNow(shop, bill) || 'Cash', ref, lines.length, total, paid])
  })
  const headers = ['Tareekh', 'Supplier', 'Bill #', 'Items', 'Total', 'Diye']
  return withTotal({ headers, rows: rows.reverse(), amounts: [4, 5] })
}

const salesman: Table = function* (shop, period) {
  const salesmen = new Map<string, { name: string; bills: number; sale: number; profit: number }>()
  const addOns = shop.docs.of(billAddOns)
  yield* visitAll(salesOfPeriod(shop, period), (sale) => {
    const count = countIn(period, sale)
    if (count === 0) return
    const name = addOns.get(billAddOnsUid(sale.uid))?.salesman.trim() || '(koi nahi)'
    const sum = groupOf(salesmen, name, () => ({ name, bills: 0, sale: 0, profit: 0 }))
    if (count > 0) sum.bills++
    sum.sale += count * sale.grandTotal
    sum.profit += count * sale.totalProfit
  })
  const percents = new Map(Object.entries(settingsOf(shop).comm))
  const rows = [...salesmen.values()].map(({ name, bills, sale, profit }) => {
    const percent = Math.max(0, percents.get(name.toLowerCase()) ?? 0)
    return [name, bills, sale, profit, percent || '-', roundMoney((sale * percent) / 100)]
  })
  const headers = ['Salesman', 'Bills', 'Sale', 'Munafa', 'Comm. %', 'Commission']
  return withTotal({ headers, rows: largestFirst(rows, 2), amounts: [2, 3, 5], right: [4] }, [1])
}

const category: Table = function* (shop, period) {
  const categories = new Map<string, { name: string; quantity: number; sale: number; profit: number }>()
  const { products } = shop
  yield* visitSoldLines(shop, period, (line, sale, count) => {
    // The id of a deleted product may have gone to a new one, so it counts only for a line that has no uid.
    const product = line.productUid ? products.byUid(line.productUid) : products.get(line.productId)
    const name = product?.category ?? 'Purane / deleted'
    const sum = groupOf(categories, nameKey(name), () => ({ name, quantity: 0, sale: 0, profit: 0 }))
    const share = shareOfBill(shop, sale, line)
    sum.quantity += count * line.quantity
    sum.sale += count * share.sale
    sum.profit += count * share.profit
  })
  // all goods of a bill came back, but not its delivery
  yield* visitAll(salesOfPeriod(shop, period), (sale) => {
    const count = countIn(period, sale)
    if (count === 0 || sale.totalAmount > 0 || sale.grandTotal <= 0) return
    groupOf(categories, nameKey('Charges'), () => ({ name: 'Charges', quantity: 0, sale: 0, profit: 0 })).sale +=
      count * sale.grandTotal
  })
  const rows = [...categories.values()].map(({ name, quantity, sale, profit }) => [name, quantity, sale, profit])
  const headers = ['Category', 'Qty', 'Sale', 'Munafa']
  return withTotal({ headers, rows: largestFirst(rows, 2), amounts: [2, 3] }, [1])
}

export const storeReports = {
  udhaar: { label: 'Udhaar', table: udhaar },
  supplier: { label: 'Supplier', table: supplier },
  purchase: { label: 'Purchase', table: purchase },
  salesman: { label: 'Salesman', table: salesman },
  category: { label: 'Category', table: category },
}

export type StoreReportKind = keyof typeof storeReports

export function* storeReport(
  shop: ShopController,
  kind: StoreReportKind,
  period: DateRange & { name: string },
): Work<Report> {
  const { label, table } = storeReports[kind]
  const subtitle = kind === 'udhaar' ? dateText(Date.now()) : period.name
  return { title: `${label} report`, subtitle, sections: [yield* table(shop, period)] }
}
