import { memoize } from '#core/database/memoize.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { BookView } from '#core/shop/lists/TallyList.ts'
import type { PharmacyStore } from '../kind.ts'
import type { Medicine } from '../medicines/medicine.ts'
import { batchBook, byExpiry, type MedicineBatch, pieceCost, readBatches, stockBook } from './batches.ts'
import { daysToExpiry, isExpired } from './expiry.ts'
import { stockList } from './stockList.ts'

// The stock as the page reads it. All of it comes from tallies, so it is right before the history is loaded.

const batchesIn = memoize(({ sums }: BookView) => {
  const all = readBatches(sums)
  return { all, held: all.filter(({ stock }) => stock !== 0) }
})

export const medicineStock = ({ shop }: PharmacyStore, med: string): number => shop.tallies.get(stockBook, med)

/** The earliest expiry first. Without `all` the empty ones are left out. */
export const batchesOf = ({ shop }: PharmacyStore, med: string, all = false): readonly MedicineBatch[] =>
  batchesIn(shop.tallies.of(batchBook(med)))[all ? 'all' : 'held']

/** Those that are not empty, pieces without a number by their expiry. */
export const batchesByExpiry = (books: PharmacyStore, med: string): MedicineBatch[] => byExpiry(batchesOf(books, med))

export const batchesInStock = (books: PharmacyStore, med: string): MedicineBatch[] =>
  batchesByExpiry(books, med).filter(({ stock }) => stock > 0)

export const sellableStock = (books: PharmacyStore, med: string): number =>
  sumOf(batchesInStock(books, med), ({ exp, stock }) => (isExpired(exp, Date.now()) ? 0 : stock))

export const nearestExpiry = (books: PharmacyStore, med: string): number =>
  batchesOf(books, med).find(({ stock, exp }) => stock > 0 && exp > 0)?.exp ?? 0

/** A batch of which more was sold than there was takes its pieces from the others. */
export const stockCostValue = (books: PharmacyStore, medicine: Medicine): number =>
  Math.max(
    sumOf(batchesByExpiry(books, medicine.uid), (batch) => batch.stock * pieceCost(batch, medicine)),
    0,
  )

export const stockRetailValue = (books: PharmacyStore, { uid, rate }: Medicine): number =>
  Math.max(medicineStock(books, uid), 0) * rate

export const isShort = (books: PharmacyStore, { uid, minStock }: Medicine): boolean =>
  minStock > 0 && medicineStock(books, uid) <= minStock

export const shortMedicines = stockList<Medicine>({
  rowsOf: (books, medicine) => (isShort(books, medicine) ? [medicine] : []),
  medicineOf: (medicine) => medicine,
})

/** Whole boxes that bring the stock to twice its minimum; at least one. */
export function reorderQty(books: PharmacyStore, { uid, minStock, perPatta, perDabba }: Medicine): number {
  const need = Math.max(2 * minStock - medicineStock(books, uid), perPatta)
  const box = perPatta * perDabba
  return Math.ceil(need / box) * box
}

export interface ExpiringBatch {
  medicine: Medicine
  batch: MedicineBatch
  /** below 0 once it has expired */
  days: number
  value: number
}

function expiringBatches(books: PharmacyStore, medicine: Medicine): ExpiringBatch[] {
  const [now, within] = [Date.now(), books.settings.expiryDays]
  return batchesInStock(books, medicine.uid)
    .filter(({ exp }) => exp > 0 && daysToExpiry(exp, now) <= within)
    .map((batch) => ({
      medicine,
      batch,
      days: daysToExpiry(batch.exp, now),
      value: batch.stock * pieceCost(batch, medicine),
    }))
}

/** The batches that have expired or will within the alert days, soonest first. */
export const expiryWatchList = stockList<ExpiringBatch>({
  rowsOf: expiringBatches,
  medicineOf: ({ medicine }) => medicine,
  order: (a, b) => a.days - b.days,
})

export const valueOfBatches = (batches: readonly ExpiringBatch[]): number => sumOf(batches, ({ value }) => value)

const medicinesIn = memoize((list: readonly ExpiringBatch[]) => new Set(list.map(({ medicine }) => medicine)))

/** Those that have a batch on the watch list. */
export const expiringMedicines = (books: PharmacyStore): ReadonlySet<Medicine> => medicinesIn(expiryWatchList(books))
