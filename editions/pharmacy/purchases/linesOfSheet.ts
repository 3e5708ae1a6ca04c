import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { nameWords } from '#documents/import/headingWords.ts'
import type { ImportedRow } from '#documents/import/ImportPreview.tsx'
import type { SheetSource } from '#documents/import/pickSheet.ts'
import type { SheetRow } from '#documents/import/sheetRows.ts'
import { type Medicine, saleUnits, unitFactor } from '../medicines/medicine.ts'
import { expiryIn, noNameColumn } from '../medicines/medicinesOfSheet.ts'
import { batchKey } from '../stock/batches.ts'
import type { PurchaseLine } from './purchase.ts'
import { lineProblem } from './purchaseWrites.ts'

const words = {
  name: nameWords,
  batch: ['batch'],
  exp: ['exp'],
  bonus: ['bonus', 'free'],
  qty: ['qty', 'dabbe', 'quantity'],
  rate: ['retail', 'mrp'],
  disc: ['disc'],
  tpUnit: ['trade', 'tp', 'rate'],
}

type Heading = keyof typeof words

export const purchaseSheet: SheetSource<Heading> = {
  words,
  required: ['name'],
  noColumn: noNameColumn,
  failure: (reason) =>
    `Excel nahi parh saka: ${reason}  (Columns: Name, Batch, Expiry, Qty, Bonus, Trade, Disc, Retail)`,
}

/** Distributors write the same name with other blanks, dots and dashes. */
const looseName = (name: string) => name.toLowerCase().replace(/[\s,()-]|\.(?!\d)/g, '')

/**
 * The retail price of one piece. Most distributors state that of a whole box or strip: the reading is meant that comes nearest
 * to the medicine's price. For one that has none yet, it is the lowest at which a piece is not sold far below its cost.
 */
function retailOfPiece(stated: number, medicine: Medicine, cost: number): number {
  const known = medicine.rate
  if (stated <= 0) return known
  const readings = saleUnits(medicine).map((unit) => roundTo3Decimals(stated / unitFactor(medicine, unit)))
  // some medicines bring a little less than they cost
  if (known <= 0) return (cost > 0 && readings.findLast((price) => price >= cost * 0.9)) || stated
  const distance = (price: number) => Math.abs(Math.log(price / known))
  return readings.reduce((best, price) => (distance(price) < distance(best) ? price : best))
}

/** The lines of a distributor's bill, counted in the largest unit. A row that names no medicine has no `goods`. */
export function linesOfSheet(rows: readonly SheetRow<Heading>[], all: readonly Medicine[]) {
  const byName = new Map(all.map((medicine) => [medicine.name.toLowerCase(), medicine]))
  const byLooseName = new Map(all.map((medicine) => [looseName(medicine.name), medicine]))
  const named = rows.filter((row) => row.text('name'))
  return named.map((row): ImportedRow & { name: string; goods?: PurchaseLine } => {
    const name = row.text('name')
    const medicine = byName.get(name.toLowerCase()) ?? byLooseName.get(looseName(name))
    if (!medicine) return { line: row.line, name, problem: 'Dawai list mein nahi' }
    const unit = saleUnits(medicine).at(-1)!
    const amount = (field: Heading, unit?: string) => row.amount(field, unit) ?? 0
    const factor = unitFactor(medicine, unit)
    const tpUnit = amount('tpUnit')
    const goods = {
      med: medicine.uid,
      name: medicine.name,
      batch: batchKey(row.text('batch')),
      exp: expiryIn(row),
      unit,
      factor,
      qty: amount('qty', unit),
      bonus: amount('bonus', unit),
      tpUnit,
      rate: retailOfPiece(amount('rate'), medicine, tpUnit / factor),
      disc: amount('disc', '%'),
    }
    const unread = [
      row.quoteUnread(['qty', 'bonus'], unit),
      row.quoteUnread(['tpUnit', 'rate']),
      row.quoteUnread(['disc'], '%'),
    ].filter(Boolean)
    const noExpiry = goods.exp ? undefined : 'Expiry nahi parhi gayi'
    const warning = unread.length > 0 ? `${unread.join(', ')} number nahi hai` : noExpiry
    return { line: row.line, name, goods, problem: lineProblem(goods), warning }
  })
}
