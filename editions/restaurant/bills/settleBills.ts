import { oldestFirst } from '#core/database/documents/docFamily.ts'
import { type DocRow, docDate, familyRows, guarded } from '#core/database/documents/docQueries.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import { docsWhere } from '#core/database/documents/lookups.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { isContinued, kitchenTickets } from '../kitchen/ticket.ts'
import { isPaidBack, itemQuantity, type OrderLine, type RestaurantOrder, restaurantOrders } from '../orders/order.ts'
import { isSameLine, takeOff, ticketsOf } from './kitchenWrites.ts'
import { isLateRound, twinOfSplit, unmerged } from './unbilled.ts'

// One device merges or splits a bill while another one, which has not heard of it, takes the money for it, closes the bill
// that it was merged into, or merges the two the other way round.

/** A bill of which nothing is left is closed, since all of it is on another one. */
function writeLines(tx: Tx, { uid }: RestaurantOrder, lines: OrderLine[], other: number): void {
  const closed = { status: 'cancelled', cancelReason: `Bill #${other} mein pay ho gaya`, cancelledAt: tx.now }
  changeDoc(tx, restaurantOrders, uid, lines.length > 0 ? { lines } : closed, { status: ['open'] })
}

/** A bill's own tickets, which the merge has given to the other one. */
function takeTicketsBack(tx: Tx, { uid: order, no }: RestaurantOrder, from: RestaurantOrder): void {
  const own = ticketsOf(tx, from.uid).filter((ticket) => ticket.no === no)
  for (const { uid } of own) changeDoc(tx, kitchenTickets, uid, { order })
}

/**
 * What stands on the other bill is not asked for twice. Where both are paid, the alerts say so. Gives whether anything did:
 * what a merge brings may not have arrived yet.
 */
function leaveTo(tx: Tx, other: RestaurantOrder, open: RestaurantOrder): boolean {
  const lines = takeOff(other.lines)(open.lines)
  if (itemQuantity({ lines }) === itemQuantity(open)) return false
  writeLines(tx, open, lines, other.no)
  takeTicketsBack(tx, other, open)
  return true
}

/** Whether two people split something off a bill, and neither had heard of the other. */
function wereSplitAtOnce(splits: readonly RestaurantOrder[]): boolean {
  const knew = (one: RestaurantOrder, other: RestaurantOrder) => one === other || one.splitsBefore?.includes(other.uid)
  return splits.some((one) => splits.some((other) => !knew(one, other) && !knew(other, one)))
}

/** Two people split the same dish off a bill: no more of it is asked for than its tickets have. */
function takeOffExcess(tx: Tx, origin: RestaurantOrder): void {
  const splits = docsWhere(tx, restaurantOrders, 'splitFrom', origin.uid).filter((split) => split.splitsBefore)
  // Of what one person does, half may not have arrived yet.
  if (!wereSplitAtOnce(splits)) return
  const bills = [origin, ...splits].filter(({ status }) => status !== 'cancelled')
  const tickets = ticketsOf(tx, origin.uid).filter((ticket) => !isContinued(ticket))
  const ordered = tickets.flatMap(({ lines }) => lines)
  const known = bills.flatMap(({ lines }) => lines).filter((line) => ordered.some((other) => isSameLine(other, line)))
  const excess = takeOff(ordered)(known)
  if (excess.length === 0) return
  const without = takeOff(excess)
  for (const bill of bills.filter(({ status }) => status === 'open'))
    writeLines(tx, bill, without(bill.lines), origin.no)
}

/** What was ordered while somebody else merged its bill. Tickets that went along may only not have arrived yet. */
function takeLateRounds(tx: Tx, merged: RestaurantOrder): void {
  for (const { uid, lines } of ticketsOf(tx, merged.uid).filter((ticket) => isLateRound(ticket, merged))) {
    // The ticket also has what was split off since.
    const ordered = merged.lines.filter((line) => lines.some((other) => isSameLine(other, line)))
    if (ordered.length === 0) continue
    const billed = liveDoc(tx, restaurantOrders, merged.mergedInto)!.lines
    const late = ordered.filter(({ id }) => !billed.some((line) => unmerged(line.id) === unmerged(id)))
    changeDoc(tx, restaurantOrders, merged.mergedInto, { lines: [...billed, ...late] }, { status: ['open'] })
    changeDoc(tx, kitchenTickets, uid, { order: merged.mergedInto })
  }
}

/** As if the merge had never been. */
const notMerged = { mergedInto: '', cancelledAt: 0 }

/** Nothing can be merged into a bill that was closed before. */
function reopen(tx: Tx, bill: RestaurantOrder): void {
  const target = liveDoc(tx, restaurantOrders, bill.mergedInto)
  if (target?.status !== 'cancelled' || bill.status !== 'cancelled' || isPaidBack(bill)) return
  if (oldestFirst('cancelledAt', 'uid')(target, bill) >= 0) return
  changeDoc(tx, restaurantOrders, bill.uid, { status: 'open', ...notMerged }, { status: ['cancelled'] })
  takeTicketsBack(tx, bill, target)
}

function settle(tx: Tx, bill: RestaurantOrder): void {
  const find = (uid: string) => liveDoc(tx, restaurantOrders, uid)
  const [target, twin] = [find(bill.mergedInto), twinOfSplit(bill, find)]
  if (target?.status === 'open' && bill.status === 'paid') {
    // The merge may have taken along what had just been split off to be paid for apart.
    const splits = (bill.splits ?? []).flatMap((uid) => find(uid) ?? []).filter(({ status }) => status !== 'cancelled')
    const lines = [bill, ...splits].flatMap((paid) => paid.lines)
    if (leaveTo(tx, { ...bill, lines }, target)) changeDoc(tx, restaurantOrders, bill.uid, notMerged)
  }
  if (target?.status === 'open') takeLateRounds(tx, bill)
  const [kept, left] = twin?.status === 'open' ? [bill, twin] : [twin, bill]
  if (kept && kept.status !== 'cancelled' && left.status === 'open' && leaveTo(tx, kept, left))
    changeDoc(tx, restaurantOrders, bill.uid, { splitFrom: '' })
}

function settleSplits(tx: Tx, bill: RestaurantOrder): void {
  const origin = liveDoc(tx, restaurantOrders, bill.splitFrom)
  if (origin && !origin.mergedInto && [origin, bill].some(({ status }) => status === 'open')) takeOffExcess(tx, origin)
}

/** After a pull, for the bills of the last two days that were merged into another one or split off one. */
export function settleBills(tx: Tx): void {
  const [rows, ...values] = familyRows(restaurantOrders, 'date')
  const isLinked = guarded("json_extract(data, '$.mergedInto') > '' OR json_extract(data, '$.splitFrom') > ''")
  const sql = `SELECT * ${rows} AND ${docDate} > ? AND ${isLinked}`
  const linked = tx.query<DocRow>(sql, ...values, tx.now - 2 * dayLength)
  // Each step for all of them, since the next one goes by what it has settled.
  for (const step of [reopen, settle, settleSplits])
    for (const { uid } of linked) {
      const bill = liveDoc(tx, restaurantOrders, uid)
      if (bill) step(tx, bill)
    }
}
