import { type Doc, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import {
  listWithIds,
  looseDecimal,
  looseInteger,
  looseText,
  mapOf,
  oneOf,
  paperNumber,
  strictFlag,
  type ValuesOf,
} from '#core/database/field.ts'
import { dayKey, daysLaterAt } from '#core/formats/dates.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { customerBooks } from '../khata/customer.ts'
import { materialBooks } from '../materials/material.ts'
import { lineAmount, lineCost, lineFields, lineSqFt, sidesText } from './orderLine.ts'
import { isBeingMade, type OrderStatus, statuses, statusStyles } from './status.ts'

const orderFields = {
  no: paperNumber(),
  date: looseInteger(),
  cust: looseText(),
  lines: listWithIds(lineFields),
  disc: looseDecimal(),
  taxPct: looseDecimal(),
  status: oneOf<OrderStatus>('design', ...statuses),
  /** when the order first took each status */
  statusAt: mapOf(looseInteger()),
  due: looseInteger(),
  staff: looseText(),
  note: looseText(),
  cancelled: strictFlag(),
  cancelledAt: looseInteger(),
  createdAt: looseInteger(),
}

export type OrderValues = ValuesOf<typeof orderFields>
export type PrintOrder = Doc<OrderValues>

/** The index `stage` holds the jobs in hand under this key, delivered ones under their `dayNumber`, and cancelled ones. */
export const inHand = 'inHand'
export const cancelledStage = 'cancelled'
export const dayNumber = (at: number): number => Math.floor(at / dayLength)

/** An order is also its bill. */
export const orders = docFamily('xk_ord', 'ord_', orderFields, {
  tag: 'ord',
  load: 'history',
  time: 'createdAt',
  order: newestFirst('date', 'no'),
  indexes: {
    cust: ({ cust }) => [cust],
    stage(order) {
      if (order.cancelled) return [cancelledStage]
      return [order.status === 'delivered' ? String(dayNumber(deliveredAt(order))) : inHand]
    },
  },
  post(order, post) {
    post(customerBooks.records, order.cust, 1)
    if (order.cancelled) return
    post(customerBooks.bills, order.cust, 1)
    post(customerBooks.work, order.cust, orderTotal(order))
    for (const line of order.lines.filter(({ stock }) => stock)) {
      post(materialBooks.sqFt, line.stock, lineSqFt(line))
      post(materialBooks.units, line.stock, line.qty * line.use)
    }
  },
})

type Priced = Pick<OrderValues, 'lines' | 'disc' | 'taxPct'> & { cancelled?: boolean }

/**
 * An order as it counts on one day. What is cancelled on a later day counts there with a minus, so that no figure of the day
 * on which it was made changes.
 */
export interface Work {
  order: PrintOrder
  date: number
  sign: 1 | -1
}

export function workOf(order: PrintOrder): Work[] {
  const { date, cancelled, cancelledAt } = order
  if (!cancelled) return [{ order, date, sign: 1 }]
  if (!cancelledAt || dayKey(cancelledAt) === dayKey(date)) return []
  const made = { ...order, cancelled: false }
  return [
    { order: made, date, sign: 1 },
    { order: made, date: cancelledAt, sign: -1 },
  ]
}

export const sumOfWork = (work: readonly Work[], amount: (order: PrintOrder) => number): number =>
  sumOf(work, ({ order, sign }) => sign * amount(order))

export const orderGross = ({ lines }: Priced): number => sumOf(lines, lineAmount)
export const orderCost = ({ lines }: Priced): number => sumOf(lines, lineCost)
export const orderSqFt = ({ lines }: Priced): number => sumOf(lines, lineSqFt)

/** What the work costs the customer, before tax. */
const orderWorth = (order: Priced): number => Math.max(0, orderGross(order) - order.disc)

export const orderTax = (order: Priced): number =>
  order.taxPct > 0 ? roundRupees((orderWorth(order) * order.taxPct) / 100) : 0

export const orderTotal = (order: Priced): number =>
  order.cancelled ? 0 : roundRupees(orderWorth(order) + orderTax(order))

export const deliveredAt = (order: OrderValues): number => order.statusAt.delivered ?? order.date

/** An order can be promised for a day without a time: then its midnight is stored, and all of that day is in time. */
export const hasTime = (due: number): boolean => new Date(due).setHours(0, 0, 0, 0) !== due

/** The last moment at which an order is in time. */
export const promisedUntil = ({ due }: OrderValues): number =>
  due > 0 && !hasTime(due) ? daysLaterAt(due, 1, 0) - 1 : due

export const isLate = (order: OrderValues, now = Date.now()): boolean =>
  !order.cancelled && order.due > 0 && promisedUntil(order) < now && isBeingMade(order.status)

/** "Panaflex 10x3 + 2 aur" */
export function jobSummary({ lines }: OrderValues): string {
  if (lines.length === 0) return ''
  const first = `${lines[0].name} ${sidesText(lines[0], 'x')}`.trimEnd()
  return lines.length > 1 ? `${first} + ${lines.length - 1} aur` : first
}

export const stateText = (order: OrderValues): string => (order.cancelled ? 'Cancel' : statusStyles[order.status].label)

/** Six in the evening, so many days from now: when an order is promised unless the user says otherwise. */
export const eveningIn = (days: number, now: number): number => daysLaterAt(now, days, 18)
