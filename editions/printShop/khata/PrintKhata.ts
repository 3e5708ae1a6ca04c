import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { type DateRange, isWithin } from '#core/formats/dates.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue, isPositive, roundingRest } from '#core/formats/tolerances.ts'
import { paymentSides } from '#core/khata/khata.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useFromDocs } from '#core/shop/useShop.ts'
import { allocate, type Credit, daysSince, runningRows } from '#editions/shared/ledger/ledger.ts'
import { type Letterhead, letterheadOf, settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import type { LedgerRow } from '#kit/data/LedgerTable.tsx'
import type { printShopData } from '../data.ts'
import { expenses } from '../expenses/expense.ts'
import {
  materialBooks,
  materials,
  materialUse,
  type PrintMaterial,
  stockMoves,
  usualInkAlert,
} from '../materials/material.ts'
import {
  cancelledStage,
  dayNumber,
  deliveredAt,
  inHand,
  jobSummary,
  orders,
  orderTotal,
  type PrintOrder,
  workOf,
} from '../orders/order.ts'
import { methodText, type PrintPayment, payments } from '../payments/payment.ts'
import { type PrintShopConfig, printSettings } from '../settings/settings.ts'
import { customerBooks, customers, type PrintCustomer } from './customer.ts'

/** The families that come after the shop is usable. */
export const historyFamilies = [orders, payments, expenses, stockMoves]

/** `order` is the uid of the order that it tells of. */
type KhataRow = LedgerRow & { order?: string }

interface Settlement {
  paid: readonly PrintPayment[]
  opening: number
  /** the paid part of each order, by its uid, and of the opening balance */
  parts: Map<string, number>
}

/** What pays the bills, the oldest first. Money that went back pays none: the newest that was there then is gone first. */
function creditsOf(paid: readonly PrintPayment[], opening: number): Credit[] {
  const credits = [{ id: 'opening', amount: Math.max(-opening, 0), due: '' }]
  let gone = 0
  for (const { uid, amount, ord } of paid.toReversed()) {
    if (amount > 0) credits.push({ id: uid, amount, due: ord })
    else gone -= amount
    for (let at = credits.length - 1; at >= 0 && gone > 0; at--) {
      const taken = Math.min(gone, credits[at].amount)
      credits[at].amount -= taken
      gone -= taken
    }
  }
  return credits
}

/** By the list of a customer's orders, which stays the same array until one of them changes. */
const settlements = new WeakMap<readonly PrintOrder[], Settlement>()

/**
 * Answers every question about money and material, always from the shop as it is now. Balances and stock are tallies and
 * right from the start; whatever concerns single bills needs `loaded`.
 */
export class PrintKhata {
  readonly shop: ShopController

  constructor(shop: ShopController) {
    this.shop = shop
  }

  get db() {
    return this.shop.calls<typeof printShopData>('inkvora')
  }

  get settings(): PrintShopConfig {
    return settingsOf(this.shop, printSettings)
  }

  get letterhead(): Letterhead {
    return letterheadOf(this.shop, this.settings)
  }

  get loaded(): boolean {
    return this.shop.docs.loaded(...historyFamilies)
  }

  all<V>(family: DocFamily<V>): readonly Doc<V>[] {
    return this.shop.docs.of(family).rows
  }

  get<V>(family: DocFamily<V>, uid: string): Doc<V> | undefined {
    return this.shop.docs.get(family, uid)
  }

  label({ no }: Pick<PrintOrder, 'no'>): string {
    return seriesText(this.settings.prefix, no)
  }

  customerName(cust: string): string {
    return this.get(customers, cust)?.name ?? (cust ? 'Customer' : 'Walk-in')
  }

  customerPhone(cust: string): string {
    return this.get(customers, cust)?.phone ?? ''
  }

  /** Without the opening balance. */
  workTotal(cust: string): number {
    return this.shop.tallies.get(customerBooks.work, cust)
  }

  paidTotal(cust: string): number {
    return this.shop.tallies.get(customerBooks.paid, cust)
  }

  billCount(cust: string): number {
    return this.shop.tallies.get(customerBooks.bills, cust)
  }

  /** Above 0 the customer owes; below 0 the shop holds an advance. */
  balance(cust: string): number {
    return (this.get(customers, cust)?.opening ?? 0) + this.workTotal(cust) - this.paidTotal(cust)
  }

  /** What he has left for his next order. */
  advanceOf(cust: string): number {
    return Math.max(-this.balance(cust), 0)
  }

  /** What the customer owes besides an order, which a form may have opened some time ago. */
  balanceWithout(cust: string, opened?: PrintOrder): number {
    const order = this.get(orders, opened?.uid ?? '')
    return this.balance(cust) - (order?.cust === cust ? this.openAmount(order) : 0)
  }

  /** What all customers owe, or these. */
  totalReceivable(listed?: readonly PrintCustomer[]): number {
    const ids = new Set(listed ? [] : this.shop.tallies.of(customerBooks.work).sums.keys())
    for (const { uid } of listed ?? this.all(customers)) ids.add(uid)
    return sumOf([...ids], (cust) => Math.max(0, this.balance(cust)))
  }

  /** The highest balance first. */
  owingCustomers(): PrintCustomer[] {
    return this.all(customers)
      .map((customer) => ({ customer, balance: this.balance(customer.uid) }))
      .filter(({ balance }) => isDue(balance))
      .sort((a, b) => b.balance - a.balance)
      .map(({ customer }) => customer)
  }

  /** The newest first, cancelled ones too. */
  ordersOf(cust: string): readonly PrintOrder[] {
    return this.shop.docs.of(orders).where('cust', cust)
  }

  paymentsOf(cust: string): readonly PrintPayment[] {
    return this.shop.docs.of(payments).where('cust', cust)
  }

  paidOn({ cust, uid }: PrintOrder): number {
    return this.paidParts(cust).get(uid) ?? 0
  }

  /** A payment goes to the order that it names, then to the opening balance, then to the oldest bills; so does an advance. */
  private paidParts(cust: string): Settlement['parts'] {
    const [billed, paid] = [this.ordersOf(cust), this.paymentsOf(cust)]
    const opening = this.get(customers, cust)?.opening ?? 0
    let settlement = settlements.get(billed)
    if (settlement?.paid !== paid || settlement.opening !== opening) {
      const bills = billed.map((order) => ({ id: order.uid, date: order.date, amount: orderTotal(order) })).reverse()
      const { dues } = allocate([{ id: 'opening', date: 0, amount: opening }, ...bills], creditsOf(paid, opening), {
        tolerance: roundingRest,
      })
      settlement = { paid, opening, parts: new Map(dues.map((due) => [due.id, due.paid])) }
      settlements.set(billed, settlement)
    }
    return settlement.parts
  }

  openAmount(order: PrintOrder): number {
    return Math.max(0, orderTotal(order) - this.paidOn(order))
  }

  /** The oldest first. */
  openOrders(cust: string): PrintOrder[] {
    return this.ordersOf(cust)
      .filter((order) => isPositive(this.openAmount(order)))
      .reverse()
  }

  /** Days since the customer's oldest open bill; none without one. */
  debtAge(cust: string): number | undefined {
    const oldest = this.ordersOf(cust).findLast((order) => isPositive(this.openAmount(order)))
    return oldest?.date ? Math.max(0, daysSince(oldest.date, Date.now())) : undefined
  }

  /** What an amount would pay, the oldest bill first. The step without an order is the opening balance. */
  allocationPreview(cust: string, amount: number) {
    const opening = (this.get(customers, cust)?.opening ?? 0) - (this.paidParts(cust).get('opening') ?? 0)
    const open = this.openOrders(cust).map((order) => ({
      id: order.uid,
      date: order.date,
      amount: this.openAmount(order),
      order,
    }))
    const dues = [{ id: 'opening', date: 0, amount: opening, order: undefined }, ...open]
    return allocate(dues, [{ id: '', amount }], { tolerance: roundingRest }).dues.filter(({ paid }) => paid > 0)
  }

  /** The customer's khata, the oldest row first. The key of a payment's row is its uid. */
  statementRows(cust: string): KhataRow[] {
    const opening = this.get(customers, cust)?.opening ?? 0
    const first = { key: '', date: 0, title: 'Opening baqi', detail: 'Purana hisaab', isOpening: true }
    const bills = this.ordersOf(cust)
      .flatMap(workOf)
      .reverse()
      .map(({ order, date, sign }) => ({
        record: { ...order, date, uid: sign > 0 ? order.uid : `${order.uid}_cancelled` },
        order: order.uid,
        title: `Bill ${this.label(order)}${sign > 0 ? '' : ' cancel'}`,
        detail: jobSummary(order),
        ...paymentSides(-sign * orderTotal(order)),
      }))
    const paid = this.paymentsOf(cust)
      .toReversed()
      .map((payment) => ({
        record: payment,
        title: `${payment.amount < 0 ? 'Advance wapas' : 'Payment'} • ${methodText(payment)}`,
        detail: dotted(payment.ref && `Ref ${payment.ref}`, payment.note),
        debit: Math.max(-payment.amount, 0),
        credit: Math.max(payment.amount, 0),
      }))
    const movements = [...bills, ...paid]
      .sort((a, b) => a.record.createdAt - b.record.createdAt)
      .map(({ record, ...row }) => ({ ...row, key: record.uid, date: record.date }))
    const sides = { debit: Math.max(opening, 0), credit: Math.max(-opening, 0) }
    return runningRows([...(isPositive(Math.abs(opening)) ? [{ ...first, ...sides }] : []), ...movements])
  }

  /** Neither cancelled nor delivered, the newest first. */
  jobsInHand(): readonly PrintOrder[] {
    return this.shop.docs.of(orders).where('stage', inHand)
  }

  /** The last delivery first. */
  deliveredIn(range: DateRange): PrintOrder[] {
    const found: PrintOrder[] = []
    for (let day = dayNumber(range.start); day <= dayNumber(range.end); day++)
      found.push(...this.shop.docs.of(orders).where('stage', String(day)))
    return found.filter((order) => isWithin(range, deliveredAt(order))).sort((a, b) => deliveredAt(b) - deliveredAt(a))
  }

  /** What a period has, the newest first. */
  recordsIn(range: DateRange) {
    const dated = <Row extends { date: number }>(rows: readonly Row[]) => {
      const firstOlder = rows.findIndex(({ date }) => date < range.start)
      return rows.slice(0, firstOlder < 0 ? rows.length : firstOlder).filter(({ date }) => date <= range.end)
    }
    const cancelled = this.shop.docs.of(orders).where('stage', cancelledStage)
    const undone = cancelled.flatMap(workOf).filter(({ date, sign }) => sign < 0 && isWithin(range, date))
    const made = dated(this.all(orders)).flatMap(workOf)
    return {
      work: [...undone, ...made.filter(({ sign }) => sign > 0)],
      payments: dated(this.all(payments)),
      expenses: dated(this.all(expenses)),
      moves: dated(this.all(stockMoves)),
    }
  }

  stockOf(material: PrintMaterial) {
    const { kind, opening, alert, level, uid } = material
    const sum = (book: string) => this.shop.tallies.get(book, uid)
    const moved = sum(materialBooks.moved)
    const used = materialUse(material, sum(materialBooks.sqFt), sum(materialBooks.units))
    const left = kind === 'ink' ? level : roundTo3Decimals(opening + moved - used)
    const isLow = left <= (kind === 'ink' && alert <= 0 ? usualInkAlert : alert)
    return { moved, used, left, isLow, received: opening + sum(materialBooks.stockIn) }
  }

  lowMaterials(): PrintMaterial[] {
    return this.all(materials).filter((material) => this.stockOf(material).isLow)
  }
}

/** The khata for a screen. It is another object after every change, so `useMemo` may depend on it. */
export function useKhata(): PrintKhata {
  return useFromDocs((shop) => new PrintKhata(shop))
}
