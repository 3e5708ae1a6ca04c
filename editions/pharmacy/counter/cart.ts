import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { changeShared, type SharedValue } from '#kit/sharedValue.ts'
import type { PharmacyStore } from '../kind.ts'
import { type Medicine, unitFactor } from '../medicines/medicine.ts'
import { type Allocation, batchAllocator } from '../stock/batches.ts'
import { batchesOf } from '../stock/stock.ts'
import { bills } from './bill.ts'
import { saleTotals } from './sellMedicines.ts'

export interface CartLine {
  key: number
  med: string
  unit: string
  qty: number
}

export interface Cart {
  /** of the bill that it will become */
  uid: string
  lines: readonly CartLine[]
  cust: string
  method: string
  discPct: number
  parchi: boolean
  /** the cash handed over for a cash bill, as it is typed */
  given: string
  /** what the customer before gets back, shown until the next medicine comes */
  changeBefore: number
}

export interface CounterOpening {
  cust?: string
  lines?: readonly Omit<CartLine, 'key'>[]
  startsWithScan?: boolean
}

/** A counter at work: its shop, its cart, and what it was opened with. */
export interface Counter {
  books: PharmacyStore
  cart: SharedValue<Cart>
  opening: CounterOpening
}

export function openCart({ cust = '', lines = [] }: CounterOpening = {}): Cart {
  const keyed = lines.map((line, key) => ({ ...line, key }))
  const usual = { method: 'cash', discPct: 0, parchi: false, given: '', changeBefore: 0 }
  return { uid: bills.newId(), lines: keyed, cust, ...usual }
}

export const changeCart = ({ cart }: Counter, change: Partial<Cart>): void => changeShared(cart, change)

/** For the next customer. */
export const emptyCart = ({ cart }: Counter): void => cart.set(openCart())

/** Only whom the counter was opened for stays. */
export const clearCart = ({ cart, opening }: Counter): void => cart.set(openCart({ cust: opening.cust }))

/** A quantity of 0 takes the line out. */
export function changeLine(counter: Counter, key: number, change: Partial<CartLine>): void {
  const lines = counter.cart.get().lines.map((line) => (line.key === key ? { ...line, ...change } : line))
  changeCart(counter, { lines: lines.filter(({ qty }) => qty > 0) })
}

/** Half a strip becomes one tablet, since no tablet is halved. */
export function changeUnit(counter: Counter, key: number, unit: string): void {
  const line = counter.cart.get().lines.find((one) => one.key === key)
  const medicine = counter.books.medicines.get(line?.med ?? '')
  if (!line || !medicine) return
  changeLine(counter, key, { unit, qty: isWholePieces(medicine, unit, line.qty) ? line.qty : Math.ceil(line.qty) })
}

export const isWholePieces = (medicine: Medicine, unit: string, qty: number): boolean =>
  Number.isInteger(roundTo3Decimals(qty * unitFactor(medicine, unit)))

export const usualUnit = ({ perPatta }: Medicine): string => (perPatta > 1 ? 'patta' : 'goli')

/** Adds one unit, to the medicine's line if it has one in that unit. Answers the line's key. */
export function putMedicine(counter: Counter, medicine: Medicine): number {
  const { lines } = counter.cart.get()
  const unit = usualUnit(medicine)
  const same = lines.find((line) => line.med === medicine.uid && line.unit === unit)
  const key = same?.key ?? Math.max(-1, ...lines.map((line) => line.key)) + 1
  // The newest line stands last, since the keys for quantity and unit act on the last one.
  const line = { key, med: medicine.uid, unit, qty: (same?.qty ?? 0) + 1 }
  changeCart(counter, { lines: [...lines.filter((other) => other !== same), line] })
  return key
}

/** The cash for this bill, as it is typed; none on udhaar, by card or online. */
export const handedOver = ({ method, given }: Cart): string => (method === 'cash' ? given : '')

export type PricedLine = CartLine & Allocation & { medicine: Medicine; price: number }

/** The lines whose medicine still exists, with the batches they would take now. */
export function cartFigures(books: PharmacyStore, cart: Cart) {
  const { lines: all, discPct } = cart
  const take = batchAllocator((med) => batchesOf(books, med), books.settings, Date.now())
  const lines = all.flatMap((line): PricedLine[] => {
    const medicine = books.medicines.get(line.med)
    if (!medicine) return []
    const size = unitFactor(medicine, line.unit)
    const price = roundTo3Decimals(medicine.rate * size)
    return [{ ...line, ...take(line.med, Math.round(line.qty * size)), medicine, price }]
  })
  const totals = saleTotals(lines, discPct)
  return { lines, ...totals, change: Math.max(numberIn(handedOver(cart)) - totals.total, 0) }
}
