import { changedValues } from '#core/database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc, nextNo, nextPaperNo } from '#core/database/documents/familyDocs.ts'
import { withIds } from '#core/database/documents/listItems.ts'
import { docsWhere } from '#core/database/documents/lookups.ts'
import { shownAhead } from '#core/database/documents/numberMark.ts'
import { refuseOverNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { isOverpaid, isPositive } from '#core/formats/tolerances.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { requireCustomer } from '../khata/customer.ts'
import { addPayment, type PrintPayment, payments } from '../payments/payment.ts'
import { isByArea } from '../rates/rate.ts'
import { deletedMeanwhile } from '../records.ts'
import { printSettings } from '../settings/settings.ts'
import { type OrderValues, orders, orderTotal, type PrintOrder } from './order.ts'
import { hasSize, type PrintOrderLine, storedLine } from './orderLine.ts'
import { type OrderStatus, statuses, statusStyles } from './status.ts'

/** What the editor asks for. */
export type TypedOrder = Omit<OrderValues, 'no' | 'statusAt' | 'cancelled' | 'cancelledAt' | 'createdAt'>

type Advance = Pick<PrintPayment, 'amount' | 'method' | 'ref'>

/** Shown ahead. */
export const nextOrderNo = (tx: Tx): number => shownAhead(tx, nextNo(tx, orders))

/** Stores a new order together with its advance. A second call with the same uid stores nothing. */
export function addOrder(tx: Tx, uid: string, typed: TypedOrder, advance?: Advance): PrintOrder {
  const stored = liveDoc(tx, orders, uid)
  if (stored) return stored
  requireCustomer(tx, typed.cust)
  const order = {
    ...typed,
    lines: checkedLines(tx, typed.lines),
    no: nextPaperNo(tx, orders),
    cancelled: false,
    cancelledAt: 0,
  }
  const total = orderTotal(order)
  if (advance && isOverpaid(advance.amount, total)) refuse('Advance total se zyada hai')
  const saved = writeOrder(tx, uid, { ...order, statusAt: { [order.status]: tx.now }, createdAt: tx.now }, total)
  if (advance && isPositive(advance.amount)) {
    const note = `Advance ${seriesText(storedSettings(tx, printSettings).prefix, order.no)}`
    // what is rounded up is no advance
    const amount = Math.min(advance.amount, total)
    addPayment(tx, { ...advance, amount, date: order.date, cust: order.cust, ord: uid, note })
  }
  return saved
}

/**
 * Writes only the named keys, so that what another device has changed of the same order stays. A form also gives the
 * order as it has `seen` it.
 */
export function changeOrder(
  tx: Tx,
  uid: string,
  named: Partial<TypedOrder & { cancelled: boolean }>,
  seen?: PrintOrder,
): PrintOrder {
  const stored = liveDoc(tx, orders, uid) ?? refuse(deletedMeanwhile)
  refuseOverNewer(stored, named, seen)
  const changes: Partial<OrderValues> = changedValues(stored, {
    ...named,
    ...(named.lines && { lines: checkedLines(tx, named.lines, stored.lines) }),
  })
  if (changes.cust !== undefined) takePaymentsAlong(tx, stored, changes.cust)
  if (changes.cancelled !== undefined) changes.cancelledAt = changes.cancelled ? tx.now : 0
  const { status } = changes
  if (status) Object.assign(changes, firstTime(tx, stored, status))
  if (Object.keys(changes).length === 0) return stored
  const changed = { ...stored, ...changes }
  const total = orderTotal(changed)
  return writeOrder(tx, uid, changes, total === orderTotal(stored) ? undefined : total)
}

/** The bill was somebody else's, and so was the money for it. */
function takePaymentsAlong(tx: Tx, { uid, cust }: PrintOrder, next: string): void {
  requireCustomer(tx, next)
  for (const payment of docsWhere(tx, payments, 'ord', uid))
    if (payment.cust === cust) changeDoc(tx, payments, payment.uid, { cust: next })
}

/** Moves a job on from the step at which the user saw it. Whoever comes second learns where it is. */
export function moveOrder(tx: Tx, uid: string, seen: OrderStatus, status: OrderStatus): PrintOrder {
  const stored = liveDoc(tx, orders, uid) ?? refuse(deletedMeanwhile)
  if (stored.status !== seen) refuse(`Ye kaam ${statusStyles[stored.status].label} ho chuka hai`)
  const earlier = statuses.slice(0, statuses.indexOf(status))
  // Back is only where the user sends it on purpose.
  const onlyFrom = earlier.includes(seen) ? { status: earlier } : undefined
  return changeDoc(tx, orders, uid, { status, ...firstTime(tx, stored, status) }, onlyFrom)!
}

const firstTime = (tx: Tx, { statusAt }: OrderValues, status: OrderStatus) =>
  statusAt[status] ? {} : { statusAt: { ...statusAt, [status]: tx.now } }

function checkedLines(tx: Tx, typed: readonly PrintOrderLine[], stored?: PrintOrderLine[]): PrintOrderLine[] {
  const lines = withIds(
    tx,
    typed.filter(({ name, qty }) => name.trim() && qty > 0),
    stored,
  )
  if (lines.length === 0) refuse('Kam az kam ek kaam (line) add karein')
  const unsized = lines.find((line) => isByArea(line.unit) && !hasSize(line))
  if (unsized) refuse(`"${unsized.name}" ka size (lambai x chaurai) likhein`)
  return storedSettings(tx, printSettings).autoStock ? lines : lines.map((line) => ({ ...line, stock: '' }))
}

/** `total` is stored for other readers of the document; the program always works it out from the lines. */
function writeOrder(tx: Tx, uid: string, values: Partial<OrderValues>, total?: number): PrintOrder {
  const write = orders.write(values, uid)
  if (values.lines) write.data.lines = values.lines.map(storedLine)
  if (total !== undefined) write.data.total = total
  return liveDoc(tx, orders, upsertDoc(tx, write))!
}
