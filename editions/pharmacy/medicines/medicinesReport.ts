import { type Report, tableOf } from '#kit/data/report.ts'
import type { PharmacyStore } from '../kind.ts'
import { expiryText } from '../stock/expiry.ts'
import { batchesByExpiry, medicineStock, nearestExpiry, stockCostValue } from '../stock/stock.ts'
import { type Medicine, packingText, stockText } from './medicine.ts'

/** The list as it goes out, and the batches that it consists of. */
export function medicinesReport(books: PharmacyStore, medicines: readonly Medicine[]): Report {
  const stock = tableOf(
    medicines,
    [
      ['Dawai', ({ name }) => name],
      ['Formula', ({ formula }) => formula],
      ['Company', ({ company }) => company],
      ['Rack', ({ rack }) => rack],
      ['Packing', packingText],
      ['Stock', (one) => stockText(one, medicineStock(books, one.uid))],
      ['Expiry', ({ uid }) => expiryText(nearestExpiry(books, uid))],
      ['Trade', ({ tp }) => tp],
      ['Retail', ({ rate }) => rate],
      ['Maal', (one) => stockCostValue(books, one), 'amount'],
    ],
    'Stock',
  )
  const batches = {
    title: 'Batches',
    headers: ['Dawai', 'Batch', 'Expiry', 'Stock'],
    rows: medicines.flatMap((one) =>
      batchesByExpiry(books, one.uid).map(({ text, exp, stock }) => [
        one.name,
        text,
        expiryText(exp),
        stockText(one, stock),
      ]),
    ),
  }
  return { title: 'Dawaiyan / Stock', subtitle: `${medicines.length} dawaiyan`, sections: [stock, batches] }
}
