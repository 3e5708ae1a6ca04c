import { type DateRange, isWithin } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { linesCost, linesTotal } from '#core/sales/billLine.ts'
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
  return [...Map.groupBy(records, nameOf)]
    .map(([name, group]) => [name, group.length, ...amounts.map((amount) => sumOf(group, amount))])
    .sort((a, b) => Number(b[2]) - Number(a[2]))
}

const modelOf = (unit: ImeiRecord) => unit.model
const costOf = (unit: ImeiRecord) => unit.purchasePrice
const sources: Record<string, string> = { tradein: 'Exchange', used: 'Purane phone (customers)' }

export const unitsSoldIn = (units: readonly ImeiRecord[], period: DateRange): ImeiRecord[] =>
  units.filter((unit) => unit.status === 'sold' && isWithin(period, unit.soldAt))

/** What a repair brought in a period, by its bills: an advance counts on the day it was paid, as it does in the sale. */
function billedInPeriod(shop: ShopController, job: RepairJob, period: DateRange) {
  const lines = [...job.advanceSaleUids, job.saleUid]
    .flatMap((uid) => shop.sales.byUid(uid) ?? [])
    .filter((bill) => !bill.isReturned && isWithin(period, bill.timestamp))
    .flatMap((bill) => shop.saleItems.where('saleId', bill.id))
    .filter((line) => mobileDepartment(line) === 'repair')
  if (lines.length === 0) return []
  const [sale, cost] = [linesTotal(lines), linesCost(lines)]
  return [{ job, sale, profit: sale - cost }]
}

export function mobileReportSections(
  shop: ShopController,
  day: MobileDaySummary,
  period: DateRange,
  units: readonly ImeiRecord[],
  jobs: readonly RepairJob[],
): ReportSection[] {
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
        ...(day.discounts > 0 ? [['Discount', -day.discounts, -day.discounts]] : []),
      ],
      total: ['KUL', totalSale(day), totalProfit(day)],
      amounts: [1, 2],
    },
    {
      title: 'Model ke hisaab se (bike)',
      headers: ['Model', 'Ginti', 'Sale', 'Munafa'],
      rows: groupedRows(
        unitsSoldIn(units, period),
        modelOf,
        (unit) => unit.soldPrice,
        (unit) => unit.soldPrice - unit.purchasePrice,
      ),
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
        jobs.flatMap((job) => billedInPeriod(shop, job, period)),
        ({ job }) => job.technician || 'Koi naam nahi',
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
