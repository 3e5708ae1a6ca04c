/*
 * Turns a trade counter's cart into a small record for the list of held bills, and such a record
 * into a cart again. heldCart writes the short keys, `heldFields` reads them back, and cartOf lays
 * them over a fresh cart from nextCart. A cart field that is to survive holding has to be added in
 * all three; otherwise it comes back with nextCart's value.
 */
import {
  type Field,
  listOf,
  looseDecimal,
  looseText,
  optional,
  strictFlag,
  type ValuesOf,
} from '#core/database/field.ts'
import { dotted } from '#core/formats/texts.ts'
import type { TradeStore } from '../BooksStore.ts'
import { type StockItem, unitNamed, whenPositive } from '../items/item.ts'
import { customerName } from '../parties/balances.ts'
import { factor } from '../records.ts'
import { placeOf } from '../stock/stockMove.ts'
import { type Counter, optionsOf } from './Counter.ts'
import { type Cart, cartFigures, nextCart } from './cart.ts'
import type { HeldCarts } from './heldBills.tsx'

/**
 * Any number is kept, 0 included; anything else reads as undefined, which is a line without its
 * own rate.
 */
const ownRate: Field<number | undefined> = { read: (value) => (typeof value === 'number' ? value : undefined) }

/** A cart under the short keys with which it is stored. */
const heldFields = {
  c: looseText(),
  st: looseText(),
  r: looseText('retail'),
  m: looseText('cash'),
  l: listOf({ i: looseText(), u: looseText(), f: whenPositive, q: factor, p: ownRate, s: optional(looseText()) }),
  d: looseDecimal(),
  dp: looseDecimal(),
  dl: looseDecimal(),
  /** with a delivery */
  wd: strictFlag(),
  /** on udhaar only for its party's kind */
  up: strictFlag(),
  x: strictFlag(true),
  n: looseText(),
  sm: optional(looseText()),
  g: looseText(),
  lc: looseText('vodevu'),
  /** the quotation that the bill is made from, so that it is still marked when the bill is saved */
  qt: optional(looseText()),
}

/**
 * Bills already held on a device carry these keys, so a renamed key would read as missing in them.
 */
type HeldCart = ValuesOf<typeof heldFields>

function heldCart({ items }: TradeStore, cart: Cart): HeldCart {
  const { lines, method, given, paidNow } = cart
  // The unit's size is stored with the line: if a box of 12 is later changed to 10, the held line
  // still has `f` 12.
  const l = lines.map(({ item: id, unit, f, qty, price, shade }) => ({
    i: id,
    u: unit,
    f: f ?? sizeOf(items.get(id), unit),
    q: qty,
    p: price,
    s: shade || undefined,
  }))
  // `g` holds one sum, chosen by the method, and cartOf puts it back by the same test: 500 paid on
  // udhaar returns as `paidNow`, not as `given`. Undefined values drop out of the JSON.
  return {
    c: cart.cust,
    st: cart.site,
    r: cart.rate,
    m: method,
    l,
    d: cart.disc,
    dp: cart.discPct,
    dl: cart.delivery,
    wd: cart.withDelivery,
    up: cart.isUdhaarOfParty,
    x: cart.withGst,
    n: cart.note,
    sm: cart.salesman || undefined,
    g: method === 'udhaar' ? paidNow : given,
    lc: cart.loc,
    qt: cart.quote || undefined,
  }
}

const sizeOf = (item: StockItem | undefined, unit: string) => item && unitNamed(item, unit).f

/** Without the items and the customer that have been deleted meanwhile. */
function cartOf({ books, cart }: Counter, held: HeldCart): Cart {
  // Keys are given before deleted items are filtered out, so they stay distinct but may have gaps:
  // of three lines without the second, 0 and 2 remain.
  const lines = held.l.map(({ i, u, f, q, p, s }, key) => ({ key, item: i, unit: u, f, qty: q, price: p, shade: s }))
  // nextCart has to come first, for the later entries override it. With a deleted customer neither
  // `cust` nor `site` is overridden.
  return {
    ...nextCart(books, cart.get()),
    ...((!held.c || books.customers.get(held.c)) && { cust: held.c, site: held.st }),
    lines: lines.filter(({ item }) => books.items.get(item)),
    rate: held.r,
    method: held.m,
    disc: held.d,
    discPct: held.dp,
    delivery: held.dl,
    withDelivery: held.wd,
    isUdhaarOfParty: held.up,
    withGst: held.x,
    note: held.n,
    salesman: held.sm ?? '',
    [held.m === 'udhaar' ? 'paidNow' : 'given']: held.g,
    loc: placeOf(held.lc),
    quote: held.qt ?? '',
  }
}

export function heldCarts(counter: Counter): HeldCarts<typeof heldFields, Cart> {
  const { books, cart } = counter
  return {
    shop: books.shop,
    key: optionsOf(counter).heldBillsKey ?? '',
    fields: heldFields,
    cart,
    empty: () => cart.set(nextCart(books, cart.get())),
    toHeld: (cart) => heldCart(books, cart),
    toCart: (held) => cartOf(counter, held),
    describe(held) {
      const { lines, total } = cartFigures(books, cartOf(counter, held))
      const names = lines.map((line) => line.name)
      // `lineCount` counts the stored lines, deleted items included, while names and total come
      // from the rebuilt cart. reopenHeldCart needs that difference to tell how many lines were
      // dropped.
      return { title: dotted(customerName(books, held.c), held.st), lineCount: held.l.length, names, total }
    },
    nothingToHold: 'Bill khali hai — pehle item add karein',
    linesDropped: (count) => `${count} item ab list mein nahi — bill se hata diye`,
  }
}
