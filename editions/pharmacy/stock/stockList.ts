import type { PharmacyStore } from '../kind.ts'
import type { Medicine } from '../medicines/medicine.ts'
import { medicinesOfBooks } from './batches.ts'

interface ListRule<Row> {
  /** may depend on the medicine, its stock, the alert days and today's date */
  rowsOf: (books: PharmacyStore, medicine: Medicine) => Row[]
  medicineOf: (row: Row) => Medicine
  /** equal rows stand in the order of their medicines */
  order?: (a: Row, b: Row) => number
}

interface MadeList<Row> {
  sources: unknown[]
  /** of each medicine in the list of all */
  places: Map<Medicine, number>
  /** of the tallies */
  version: number
  rows: readonly Row[]
}

/**
 * A list that is drawn from the stock of all medicines. Menu and bell ask for it after every sale, so it is kept, and
 * only the medicines whose stock has changed are looked at again.
 */
export function stockList<Row>({ rowsOf, medicineOf, order }: ListRule<Row>): (books: PharmacyStore) => readonly Row[] {
  const kept = new WeakMap<object, MadeList<Row>>()

  function make(books: PharmacyStore, sources: unknown[]): MadeList<Row> {
    const all = books.medicines.rows
    const rows = all.flatMap((medicine) => rowsOf(books, medicine))
    const places = new Map(all.map((medicine, at) => [medicine, at]))
    return { sources, places, version: books.shop.tallies.version, rows: order ? rows.sort(order) : rows }
  }

  function update(books: PharmacyStore, last: MadeList<Row>): MadeList<Row> {
    const { version, changedSince } = books.shop.tallies
    if (version === last.version) return last
    const changedBooks = changedSince(last.version)
    if (!changedBooks) return make(books, last.sources)
    const changed = medicinesOfBooks(changedBooks)
    const others = last.rows.filter((row) => !changed.has(medicineOf(row).uid))
    const fresh = [...changed].flatMap((med) => books.medicines.get(med) ?? []).flatMap((one) => rowsOf(books, one))
    const placeOf = (row: Row) => last.places.get(medicineOf(row))!
    const rows = [...others, ...fresh].sort((a, b) => order?.(a, b) || placeOf(a) - placeOf(b))
    return { ...last, version, rows }
  }

  return (books) => {
    const sources = [books.medicines, books.settings.expiryDays, new Date().toDateString()]
    const last = kept.get(books.shop)
    const isSame = last?.sources.every((source, at) => source === sources[at])
    const list = last && isSame ? update(books, last) : make(books, sources)
    kept.set(books.shop, list)
    return list.rows
  }
}
