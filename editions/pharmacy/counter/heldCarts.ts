import { decimal, listOf, looseText, strictFlag, type ValuesOf, within } from '#core/database/field.ts'
import type { HeldCarts } from '#editions/shopTemplate/counter/heldBills.tsx'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import type { PharmacyStore } from '../kind.ts'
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

function heldCart(cart: Cart): HeldCart {
  const { lines, cust, discPct, method, parchi, given } = cart
  const l = lines.map(({ med, unit, qty }) => ({ m: med, u: unit, q: qty }))
  return { c: cust, l, d: discPct, p: method, r: parchi, g: given }
}

/** Without the medicines and the customer that have been deleted meanwhile. */
function cartOf(books: PharmacyStore, { c, l, d, p, r, g }: HeldCart): Cart {
  const lines = l.filter(({ m }) => books.medicines.get(m)).map(({ m, u, q }) => ({ med: m, unit: u, qty: q }))
  return { ...openCart({ cust: books.customers.get(c)?.uid, lines }), discPct: d, method: p, parchi: r, given: g }
}

export function heldCarts(counter: Counter): HeldCarts<typeof heldFields, Cart> {
  const { books, cart } = counter
  return {
    shop: books.shop,
    key: books.settings.hold ? 'md_hold_v1' : '',
    fields: heldFields,
    cart,
    empty: () => emptyCart(counter),
    toHeld: heldCart,
    toCart: (held) => cartOf(books, held),
    describe(held) {
      const { lines, total } = cartFigures(books, cartOf(books, held))
      const names = lines.map(({ medicine }) => medicine.name)
      return { title: customerName(books, held.c), lineCount: held.l.length, noun: 'dawai', names, total }
    },
    nothingToHold: 'Bill khali hai — pehle dawai add karein',
    linesDropped: (count) => `${count} dawai ab list mein nahi — bill se hata di`,
  }
}
