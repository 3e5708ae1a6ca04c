import { nameWords } from '#documents/import/headingWords.ts'
import type { SheetSource } from '#documents/import/pickSheet.ts'
import type { SheetRow } from '#documents/import/sheetRows.ts'
import { type Medicine, saleUnits, unitFactor } from '../medicines/medicine.ts'
import { expiryIn, noNameColumn } from '../medicines/medicinesOfSheet.ts'
import { batchKey } from '../stock/batches.ts'
import type { PurchaseLine } from './purchase.ts'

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

/** The lines of a distributor's bill, counted in the largest unit. A name that is no medicine's has no `line`. */
export function linesOfSheet(rows: readonly SheetRow<Heading>[], all: readonly Medicine[]) {
  const byName = new Map(all.map((medicine) => [medicine.name.toLowerCase(), medicine]))
  const byLooseName = new Map(all.map((medicine) => [looseName(medicine.name), medicine]))
  const named = rows.filter((row) => row.text('name'))
  return named.map((row): { name: string; line?: PurchaseLine } => {
    const name = row.text('name')
    const medicine = byName.get(name.toLowerCase()) ?? byLooseName.get(looseName(name))
    if (!medicine) return { name }
    const unit = saleUnits(medicine).at(-1)!
    const amount = (field: Heading, unit?: string) => row.amount(field, unit) ?? 0
    const line = {
      med: medicine.uid,
      name: medicine.name,
      batch: batchKey(row.text('batch')),
      exp: expiryIn(row),
      unit,
      factor: unitFactor(medicine, unit),
      qty: amount('qty', unit),
      bonus: amount('bonus', unit),
      tpUnit: amount('tpUnit'),
      disc: amount('disc', '%'),
      rate: amount('rate') || medicine.rate,
    }
    return { name, line }
  })
}
