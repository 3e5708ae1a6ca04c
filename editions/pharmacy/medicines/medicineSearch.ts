import { memoize } from '#core/database/memoize.ts'
import { searchKey, withBarcode } from '#core/formats/texts.ts'
import type { PharmacyStore } from '../kind.ts'
import { batchKey } from '../stock/batches.ts'
import { batchesOf } from '../stock/stock.ts'
import type { Medicine } from './medicine.ts'

export type SearchMode = 'all' | 'name' | 'formula' | 'company' | 'barcode'

/** What the search compares, made once for each version of a medicine. */
const searchKeys = memoize(({ name, formula, company, barcode }: Medicine) => ({
  all: searchKey(`${name} ${formula} ${barcode}`),
  name: searchKey(name),
  formula: searchKey(formula),
  company: searchKey(company),
  barcode: barcode.toLowerCase(),
  /** "Paracetamol 500 mg" and "paracetamol 500mg" are one formula */
  salt: formula.toLowerCase().replace(/[\s,+-]/g, ''),
}))

/** By what a medicine is found: its name first. */
export const medicineTexts = ({ name, barcode, formula, company }: Medicine) => [name, barcode, [formula, company]]

type Medicines = PharmacyStore['medicines']

const keptTexts = memoize((_: Medicines): Partial<Record<SearchMode, string[]>> => ({}))

/** What one mode compares, in the order of the medicines. */
function searchedTexts(medicines: Medicines, mode: SearchMode): string[] {
  const kept = keptTexts(medicines)
  kept[mode] ??= medicines.rows.map((medicine) => searchKeys(medicine)[mode])
  return kept[mode]
}

const byBarcode = memoize(({ rows }: Medicines) => Map.groupBy(rows, (medicine) => searchKeys(medicine).barcode))

const medicinesWithBarcode = ({ medicines }: PharmacyStore, code: string) =>
  withBarcode(code, (barcode) => byBarcode(medicines).get(barcode) ?? [])

const bySalt = memoize(({ rows }: Medicines) => Map.groupBy(rows, (medicine) => searchKeys(medicine).salt))

const hasBatch = (books: PharmacyStore, { uid }: Medicine, key: string) =>
  batchesOf(books, uid).some((batch) => batch.key === key)

/** The best matches first: the barcode itself, then what begins with the text, then what has all its words. */
export function searchMedicines(books: PharmacyStore, typed: string, limit: number, mode: SearchMode = 'all') {
  const text = searchKey(typed)
  const [words, batch] = [text.split(' '), batchKey(typed)]
  const { rows } = books.medicines
  const texts = searchedTexts(books.medicines, mode)
  const scanned = mode === 'all' || mode === 'barcode' ? medicinesWithBarcode(books, typed.trim().toLowerCase()) : []
  const [beginning, others]: Medicine[][] = [[], []]
  for (let at = 0; at < rows.length && beginning.length < limit; at++) {
    const searched = texts[at]
    if (searched.startsWith(text)) beginning.push(rows[at])
    else if (others.length >= limit) continue
    else if (words.every((word) => searched.includes(word)) || (mode === 'barcode' && hasBatch(books, rows[at], batch)))
      others.push(rows[at])
  }
  return [...new Set([...scanned, ...beginning, ...others])].slice(0, limit)
}

/** The medicine with this barcode, else the one that has a batch of this number. */
export function medicineByCode(books: PharmacyStore, code: string): Medicine | undefined {
  const key = batchKey(code)
  if (!key) return undefined
  return (
    medicinesWithBarcode(books, key.toLowerCase())[0] ?? books.medicines.rows.find((one) => hasBatch(books, one, key))
  )
}

/** All brands of a medicine's formula, itself among them. */
export function sameFormula(books: PharmacyStore, medicine: Medicine): readonly Medicine[] {
  const { salt } = searchKeys(medicine)
  return (salt && bySalt(books.medicines).get(salt)) || [medicine]
}
