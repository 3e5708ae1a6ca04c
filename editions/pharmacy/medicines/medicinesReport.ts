import type { Report } from '#kit/data/report.ts'
import type { PharmacyStore } from '../kind.ts'
import { expiryText } from '../stock/expiry.ts'
import { batchesOf, medicineStock, nearestExpiry, stockCostValue } from '../stock/stock.ts'
import { type Medicine, packingText, stockText } from './medicine.ts'

/** The list as it goes out, and the batches that it consists of. */
export function medicinesReport(books: PharmacyStore, medicines: readonly Medicine[]): Report {
  const stock = {
    title: 'Stock',
    headers: ['Dawai', 'Formula', 'Company', 'Rack', 'Packing', 'Stock', 'Expiry', 'Trade', 'Retail', 'Maal'],
    rows: medicines.map((one) => [
      one.name,
      one.formula,
      one.company,
      one.rack,
      packingText(one),
      stockText(one, medicineStock(books, one.uid)),
      expiryText(nearestExpiry(books, one.uid)),
      one.tp,
      one.rate,
      stockCostValue(books, one),
    ]),
    amounts: [9],
  }
  const batches = {
    title: 'Batches',
    headers: ['Dawai', 'Batch', 'Expiry', 'Stock'],
    rows: medicines.flatMap((one) =>
      batchesOf(books, one.uid).map(({ text, exp, stock }) => [one.name, text, expiryText(exp), stockText(one, stock)]),
    ),
  }
  return { title: 'Dawaiyan / Stock', subtitle: `${medicines.length} dawaiyan`, sections: [stock, batches] }
}
