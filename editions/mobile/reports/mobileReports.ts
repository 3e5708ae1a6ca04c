import { type DateRange, isWithin } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ImeiRecord } from '#core/serials/imeiRecord.ts'
import type { ReportRow, ReportSection } from '#kit/data/report.ts'
import { type MobileDaySummary, totalProfit, totalSale } from '../closing/mobileDay.ts'
import { type RepairJob, stockPartsCost } from '../repairs/repairJob.ts'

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

export function mobileReportSections(
  day: MobileDaySummary,
  period: DateRange,
  units: readonly ImeiRecord[],
  jobs: readonly RepairJob[],
): ReportSection[] {
  const delivered = jobs.filter((job) => job.status === 'delivered' && isWithin(period, job.deliveredAt))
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
      headers: ['Technician', 'Jobs', 'Charges', 'Munafa'],
      rows: groupedRows(
        delivered,
        (job) => job.technician || 'Koi naam nahi',
        (job) => job.charges,
        (job) => job.charges - job.partsCost - stockPartsCost(job),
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
