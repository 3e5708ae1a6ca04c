import { decimal, listOf, looseText, strictFlag, type ValuesOf, within } from '../../../core/database/field.ts'
import { notice } from '../../../kit/overlays/notice.ts'
import { type HeldStore, holdBill, takeHeldBill } from '../../books/counter/heldBills.tsx'
import { customerName } from '../../books/parties/balances.ts'
import type { MedicalStore } from '../kind.ts'
import { type Cart, type Counter, cartFigures, emptyCart, openCart } from './cart.ts'

/** A cart under the short keys with which it is stored. */
const heldFields = {
  c: looseText(),
  l: listOf({ m: looseText(), u: looseText(), q: decimal(1) }),
  d: within(0, 100, decimal()),
  p: looseText('cash'),
  r: strictFlag(),
  g: looseText(),
}

type HeldCart = ValuesOf<typeof heldFields>

export const heldStore = ({ shop }: MedicalStore): HeldStore<typeof heldFields> => ({
  shop,
  key: 'md_hold_v1',
  fields: heldFields,
})

/** Nothing for an empty cart. */
function heldCart({ cart }: Counter): HeldCart | undefined {
  const { lines, cust, discPct, method, parchi, given } = cart.get()
  const l = lines.map(({ med, unit, qty }) => ({ m: med, u: unit, q: qty }))
  return l.length > 0 ? { c: cust, l, d: discPct, p: method, r: parchi, g: given } : undefined
}

/** Without the medicines and the customer that have been deleted meanwhile. */
function cartOf(books: MedicalStore, { c, l, d, p, r, g }: HeldCart): Cart {
  const lines = l.filter(({ m }) => books.medicines.get(m)).map(({ m, u, q }) => ({ med: m, unit: u, qty: q }))
  return { ...openCart({ cust: books.customers.get(c)?.uid, lines }), discPct: d, method: p, parchi: r, given: g }
}

export async function holdCart(counter: Counter, reopenKey: string): Promise<void> {
  const held = heldCart(counter)
  if (!held) return notice('Bill khali hai — pehle dawai add karein')
  // Emptied first, so that a double press holds one bill.
  const before = counter.cart.get()
  emptyCart(counter)
  if (!(await holdBill(heldStore(counter.books), held, reopenKey))) counter.cart.set(before)
}

export async function reopenHeldCart(counter: Counter): Promise<void> {
  const { books } = counter
  const describe = (held: HeldCart) => {
    const { lines, total } = cartFigures(books, cartOf(books, held))
    const names = lines.map(({ medicine }) => medicine.name)
    return { title: customerName(books, held.c), lineCount: held.l.length, noun: 'dawai', names, total }
  }
  const held = await takeHeldBill(heldStore(books), describe, () => heldCart(counter))
  if (!held) return
  counter.cart.set(cartOf(books, held))
  const dropped = held.l.length - counter.cart.get().lines.length
  if (dropped > 0) notice(`${dropped} dawai ab list mein nahi — bill se hata di`, true)
}
