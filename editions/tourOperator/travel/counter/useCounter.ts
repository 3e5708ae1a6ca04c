import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { linesSince } from '#editions/shared/counter/linesSince.ts'
import { refuseNoNumber } from '#kit/fields/refuseNoNumber.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { notice } from '#kit/overlays/notice.ts'
import { useAgency } from '../../access/agency.ts'
import { findRecord } from '../../access/record.ts'
import { parties } from '../../parties/party.ts'
import { accounts } from '../../posting/accounts.ts'
import { isService, itemUnitCost } from '../inventory/item.ts'
import { isOut, type StockedItem } from '../inventory/itemParts.tsx'
import type { CounterSale } from './operations.ts'
import { posSaleNumber, posSales } from './posSale.ts'
import { printPosReceipt } from './printPosReceipt.tsx'

interface Cart {
  newId: string
  /** in the order in which they were added, by the item's id; a line has a price only when the cashier changed it */
  lines: { key: string; qty: number; price?: number }[]
  customer: 'walk' | 'khata'
  partyId: string
  /** the client from whose khata the counter was opened, until his sale is stored */
  openedFor: string
  walkInName: string
  discount: string
  mode: CounterSale['mode']
  bank: string
  /** empty: the whole total, and on credit nothing */
  received: string
}

const emptyCart = (client = ''): Cart => ({
  newId: posSales.newId(),
  lines: [],
  customer: client ? 'khata' : 'walk',
  partyId: client,
  openedFor: client,
  walkInName: '',
  discount: '',
  mode: 'Cash',
  bank: accounts.bank,
  received: '',
})

export const mostOf = (item: StockedItem): number => (isService(item) ? Number.POSITIVE_INFINITY : item.stock)

/** A quantity of 0 takes the line off; without its last line the sale is the next customer's, unless it was begun for this one. */
function withLine(cart: Cart, key: string, change: Partial<Cart['lines'][number]>): Cart {
  const lines = cart.lines.some((line) => line.key === key) ? cart.lines : [...cart.lines, { key, qty: 0 }]
  const changed = lines.map((line) => (line.key === key ? { ...line, ...change } : line))
  const left = changed.filter(({ qty }) => qty > 0)
  if (left.length > 0) return { ...cart, lines: left }
  return emptyCart(cart.customer === 'khata' && cart.partyId === cart.openedFor ? cart.openedFor : '')
}

const quantityIn = ({ lines }: Cart, item: StockedItem) => lines.find(({ key }) => key === item.uid)?.qty ?? 0

const withOneMore = (cart: Cart, item: StockedItem) =>
  withLine(cart, item.uid, { qty: Math.min(quantityIn(cart, item) + 1, mostOf(item)) })

/** An item that has been deleted meanwhile is left out. */
function figuresOf(cart: Cart, items: readonly StockedItem[]) {
  const lines = cart.lines.flatMap(({ key, qty, price }) => {
    const item = items.find(({ uid }) => uid === key)
    if (!item) return []
    const rate = price ?? item.sale_rate
    const cost = qty * itemUnitCost(item)
    return { item, qty, rate, total: qty * rate, cost }
  })
  const subtotal = sumOf(lines, ({ total }) => total)
  const total = Math.max(0, subtotal - numberIn(cart.discount))
  return {
    lines,
    subtotal,
    total,
    count: sumOf(lines, ({ qty }) => qty),
    profit: total - sumOf(lines, ({ cost }) => cost),
    received: cart.received === '' && cart.mode !== 'Udhaar' ? total : numberIn(cart.received),
  }
}

/** The sale that is being put together. `openedFor` is the id of an item to start with, or of the customer. */
export function useCounter(items: readonly StockedItem[], openedFor: string) {
  const { shop, calls } = useAgency()
  const [cart, setCart] = useState((): Cart => {
    const item = items.find(({ uid }) => uid === openedFor)
    if (findRecord(shop, parties, openedFor)) return emptyCart(openedFor)
    return item ? withOneMore(emptyCart(), item) : emptyCart()
  })
  const [latest, setLatest] = useState(openedFor)
  const figures = figuresOf(cart, items)
  const clear = () => setCart(emptyCart())
  /** what a walk-in customer gives is not the whole total */
  const isShort = cart.customer === 'walk' && isDue(figures.total - figures.received)

  const tellStock = ({ name, stock, unit }: StockedItem) =>
    notice(`${name}: stock mein sirf ${quantityText(stock, unit)} hain.`, true)

  function add(item: StockedItem): void {
    if (isOut(item)) notice(`${item.name} ka stock khatam hai — pehle Buy karein.`, true)
    else if (quantityIn(cart, item) >= mostOf(item)) tellStock(item)
    else setCart((cart) => withOneMore(cart, item))
    if (!isOut(item)) setLatest(item.uid)
  }

  async function charge(): Promise<void> {
    const problem = refuseNoNumber()
    if (problem) return notice(problem, true)
    const id = accepted(
      await calls.savePosSale({
        newId: cart.newId,
        partyId: cart.customer === 'khata' ? cart.partyId : undefined,
        walkInName: cart.walkInName,
        lines: figures.lines.map(({ item, qty, rate }) => ({ item_id: item.uid, qty, rate })),
        discount: numberIn(cart.discount),
        mode: cart.mode,
        bank: cart.bank,
        received: figures.received,
      }),
    )
    setCart((now) => ({ ...emptyCart(), lines: linesSince(cart.lines, now.lines) }))
    const sale = findRecord(shop, posSales, id)
    notice(`Sale save ho gayi${sale ? ` — ${posSaleNumber(sale)}` : ''}`)
    if (sale) await printPosReceipt(shop, sale)
  }

  return {
    cart,
    figures,
    isShort,
    latest,
    add,
    clear,
    charge,
    quantityOf: (item: StockedItem) => quantityIn(cart, item),
    set: (change: Partial<Cart>) => setCart((cart) => ({ ...cart, ...change })),
    setLine: (item: StockedItem, change: { qty?: number; price?: number }) =>
      setCart((cart) => withLine(cart, item.uid, change)),
  }
}

export type Counter = ReturnType<typeof useCounter>
