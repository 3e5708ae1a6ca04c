/*
 * Builds the sections of the phone shop's report for a period: the summary, sales by model, stock,
 * repair income by technician and purchases by supplier. Sales and repair income are read from
 * bill lines, which carry a sign so that returns take away in the period they happen. Stock and
 * purchases are read from the unit records instead. Rows are grouped and summed here, while the
 * summary's amounts arrive already worked out.
 */
import { type DateRange, isWithin } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { Sale } from '#core/sales/sale.ts'
import { countIn, salesOfPeriod } from '#core/sales/saleQueries.ts'
import type { ImeiRecord } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { ReportRow, ReportSection } from '#kit/data/report.ts'
import { type MobileDaySummary, mobileDepartment, totalProfit, totalSale } from '../closing/mobileDay.ts'
import type { RepairJob } from '../repairs/repairJob.ts'

/** One row per name: how many records have it, and the sums of these amounts. The largest first sum comes first. */
function groupedRows<T>(
  records: readonly T[],
  nameOf: (record: T) => string,
  ...amounts: ((record: T) => number)[]
): ReportRow[] {
  // A row is name, count, then the sums, so index 2 is the first amount and the one that sorts.
  // Negative sums go last.
  return [...Map.groupBy(records, nameOf)]
    .map(([name, group]) => [name, group.length, ...amounts.map((amount) => sumOf(group, amount))])
    .sort((a, b) => Number(b[2]) - Number(a[2]))
}

const modelOf = (unit: ImeiRecord) => unit.model
const costOf = (unit: ImeiRecord) => unit.purchasePrice
/**
 * Names for the sources that are customers. A unit with another source is listed under its
 * supplier's name.
 */
const sources: Record<string, string> = { tradein: 'Exchange', used: 'Purane phone (customers)' }

/**
 * Goes by the unit's present status: one that is no longer marked sold is left out even if its
 * soldAt lies in the period. Sales by model go by bills instead and keep such a sale.
 */
export const unitsSoldIn = (units: readonly ImeiRecord[], period: DateRange): ImeiRecord[] =>
  units.filter((unit) => unit.status === 'sold' && isWithin(period, unit.soldAt))

/** The bills' lines of one part of the shop. What came back in the period counts with a minus, as in the sale. */
function linesOf(shop: ShopController, period: DateRange, department: 'mobiles' | 'repair') {
  return salesOfPeriod(shop, period).flatMap((bill) => {
    // The factor for all amounts of the bill: a bill of 2500 that comes back in the period gives
    // −1 × 2500 = −2500. At 0 the bill adds nothing, and its lines are not looked up.
    const count = countIn(period, bill)
    const lines = count === 0 ? [] : shop.saleItems.where('saleId', bill.id)
    return lines
      .filter((line) => mobileDepartment(line, shop.products.get(line.productId)?.category) === department)
      .map(({ productName, quantity, totalPrice, purchasePrice }) => ({
        ...{ bill, productName, quantity: count * quantity, sale: count * totalPrice },
        profit: count * (totalPrice - purchasePrice * quantity),
      }))
  })
}

/** What was sold of each model, the largest sale first. */
function soldModels(shop: ShopController, period: DateRange): ReportRow[] {
  // The line's name carries the unit's own number, so "Nova 5 (IMEI 111)" and "Nova 5 (IMEI 222)"
  // are both cut to "Nova 5" and share a row. A name without that part stays whole.
  const models = Map.groupBy(linesOf(shop, period, 'mobiles'), ({ productName }) => productName.split(' (IMEI ')[0])
  return [...models]
    .map(([model, lines]) => [
      model,
      ...(['quantity', 'sale', 'profit'] as const).map((key) => sumOf(lines, (line) => line[key])),
    ])
    .sort((a, b) => Number(b[2]) - Number(a[2]))
}

/**
 * What each repair brought in a period, by its bills: an advance counts on the day it was paid. The bill of an exchange, or
 * of an advance that was paid back, is no longer named by its job, but names it.
 */
function billedRepairs(shop: ShopController, jobs: readonly RepairJob[], period: DateRange) {
  // One job can have several bills, its delivery and its advances, and each of their uids leads
  // back to it.
  const byBill = new Map(jobs.flatMap((job) => [job.saleUid, ...job.advanceSaleUids].map((uid) => [uid, job])))
  const byNumber = new Map(jobs.map((job) => [job.jobNo, job]))
  // The bill's uid is tried first. Failing that, the number is read from the end of the line's
  // name: "Job #12" and "Job #12)" both give "12". A line that matches neither way has no job.
  const jobOf = ({ bill, productName }: { bill: Sale; productName: string }) =>
    byBill.get(bill.uid) ?? byNumber.get(/Job #([^\s)]+)\)?$/.exec(productName)?.[1] ?? '')
  // Grouped by job before technician, so an advance of 500 and a delivery of 1500 in one period
  // count as one job with a sale of 2000. Lines without a job fall into one group with the
  // fallback name.
  return [...Map.groupBy(linesOf(shop, period, 'repair'), jobOf)].map(([job, lines]) => ({
    technician: job?.technician || 'Koi naam nahi',
    sale: sumOf(lines, ({ sale }) => sale),
    profit: sumOf(lines, ({ profit }) => profit),
  }))
}

/**
 * The day must be the summary of the same period, because the first section is taken from it and
 * the others are worked out from the period. The stock section shows the units as they are now,
 * whatever the period.
 */
export function mobileReportSections(
  shop: ShopController,
  day: MobileDaySummary,
  period: DateRange,
  units: readonly ImeiRecord[],
  jobs: readonly RepairJob[],
): ReportSection[] {
  // Bought means added in the period, also when the unit has been sold since.
  const bought = units.filter((unit) => isWithin(period, unit.addedAt))
  return [
    {
      title: 'Hisaab (sale / munafa)',
      headers: ['Cheez', 'Sale', 'Munafa'],
      rows: [
        ['Mobiles', day.mobilesSale, day.mobilesProfit],
        ['Accessories', day.accessoriesSale, day.accessoriesProfit],
        ['Repair', day.repairSale, day.repairProfit],
        ['Load / SIM', day.loadSale, day.loadProfit],
        ['Services', day.servicesSale, day.servicesProfit],
        ...(day.discounts !== 0 ? [['Discount', -day.discounts, -day.discounts]] : []),
      ],
      total: ['KUL', totalSale(day), totalProfit(day)],
      amounts: [1, 2],
    },
    {
      title: 'Model ke hisaab se (bike)',
      headers: ['Model', 'Ginti', 'Sale', 'Munafa'],
      rows: soldModels(shop, period),
      amounts: [2, 3],
    },
    {
      title: 'Stock (model)',
      headers: ['Model', 'Ginti', 'Khareed'],
      rows: groupedRows(
        units.filter((unit) => unit.status === 'stock'),
        modelOf,
        costOf,
      ),
      amounts: [2],
    },
    {
      title: 'Repair aamdani (technician)',
      headers: ['Technician', 'Jobs', 'Sale', 'Munafa'],
      rows: groupedRows(
        billedRepairs(shop, jobs, period),
        ({ technician }) => technician,
        ({ sale }) => sale,
        ({ profit }) => profit,
      ),
      amounts: [2, 3],
    },
    {
      title: 'Supplier ke hisaab se (khareed)',
      headers: ['Supplier', 'Ginti', 'Khareed', 'Udhaar'],
      rows: groupedRows(
        bought,
        (unit) => sources[unit.source] ?? (unit.supplier || 'Supplier (naam nahi)'),
        costOf,
        (unit) => unit.supplierUdhaar,
      ),
      amounts: [2, 3],
    },
  ]
}
