import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import { listOf, looseInteger, looseText, paperNumber } from '#core/database/field.ts'
import type { Tx } from '#core/database/Tx.ts'
import { orderLineFields, orderTypeField } from '../orders/order.ts'
import { requireRole } from '../staff/staffUser.ts'

export const ticketSteps = ['new', 'cooking', 'ready', 'served']
export const usualPrepMinutes = 15

export const isActiveTicket = ({ status }: { status: string }): boolean =>
  status === 'new' || status === 'cooking' || status === 'ready'

/** Nobody has seen the ticket on a display, so it says nothing of where its food is. */
export const isOnlyPrinted = ({ servedAt, createdAt }: KitchenTicket): boolean => servedAt === createdAt

/** Counts 1 under "order id/ticket id" for each ticket that is still in the kitchen. */
export const activeTicketsBook = 'qd.kitchen'

/** One round of one order in the kitchen. */
export const kitchenTickets = docFamily(
  'qd_ord',
  'kot_',
  {
    order: looseText(),
    no: paperNumber(),
    round: looseInteger(1),
    type: orderTypeField,
    place: looseText(),
    lines: listOf(orderLineFields),
    status: looseText('new'),
    prep: looseInteger(usualPrepMinutes),
    createdAt: looseInteger(),
    acceptedAt: looseInteger(),
    readyAt: looseInteger(),
    servedAt: looseInteger(),
    note: looseText(),
  },
  {
    tag: 'kot',
    order: newestFirst('createdAt'),
    load: 'history',
    lookups: ['order'],
    post: (ticket, post) => {
      if (isActiveTicket(ticket)) post(activeTicketsBook, `${ticket.order}/${ticket.uid}`, 1)
    },
  },
)

export type KitchenTicket = DocOf<typeof kitchenTickets>

export const ticketStart = ({ status, acceptedAt, createdAt }: KitchenTicket): number =>
  status === 'cooking' && acceptedAt > 0 ? acceptedAt : createdAt

export const prepMinutes = ({ prep }: KitchenTicket): number => (prep > 0 ? prep : usualPrepMinutes)

/** A ticket in the pan is late by its own minutes, one that nobody has accepted by those of the settings. */
export function isOverdue(ticket: KitchenTicket, now: number, overdueMin: number): boolean {
  const minutes = (now - ticketStart(ticket)) / 60_000
  if (ticket.status === 'cooking') return minutes > prepMinutes(ticket)
  return ticket.status === 'new' && overdueMin > 0 && minutes > overdueMin
}

/**
 * A ticket only goes forward, here and on the other devices: a late press does not bring back what the counter has served
 * meanwhile.
 */
function advanceTicket(tx: Tx, uid: string, status: 'cooking' | 'ready' | 'served', prep = usualPrepMinutes): void {
  requireRole(tx, 'cashier', 'kitchen')
  const ticket = liveDoc(tx, kitchenTickets, uid)
  const earlier = ticketSteps.slice(0, ticketSteps.indexOf(status))
  if (!ticket || !earlier.includes(ticket.status)) return
  const marks = {
    cooking: { acceptedAt: tx.now, prep },
    ready: { readyAt: tx.now },
    served: { servedAt: tx.now },
  }
  changeDoc(tx, kitchenTickets, uid, { status, ...marks[status] }, { status: earlier })
}

export const kitchenOperations = { writes: { advanceTicket } }
