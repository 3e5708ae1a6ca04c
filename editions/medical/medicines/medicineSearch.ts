import { memoize } from '../../../core/shop/memoize.ts'
import type { MedicalStore } from '../kind.ts'
import { batchKey } from '../stock/batches.ts'
import { batchesOf } from '../stock/stock.ts'
import type { Medicine } from './medicine.ts'

export type SearchMode = 'all' | 'name' | 'formula' | 'company' | 'barcode'

/** What the search compares, made once for each version of a medicine. */
const searchKeys = memoize(({ name, formula, company, barcode }: Medicine) => ({
  all: `${name} ${formula} ${barcode}`.toLowerCase(),
  name: name.toLowerCase(),
  formula: formula.toLowerCase(),
  company: company.toLowerCase(),
  barcode: barcode.toLowerCase(),
  /** "Paracetamol 500 mg" and "paracetamol 500mg" are one formula */
  salt: formula.toLowerCase().replace(/[\s,+-]/g, ''),
}))

/** The best matches first: the barcode itself, then what begins with the text, then what has all its words. */
export function searchMedicines(books: MedicalStore, typed: string, limit: number, mode: SearchMode = 'all') {
  const text = typed.trim().toLowerCase()
  const words = text.split(/\s+/)
  const hasBatch = ({ uid }: Medicine) => batchesOf(books, uid).some(({ key }) => key === batchKey(text))
  const ranks: Medicine[][] = [[], [], []]
  for (const medicine of books.medicines.rows) {
    const keys = searchKeys(medicine)
    const searched = keys[mode]
    if (!words.every((word) => searched.includes(word)) && !(mode === 'barcode' && hasBatch(medicine))) continue
    const found = ranks[text && keys.barcode === text ? 0 : searched.startsWith(text) ? 1 : 2]
    if (found.length < limit) found.push(medicine)
  }
  return ranks.flat().slice(0, limit)
}

/** The medicine with this barcode, else the one that has a batch of this number. */
export function medicineByCode(books: MedicalStore, code: string): Medicine | undefined {
  const key = batchKey(code)
  if (!key) return undefined
  const { rows } = books.medicines
  return (
    rows.find((medicine) => searchKeys(medicine).barcode === key.toLowerCase()) ??
    rows.find(({ uid }) => batchesOf(books, uid).some((batch) => batch.key === key))
  )
}

/** All brands of a medicine's formula, itself among them. */
export function sameFormula(books: MedicalStore, medicine: Medicine): Medicine[] {
  const { salt } = searchKeys(medicine)
  return salt ? books.medicines.rows.filter((other) => searchKeys(other).salt === salt) : [medicine]
}
