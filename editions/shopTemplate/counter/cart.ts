import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { roundMoney, roundRupees, roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { nearZero } from '#core/formats/tolerances.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import type { TradeStore } from '../BooksStore.ts'
import { type BooksBillLine, baseQty, billNet, subtotalOf } from '../bills/bill.ts'
import { allUnits, type ItemUnit, type StockItem, unitNamed } from '../items/item.ts'
import { baseRateFor, type PartyKind, partyKindOf, rateFor } from '../items/rates.ts'
import { customerBalance } from '../parties/balances.ts'
import type { BooksQuotation } from '../quotations/quotation.ts'
import { godamQty, totalQty } from '../stock/stock.ts'
import type { Place } from '../stock/stockMove.ts'

export interface CounterLine {
  /** tells the lines of a cart apart */
  key: number
  item: string
  unit: string
  /** the base units in it, where the line comes from a document: the item's unit may be another one by now */
  f?: number
  qty: number
  /** a rate that was typed or quoted; without one the rate list applies */
  price?: number
  shade?: string
}

/** The bill or quotation that is being made. Every change makes a new cart. */
export interface Cart {
  /** the key of the document, made beforehand so that a double press stores one */
  uid: string
  /** `edit` changes the quotation with this uid */
  makes: 'bill' | 'quotation' | 'edit'
  /** that quotation, as the counter last took it in */
  seen?: BooksQuotation
  /** the quotation that the bill is made from */
  quote: string
  lines: readonly CounterLine[]
  cust: string
  site: string
  /** the party kind whose rates apply */
  rate: string
  method: string
  /** the party's kind has set udhaar, which another party takes back */
  isUdhaarOfParty: boolean
  loc: Place
  disc: number
  /** above 0 it takes the place of `disc` */
  discPct: number
  delivery: number
  /** the form for a delivery opens once the bill is saved */
  withDelivery: boolean
  note: string
  validDays: number
  salesman: string
  withGst: boolean
  /** as typed: the cash handed over, and what is paid now of an udhaar bill */
  given: string
  paidNow: string
  /** what the customer before gets back, shown until the next item comes */
  changeBefore: number
}

/** What a counter is opened with. */
export interface CounterOpening {
  cust?: string
  site?: string
  /** A line without a price takes the rate list's; one with 0 is free. */
  lines?: readonly Omit<CounterLine, 'key'>[]
  /** the party kind whose rates apply, in place of the customer's */
  rate?: string
  asQuotation?: boolean
  /** discount, freight and note of the sale that becomes a quotation */
  terms?: Pick<Cart, 'disc' | 'discPct' | 'delivery' | 'note'>
  /** called with each quotation that is saved */
  onQuoted?: () => void
  /** the camera opens at once */
  startsWithScan?: boolean
  /** a quotation to make a bill of, to change, or to begin a new one with */
  from?: { quotation: BooksQuotation; to: 'convert' | 'edit' | 'copy' }
}

export function openCart(books: TradeStore, opening: CounterOpening = {}): Cart {
  if (opening.from) return cartOfQuotation(books, opening.from)
  const { bills, quotations } = books.kind.families
  const empty: Cart = {
    uid: (opening.asQuotation ? quotations : bills).newId(),
    makes: opening.asQuotation ? 'quotation' : 'bill',
    quote: '',
    lines: (opening.lines ?? []).map(({ item, unit, f, qty, price, shade }, key) => {
      return { key, item, unit, f, qty, price, shade }
    }),
    cust: '',
    site: '',
    rate: 'retail',
    method: 'cash',
    isUdhaarOfParty: false,
    loc: 'vodevu',
    disc: 0,
    discPct: 0,
    delivery: 0,
    withDelivery: false,
    note: '',
    validDays: books.settings.quoteDays,
    salesman: '',
    withGst: true,
    given: '',
    paidNow: '',
    changeBefore: 0,
  }
  const cart = withParty(books, empty, opening.cust ?? '', opening.site)
  return { ...cart, ...opening.terms, rate: opening.rate ?? cart.rate }
}

function cartOfQuotation(books: TradeStore, { quotation, to }: NonNullable<CounterOpening['from']>): Cart {
  const { uid, cust, site, rate, lines, disc, discPct, delivery, note, validDays } = quotation
  const opened = openCart(books, { cust, lines, rate, asQuotation: to !== 'convert' })
  const cart = { ...opened, site, disc, discPct, delivery }
  if (to === 'convert') return { ...cart, quote: uid, method: cart.cust ? 'udhaar' : 'cash', isUdhaarOfParty: true }
  return to === 'edit' ? { ...cart, uid, makes: 'edit', seen: quotation, note, validDays } : { ...cart, note }
}

/** The cart with what others have saved of its quotation since the counter took it in. */
export function withNewerQuotation(books: TradeStore, cart: Cart): Cart {
  const newer = books.quotations.get(cart.uid)
  if (!cart.seen || !newer) return cart
  const [before, now] = [cart.seen, newer].map((quotation) => cartOfQuotation(books, { quotation, to: 'edit' }))
  const merged = withNewer(cart, before, now)
  return { ...merged, lines: merged.lines.map((line, key) => ({ ...line, key })), seen: newer }
}

/** The cart after a save, for the next customer: it has nothing of what the counter was opened with. */
export function nextCart(books: TradeStore, { makes, loc, validDays }: Cart): Cart {
  return { ...openCart(books, { asQuotation: makes !== 'bill' }), loc, validDays }
}

/** A customer brings their rates and their first vehicle or site. Without one, only the site is set. */
export function withParty(books: TradeStore, cart: Cart, id: string, site = ''): Cart {
  const customer = books.customers.get(id)
  if (!customer) return { ...cart, cust: '', site }
  const partyKind = partyKindOf(books.kind, customer.kind)
  const method = cart.isUdhaarOfParty ? 'cash' : cart.method
  const buysOnUdhaar = partyKind.onUdhaar === true && cart.makes === 'bill'
  return {
    ...cart,
    cust: id,
    site: site || (customer.sites[0] ?? ''),
    rate: rateOfParty(books, id),
    method: buysOnUdhaar ? 'udhaar' : method,
    isUdhaarOfParty: buysOnUdhaar && method !== 'udhaar',
  }
}

/** The party kinds whose rates can be chosen: only retail in a shop without rates by party. */
export const offeredRates = ({ kind, settings }: TradeStore): readonly PartyKind[] =>
  settings.rate3 ? kind.offeredPartyKinds(settings) : kind.partyKinds.slice(0, 1)

/** The party kind whose rates a customer gets; retail for none. */
export function rateOfParty(books: TradeStore, id: string): string {
  const partyKind = partyKindOf(books.kind, books.customers.get(id)?.kind ?? '')
  return offeredRates(books).includes(partyKind) ? partyKind.key : 'retail'
}

export const withoutParty = (cart: Cart): Cart => ({
  ...cart,
  cust: '',
  site: '',
  rate: 'retail',
  method: cart.method === 'udhaar' ? 'cash' : cart.method,
  isUdhaarOfParty: false,
})

/** One more of an item: on the line that already has it in the same unit and without a shade, else on a new one. */
export function withItem(books: TradeStore, cart: Cart, item: StockItem): [cart: Cart, key: number] {
  const unit = books.kind.sellingUnit(item)
  const same = cart.lines.findLast((line) => line.item === item.uid && line.unit === unit && !line.shade)
  if (same) return [withLine(cart, same.key, { qty: same.qty + 1 }), same.key]
  const key = Math.max(-1, ...cart.lines.map((line) => line.key)) + 1
  return [{ ...cart, lines: [...cart.lines, { key, item: item.uid, unit, qty: 1 }] }, key]
}

/** A line whose quantity falls to 0 leaves the cart. A typed rate was meant for the old unit and goes with it. */
export function withLine(cart: Cart, key: number, change: Partial<CounterLine>): Cart {
  const lines = cart.lines.flatMap((line) => {
    if (line.key !== key) return line
    const next = {
      ...line,
      ...(change.unit && change.unit !== line.unit && { price: undefined, f: undefined }),
      ...change,
    }
    const qty = roundTo3Decimals(next.qty)
    return qty > 0 ? { ...next, qty } : []
  })
  return { ...cart, lines }
}

/** A line of the cart with its item, and as it will stand on the bill. */
export interface PricedLine {
  line: CounterLine
  item: StockItem
  /** the party kind whose rate the line gets */
  rate: string
  /** that rate by the list, whatever was typed */
  usual: number
  billed: BooksBillLine
}

/** A unit that was renamed since keeps its size, under its new name if it has one. */
function unitOfLine(item: StockItem, { unit, f }: CounterLine): Pick<ItemUnit, 'n' | 'f'> {
  const units = allUnits(item)
  if (!f) return unitNamed(item, unit)
  return units.find((one) => one.n === unit && one.f === f) ?? units.find((one) => one.f === f) ?? { n: unit, f }
}

/** Lines whose item has been deleted are left out. */
function pricedLines(books: TradeStore, cart: Pick<Cart, 'lines' | 'rate'>): PricedLine[] {
  const { kind } = books
  return cart.lines.flatMap((line) => {
    const item = books.items.get(line.item)
    if (!item) return []
    const { n: unit, f } = unitOfLine(item, line)
    const isBulk = books.settings.rate3 && item.wsMin > 0 && item.wholesale > 0 && line.qty * f >= item.wsMin
    const rate = cart.rate === 'retail' && isBulk ? 'wholesale' : cart.rate
    const isKnown = unitNamed(item, unit).f === f
    const usual = isKnown ? rateFor(kind, item, unit, rate) : roundMoney(baseRateFor(kind, item, rate) * f)
    const price = line.price ?? usual
    const [pno] = kind.itemNumbers(item)
    const billed = { item: item.uid, name: kind.lineName(item), unit, f, qty: line.qty, price, cost: item.cost }
    return { line, item, rate, usual, billed: { ...billed, pno, shade: line.shade || undefined } }
  })
}

export type CartFigures = ReturnType<typeof cartFigures>

export function cartFigures(books: TradeStore, cart: Cart) {
  const priced = pricedLines(books, cart)
  const lines = priced.map(({ billed }) => billed)
  const subtotal = subtotalOf({ lines })
  const disc = cart.discPct > 0 ? roundRupees((subtotal * cart.discPct) / 100) : cart.disc
  const { gstPercent = 0 } = books.kind.counterOptions(books.settings)
  const hasGst = cart.withGst && cart.makes === 'bill'
  const tax = hasGst ? roundRupees((Math.max(subtotal - disc, 0) * gstPercent) / 100) : 0
  const total = billNet({ lines, disc, delivery: cart.delivery, tax })
  const isUdhaar = cart.method === 'udhaar'
  const handedOver = numberIn(isUdhaar ? cart.paidNow : cart.method === 'cash' ? cart.given : '')
  const paid = isUdhaar ? Math.min(Math.max(handedOver, 0), total) : total
  const given = isUdhaar ? 0 : handedOver
  const balance = cart.cust ? customerBalance(books, cart.cust) : 0
  const unpaid = total - paid
  // also beyond an udhaar bill: no khata has it
  const change = Math.max(handedOver - total, 0)
  return {
    priced,
    lines,
    subtotal,
    disc,
    tax,
    total,
    paid,
    unpaid,
    given,
    change,
    balance,
    balanceAfter: balance + unpaid,
  }
}

/** The items of which the bill takes more than there is. The dukaan can fetch from the godam, but not the reverse. */
export function shortItems(books: TradeStore, { priced }: CartFigures, loc: Place) {
  return [...Map.groupBy(priced, ({ item }) => item)].flatMap(([item, lines]) => {
    const available = (loc === 'godam' ? godamQty : totalQty)(books, item.uid)
    return sumOf(lines, ({ billed }) => baseQty(billed)) > available + nearZero ? { item, available } : []
  })
}
