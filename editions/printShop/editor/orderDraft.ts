import { changedValues } from '#core/database/documents/docFamily.ts'
import { numberFieldText, numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { eveningIn, type PrintOrder } from '../orders/order.ts'
import type { PrintOrderLine, SizeUnit } from '../orders/orderLine.ts'
import type { TypedOrder } from '../orders/orderWrites.ts'
import type { PaymentMethod } from '../payments/payment.ts'
import type { PrintShopConfig } from '../settings/settings.ts'

/** A line while it is typed. */
export interface DraftLine extends Record<'l' | 'w' | 'qty' | 'price' | 'note', string> {
  key: number
  su: SizeUnit
  /** what it was made from */
  line: PrintOrderLine
}

export interface OrderDraft extends Pick<TypedOrder, 'cust' | 'date' | 'status' | 'due' | 'staff' | 'note'> {
  /** 0 for the day on which it is saved: an editor may have stayed open over night */
  date: number
  rows: readonly DraftLine[]
  disc: string
  hasTax: boolean
  advance: string
  method: PaymentMethod
  ref: string
}

/** What the editor opens with: an order to edit, or the customer and lines of a new one. */
export interface EditorStart {
  order?: PrintOrder
  cust?: string
  lines?: readonly PrintOrderLine[]
}

let keys = 0

export const draftLine = (line: PrintOrderLine): DraftLine => ({
  key: ++keys,
  line,
  su: line.su,
  l: numberFieldText(line.l),
  w: numberFieldText(line.w),
  qty: String(line.qty),
  price: numberFieldText(line.price),
  note: line.note,
})

/** An empty quantity counts as one. */
export const typedLine = ({ line, su, l, w, qty, price, note }: DraftLine): PrintOrderLine => ({
  ...line,
  su,
  l: numberIn(l),
  w: numberIn(w),
  qty: typedNumber(qty) ?? 1,
  price: numberIn(price),
  note,
})

export function startDraft(
  { order, cust = '', lines = [] }: EditorStart,
  settings: PrintShopConfig,
  now = Date.now(),
): OrderDraft {
  const payment = { advance: '', method: 'cash', ref: '' } as const
  if (order) {
    const { cust, date, status, due, staff, note } = order
    const amounts = { rows: order.lines.map(draftLine), disc: numberFieldText(order.disc), hasTax: order.taxPct > 0 }
    return { cust, date, status, due, staff, note, ...amounts, ...payment }
  }
  const due = settings.dueDays > 0 ? eveningIn(settings.dueDays, now) : 0
  const amounts = { rows: lines.map(draftLine), disc: '', hasTax: settings.tax && settings.taxPct > 0 }
  return { cust, date: 0, status: 'order', due, staff: '', note: '', ...amounts, ...payment }
}

/** `taxPct` is the percent that applies while the draft's switch is on. */
export function typedOrder(
  { cust, date, status, due, staff, note, rows, disc, hasTax }: OrderDraft,
  taxPct: number,
): TypedOrder {
  return {
    cust,
    date: date || Date.now(),
    status,
    due,
    staff,
    note: note.trim(),
    lines: rows.map(typedLine),
    disc: numberIn(disc),
    taxPct: hasTax ? taxPct : 0,
  }
}

/** What an edit writes: only what the user changed, so that a step taken meanwhile on another device stays. */
export function editedValues(
  before: PrintOrder,
  typed: TypedOrder,
  { autoStock }: PrintShopConfig,
): Partial<TypedOrder> {
  // With the automatic use of material switched off, saving also takes the links off an older order.
  return { ...changedValues<TypedOrder>(before, typed), ...(!autoStock && { lines: typed.lines }) }
}
