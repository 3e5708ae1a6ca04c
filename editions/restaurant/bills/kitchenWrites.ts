import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import { docsWhere } from '#core/database/documents/lookups.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import type { Tx } from '#core/database/Tx.ts'
import { activeTicketsBook, type KitchenTicket, kitchenTickets } from '../kitchen/ticket.ts'
import type { OrderLine } from '../orders/order.ts'

// What becomes of the food in the kitchen when something happens to its bill.

export function changeTickets(tx: Tx, order: string, changes: Partial<KitchenTicket>): void {
  for (const { uid } of docsWhere(tx, kitchenTickets, 'order', order)) changeDoc(tx, kitchenTickets, uid, changes)
}

/** What is still in the kitchen, for this bill first. */
function activeTickets(tx: Tx, order: string): KitchenTicket[] {
  const keys = [...talliesOf(tx, activeTicketsBook).keys()].map((key) => key.split('/'))
  const tickets = keys.flatMap(([, uid]) => liveDoc(tx, kitchenTickets, uid) ?? [])
  return tickets.sort((a, b) => Number(b.order === order) - Number(a.order === order))
}

/** Many counters take the money first: what is not ready yet is still to be cooked. */
export function serveReady(tx: Tx, order: string): void {
  for (const ticket of activeTickets(tx, order))
    if (ticket.order === order && ticket.status === 'ready')
      changeDoc(tx, kitchenTickets, ticket.uid, { status: 'served', servedAt: tx.now })
}

/** Merging bills adds an "m" to an id that both have. */
const ticketLine = ({ id }: OrderLine): string => id.replace(/m+$/, '')

/**
 * The kitchen stops making what a bill no longer has. A bill that was split off has its food on the ticket of the other one:
 * so a ticket is over when nothing is left on it. It then gets `emptied`.
 */
export function stopCooking(
  tx: Tx,
  order: string,
  food: readonly OrderLine[],
  emptied: Partial<KitchenTicket> = {},
): void {
  const left = new Map<string, number>()
  for (const line of food) left.set(ticketLine(line), (left.get(ticketLine(line)) ?? 0) + line.q)
  for (const { uid, lines } of activeTickets(tx, order)) {
    const rest = lines.flatMap((line) => {
      const stops = Math.min(line.q, left.get(line.id) ?? 0)
      left.set(line.id, (left.get(line.id) ?? 0) - stops)
      return line.q > stops ? [{ ...line, q: line.q - stops }] : []
    })
    const served = { status: 'served', servedAt: tx.now, ...emptied }
    changeDoc(tx, kitchenTickets, uid, rest.length > 0 ? { lines: rest } : served)
  }
}
