/*
 * Turns lists of phones into report tables and hands them out as PDF or CSV files with dated
 * names. The CSV path builds a wide table of one row per unit through `unitsReport`, while
 * `mobileListPdf` builds a shorter table with a total for paper. Both take price and status from
 * the same helpers, so a unit reads alike in either.
 */
import { formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { type ImeiRecord, unitDetailLine } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { saveFile } from '#documents/files/saveFile.ts'
import { outputReport } from '#documents/reports/exportReport.ts'
import { reportCsv } from '#documents/reports/reportFormats.ts'
import { columnSum, type Report, type ReportRow } from '#kit/data/report.ts'
import { numberWord } from '../phoneShop.ts'

const datedName = (name: string) => `Tallivo_${name}_${formatDate(Date.now(), 'yyyyMMdd')}`

/**
 * Each run of other characters in the title becomes one underscore, so "Stock (May 2)" gives
 * "Stock_May_2_" before the date is set around it.
 */
export const exportTablePdf = (shop: ShopController, report: Report): Promise<boolean> =>
  outputReport(shop, report, 'pdf', { fileName: datedName(report.title.replace(/[^A-Za-z0-9]+/g, '_')) })

export function exportCsv(report: Report): boolean {
  const name = datedName(report.title.replace(/[^A-Za-z]+/g, '_'))
  return saveFile(new Blob([reportCsv(report)]), 'text/csv', `${name}.csv`, report.title)
}

/** The asking price of a unit in stock, else what it was sold for. */
export const listedPrice = (unit: ImeiRecord): number => (unit.status === 'stock' ? unit.salePrice : unit.soldPrice)

/**
 * Whatever is not 'stock' reads as sold, the same split that `listedPrice` makes.
 */
const stockWord = (unit: ImeiRecord) => (unit.status === 'stock' ? 'Stock' : 'Sold')
/**
 * A time of 0 means that the day is not known or has not come, and gives an empty cell.
 */
const shortDay = (at: number) => (at > 0 ? formatDate(at, 'dd/MM/yy') : '')

/**
 * Gives "8GB/128GB", or the one known part without a slash.
 */
export const memoryText = (unit: ImeiRecord): string => [unit.ram, unit.storage].filter(Boolean).join('/')

/**
 * The cells stand in the order of the headers in `unitsReport`; a column added or moved here must
 * change there too. A unit without a supplier shows the person who sold it.
 */
const imeiRecordExportRow = (unit: ImeiRecord): ReportRow => [
  unit.model,
  unit.imei,
  unit.imei2,
  memoryText(unit),
  unit.color,
  unit.pta,
  unit.condition,
  roundRupees(unit.purchasePrice),
  roundRupees(listedPrice(unit)),
  unit.supplier || unit.sellerName,
  shortDay(unit.addedAt),
  stockWord(unit),
  unit.customerName,
  shortDay(unit.soldAt),
]

/** The units in a form that the import of phones reads again. */
export function unitsReport(title: string, units: readonly ImeiRecord[], word: string): Report {
  const headers = [
    'Model',
    word,
    `${word} 2`,
    'RAM/Storage',
    'Rang',
    'PTA',
    'Halat',
    'Khareed',
    'Sale',
    'Supplier',
    'Aaya',
    'Status',
    'Customer',
    'Bika',
  ]
  return { title, sections: [{ headers, rows: units.map(imeiRecordExportRow) }] }
}

export const exportUnits = (shop: ShopController, title: string, units: readonly ImeiRecord[]): boolean =>
  exportCsv(unitsReport(title, units, numberWord(shop)))

export function mobileListPdf(shop: ShopController, units: readonly ImeiRecord[], title: string): Promise<boolean> {
  // Built before the report because the subtitle adds up column 3, the purchase price. Columns
  // count from 0, and `amounts` names the same two price columns, so moving a cell means changing
  // these numbers too. A second number goes on its own line in the same cell.
  const rows = units.map((unit) => [
    unit.model,
    [unit.imei, unit.imei2].filter(Boolean).join('\n'),
    unitDetailLine(unit),
    unit.purchasePrice,
    listedPrice(unit),
    stockWord(unit),
  ])
  return exportTablePdf(shop, {
    title,
    subtitle: `${units.length} mobiles - khareed ${amountText(columnSum(rows, 3))}`,
    sections: [
      { title, headers: ['Model', numberWord(shop), 'Detail', 'Khareed', 'Sale', 'Status'], rows, amounts: [3, 4] },
    ],
  })
}
