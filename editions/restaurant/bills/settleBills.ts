import { oldestFirst } from '#core/database/documents/docFamily.ts'
import { type DocRow, docDate, familyRows, guarded, readDocRow } from '#core/database/documents/docQueries.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { kitchenTickets } from '../kitchen/ticket.ts'
import { isPaidBack, type RestaurantOrder, restaurantOrders } from '../orders/order.ts'
import { changeTickets, takeOff, ticketsOf } from './kitchenWrites.ts'
import { wasPaidWhole } from './unbilled.ts'

// One device merges or splits a bill while another one, which has not heard of it, takes the money for it, closes the bill
// that it was merged into, or merges the two the other way round.

/** What was paid for is asked of nobody else. Where both bills are paid, the alerts say so. */
function takePaidOff(tx: Tx, open: RestaurantOrder, paid: RestaurantOrder): void {
  const lines = takeOff(paid.lines)(open.lines)
  const closed = { status: 'cancelled', cancelReason: `Bill #${paid.no} mein pay ho gaya`, cancelledAt: tx.now }
  changeDoc(tx, restaurantOrders, open.uid, lines.length > 0 ? { lines } : closed, { status: ['open'] })
  const moved = ticketsOf(tx, open.uid).filter(({ no }) => no === paid.no)
  for (const { uid } of moved) changeDoc(tx, kitchenTickets, uid, { order: paid.uid })
}

/** As if the merge had never been. */
const unmerged = { mergedInto: '', cancelledAt: 0 }

function settle(tx: Tx, bill: RestaurantOrder): void {
  const [target, origin] = [bill.mergedInto, bill.splitFrom].map((uid) => liveDoc(tx, restaurantOrders, uid))
  if (target?.status === 'open' && bill.status === 'paid') {
    takePaidOff(tx, target, bill)
    changeDoc(tx, restaurantOrders, bill.uid, unmerged)
  }
  if (origin && bill.status === 'open' && wasPaidWhole(origin, bill)) {
    takePaidOff(tx, bill, origin)
    changeDoc(tx, restaurantOrders, bill.uid, { splitFrom: '' })
  }
  const areClosed = target?.status === 'cancelled' && bill.status === 'cancelled' && !isPaidBack(bill)
  // Nothing can be merged into a bill that was closed before.
  if (areClosed && oldestFirst('cancelledAt', 'uid')(target, bill) < 0) {
    changeDoc(tx, restaurantOrders, bill.uid, { status: 'open', ...unmerged }, { status: ['cancelled'] })
    changeTickets(tx, target.uid, { order: bill.uid })
  }
}

/** After a pull, for the bills of the last two days that were merged into another one or split off one. */
export function settleBills(tx: Tx): void {
  const [rows, ...values] = familyRows(restaurantOrders, 'date')
  const isLinked = guarded("json_extract(data, '$.mergedInto') > '' OR json_extract(data, '$.splitFrom') > ''")
  const sql = `SELECT * ${rows} AND ${docDate} > ? AND ${isLinked}`
  for (const row of tx.query<DocRow>(sql, ...values, tx.now - 2 * dayLength))
    settle(tx, restaurantOrders.read(readDocRow(row)))
}
