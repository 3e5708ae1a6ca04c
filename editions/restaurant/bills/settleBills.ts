import { oldestFirst } from '#core/database/documents/docFamily.ts'
import { docDate, familyRows, guarded } from '#core/database/documents/docQueries.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import { docsWhere } from '#core/database/documents/lookups.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { isContinued, type KitchenTicket, kitchenTickets } from '../kitchen/ticket.ts'
import { isPaidBack, type OrderLine, openOrdersBook, type RestaurantOrder, restaurantOrders } from '../orders/order.ts'
import { dishOf, takeOff, ticketsOf, withLines } from './kitchenWrites.ts'
import { isLateRound, splitNote } from './unbilled.ts'

// Several devices split, merge and pay the same bills before they have heard of each other. Whatever they did, each dish that
// was ordered then stands on one bill.

/** As they are now, by id. */
type Bills = Map<string, RestaurantOrder>

/**
 * The open bills, however old, since a device may have been away for long, and those that were split or merged in the last two
 * days; with all that they came from or went to.
 */
function readBills(tx: Tx): Bills {
  const since = tx.now - 2 * dayLength
  const [rows, ...values] = familyRows(restaurantOrders, 'date')
  const has = (field: string, condition: string) => `json_extract(data, '$.${field}') ${condition}`
  const isLinked = guarded(
    [has('mergedInto', "> ''"), has('note', `GLOB '${splitNote('*')}'`), has('hasOthers', '= 1')].join(' OR '),
  )
  const linked = tx.query<{ uid: string }>(`SELECT uid ${rows} AND ${docDate} > ? AND ${isLinked}`, ...values, since)
  const uids = [...linked.map(({ uid }) => uid), ...talliesOf(tx, openOrdersBook).keys()]
  const bills: Bills = new Map()
  for (const uid of uids) {
    const bill = bills.has(uid) ? undefined : liveDoc(tx, restaurantOrders, uid)
    if (!bill) continue
    bills.set(uid, bill)
    uids.push(bill.splitFrom, bill.mergedInto)
    for (const link of ['splitFrom', 'mergedInto'] as const)
      uids.push(...docsWhere(tx, restaurantOrders, link, uid).map((other) => other.uid))
  }
  return bills
}

const isMerged = (bill: RestaurantOrder) => bill.status === 'cancelled' && bill.mergedInto !== '' && !isPaidBack(bill)

/** As if the merge had never been. */
const notMerged = { status: 'open', mergedInto: '', cancelledAt: 0 }

/** Other devices leave it out where the bill has been paid or closed meanwhile. */
function change(tx: Tx, bills: Bills, { uid, status }: RestaurantOrder, values: Partial<RestaurantOrder>): void {
  bills.set(uid, changeDoc(tx, restaurantOrders, uid, values, { status: [status] })!)
}

const withStatus = (bills: Bills, ...wanted: string[]): RestaurantOrder[] =>
  [...bills.values()].filter((bill) => wanted.includes(bill.status) && !isMerged(bill))

const linesOf = (some: readonly { lines: OrderLine[] }[]): OrderLine[] => some.flatMap(({ lines }) => lines)

const among = (food: readonly OrderLine[]) => {
  const dishes = new Set(food.map(dishOf))
  return (line: OrderLine) => dishes.has(dishOf(line))
}

/** The bill on which now stands what was on this one; a merged one where bills were merged in a circle. */
function heirOf(bills: Bills, bill: RestaurantOrder): RestaurantOrder {
  const seen = new Set<RestaurantOrder>()
  let heir = bill
  while (isMerged(heir) && !seen.has(heir)) {
    seen.add(heir)
    heir = bills.get(heir.mergedInto) ?? heir
  }
  return heir
}

/** The last release says only in its note which bill it was split off. */
function nameSplits(tx: Tx, bills: Bills): void {
  const byNote = new Map([...bills.values()].map((bill) => [splitNote(bill.no), bill.uid]))
  for (const bill of [...bills.values()].filter(({ splitFrom }) => !splitFrom)) {
    const splitFrom = byNote.get(bill.note)
    if (splitFrom) change(tx, bills, bill, { splitFrom })
  }
}

/** What was ordered. Where the ticket has been deleted, it is the most that a closed bill had, or one that was split. */
function orderedLines(bills: Bills, tickets: readonly KitchenTicket[]): OrderLine[] {
  const sent = linesOf(tickets)
  const isSent = among(sent)
  // The last release splits without saying of how many.
  const isUnknown = among(linesOf([...bills.values()].filter(({ splitFrom }) => splitFrom)).filter(({ of }) => !of))
  const older = new Map<string, OrderLine>()
  for (const { status, lines } of bills.values())
    for (const line of lines.filter((one) => !isSent(one) && !isUnknown(one))) {
      const q = line.of ?? (status === 'open' ? 0 : line.q)
      if (q > (older.get(dishOf(line))?.q ?? 0)) older.set(dishOf(line), { ...line, q })
    }
  return [...sent, ...older.values()]
}

/** What was merged into a bill that had been closed, or that somebody cancelled who had not heard of it, is open again. */
function reopen(tx: Tx, bills: Bills): void {
  for (const bill of [...bills.values()].filter(isMerged)) {
    const [target, heir] = [bills.get(bill.mergedInto), heirOf(bills, bill)]
    if (!target || heir.status !== 'cancelled') continue
    const isLate = ticketsOf(tx, heir.uid).some((ticket) => ticket.no === bill.no && isLateRound(ticket, heir))
    if (isLate || oldestFirst('cancelledAt', 'uid')(target, bill) < 0) change(tx, bills, bill, notMerged)
  }
}

/** A dish on two bills stays where it was paid for, else where it was split off: somebody wants to pay for it apart. */
function takeOffExcess(tx: Tx, bills: Bills, ordered: readonly OrderLine[]): void {
  const excessOf = takeOff(takeOff(linesOf(withStatus(bills, 'paid')))(ordered))
  const open = withStatus(bills, 'open').sort(restaurantOrders.compare)
  const isOrdered = among(ordered)
  for (const bill of [...open.filter(({ splitFrom }) => splitFrom), ...open.filter(({ splitFrom }) => !splitFrom)]) {
    const excess = excessOf(bill.lines.filter(isOrdered))
    if (excess.length === 0) continue
    const lines = takeOff(excess)(bill.lines)
    const other = withStatus(bills, 'open', 'paid').find((one) => one !== bill && one.lines.some(among(excess)))
    if (lines.length > 0 || !other) change(tx, bills, bill, { lines })
    else {
      const knownTickets = ticketsOf(tx, bill.uid).map(({ uid }) => uid)
      const closed = { status: 'cancelled', cancelledAt: tx.now, mergedInto: other.uid, knownTickets }
      change(tx, bills, bill, { ...closed, cancelReason: `Bill #${other.no} mein pay ho gaya` })
    }
  }
}

/** A dish on no bill came to one that had been merged. It follows, or else that bill is open again with it. */
function bringBackLost(tx: Tx, bills: Bills, sent: readonly OrderLine[]): void {
  const withoutLost = takeOff(takeOff(linesOf(withStatus(bills, 'open', 'paid', 'cancelled')))(sent))
  // An earlier version, which does not note the tickets, may leave on one what was struck off. While some are on their way,
  // nobody knows all that was lost.
  const isKnown = ({ knownTickets }: RestaurantOrder) =>
    knownTickets?.every((uid) => liveDoc(tx, kitchenTickets, uid) !== undefined)
  for (const bill of [...bills.values()].filter((one) => isMerged(one) && isKnown(one))) {
    const lines = takeOff(withoutLost(bill.lines))(bill.lines)
    const heir = heirOf(bills, bill)
    if (lines.length === 0) continue
    if (heir.status === 'open') change(tx, bills, heir, { lines: withLines(heir.lines, lines) })
    else change(tx, bills, bill, { ...notMerged, lines })
  }
}

function moveTickets(tx: Tx, bills: Bills, tickets: readonly KitchenTicket[]): void {
  const byNumber = new Map([...bills.values()].map((bill) => [bill.no, bill]))
  for (const { uid, no, order } of tickets) {
    const placed = bills.get(order)
    const own = placed?.no === no ? placed : byNumber.get(no)
    const heir = own && heirOf(bills, own)
    if (!heir || heir === placed) continue
    // What an earlier version merged into a paid bill may be lost, and the alerts name its ticket.
    const isThere = heir === own || heir.status === 'open' || (heir.status === 'paid' && own.knownTickets)
    if (isThere) changeDoc(tx, kitchenTickets, uid, { order: heir.uid })
  }
}

/** Of a dish that was paid for on two bills the alerts name the later one. Where all is well now, they name none. */
function notePayments(tx: Tx, bills: Bills, ordered: readonly OrderLine[]): void {
  const paid = withStatus(bills, 'paid').sort(oldestFirst('paidAt', 'uid'))
  const twiceOf = takeOff(ordered)
  const isOrdered = among(ordered)
  for (const bill of paid) {
    const twice = twiceOf(bill.lines.filter(isOrdered))
    const other = twice.length > 0 && paid.find((one) => one !== bill && one.lines.some(among(twice)))
    if (other && bill.lastPaidAt === bill.paidAt) change(tx, bills, bill, { lastPaidAt: other.paidAt })
    if (!other && bill.mergedInto) change(tx, bills, bill, { cancelledAt: 0 })
  }
}

export function settleBills(tx: Tx): void {
  const bills = readBills(tx)
  nameSplits(tx, bills)
  reopen(tx, bills)
  const tickets = [...bills.keys()].flatMap((uid) => ticketsOf(tx, uid)).filter((ticket) => !isContinued(ticket))
  const ordered = orderedLines(bills, tickets)
  takeOffExcess(tx, bills, ordered)
  bringBackLost(tx, bills, linesOf(tickets))
  moveTickets(tx, bills, tickets)
  notePayments(tx, bills, ordered)
}

/** While this device has changes of its own to send, it may know only half of what others did. The next pull comes soon. */
export function settleAfterPull(tx: Tx): void {
  const waiting = "SELECT 1 FROM pending_sync WHERE entityType = 'qd_ord' AND status IN ('NEW', 'IN_FLIGHT') LIMIT 1"
  if (tx.query(waiting).length === 0) settleBills(tx)
}
