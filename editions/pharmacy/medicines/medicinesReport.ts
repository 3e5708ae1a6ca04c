import type { Report } from '#kit/data/report.ts'
import type { PharmacyStore } from '../kind.ts'
import { type MedicineBatch, pieceCost } from '../stock/batches.ts'
import { expiryText } from '../stock/expiry.ts'
import { batchesOf } from '../stock/stock.ts'
import { type Medicine, packingText, stockText } from './medicine.ts'

const headers = [
  'Dawai',
  'Formula',
  'Company',
  'Rack',
  'Packing',
  'Batch',
  'Expiry',
  'Stock',
  'Trade',
  'Retail',
  'Maal',
]

/** for a medicine of which there is nothing */
const noBatch: MedicineBatch = { key: '', text: '', exp: 0, stock: 0, dist: '', since: 0 }

/** The list as it goes out, and can be imported again: a row for each batch. */
export function medicinesReport(books: PharmacyStore, medicines: readonly Medicine[]): Report {
  const rows = medicines.flatMap((one) => {
    const batches = batchesOf(books, one.uid)
    const about = [one.name, one.formula, one.company, one.rack, packingText(one)]
    return (batches.length > 0 ? batches : [noBatch]).map((batch) => [
      ...about,
      batch.text,
      batch.exp > 0 ? expiryText(batch.exp) : '',
      stockText(one, batch.stock),
      one.tp,
      one.rate,
      batch.stock * pieceCost(batch, one),
    ])
  })
  return {
    title: 'Dawaiyan / Stock',
    subtitle: `${medicines.length} dawaiyan`,
    sections: [{ headers, rows, amounts: [10] }],
  }
}
