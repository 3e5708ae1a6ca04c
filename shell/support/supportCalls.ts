import type { ShopController } from '../../core/shop/ShopController.ts'
import { programVersion } from '../programVersion.ts'
import { readSupportTickets, type SupportTicket } from './supportTicket.ts'

export interface Support {
  tickets: SupportTicket[]
  /** the server is the program's own: nobody from the support team reads there */
  isHere: boolean
}

/** All conversations; the menus' count of unread answers follows. */
export async function loadSupport(shop: ShopController): Promise<Support> {
  const answer = await shop.server('support')
  noteUnread(shop, typeof answer.unread === 'number' ? answer.unread : 0)
  return { tickets: readSupportTickets(answer.tickets), isHere: answer.onThisComputer === true }
}

interface NewTicket {
  subject: string
  cat: string
  body: string
}

/** Begins a conversation; it is the first of the answered ones. */
export async function sendTicket(shop: ShopController, ticket: NewTicket): Promise<SupportTicket[]> {
  const kind = shop.businessKind ?? ''
  const body = { ...ticket, app: `${programVersion} web · ${kind}` }
  return readSupportTickets((await shop.server('support_send', { body })).tickets)
}

export async function sendReply(shop: ShopController, id: number, body: string): Promise<SupportTicket | undefined> {
  const answer = await shop.server('support_send', { body: { id, body } })
  return readSupportTickets(answer.tickets).find((ticket) => ticket.id === id)
}

/** The user has read the answers of a ticket. When the server does not hear of it, they stay marked. */
export async function markSeen(shop: ShopController, id: number): Promise<void> {
  const answer = await shop.server('support_send', { body: { seen: id } }).catch(() => undefined)
  if (typeof answer?.unread === 'number') noteUnread(shop, answer.unread)
}

function noteUnread(shop: ShopController, count: number): void {
  if (shop.features.unreadReplies === count) return
  shop.features = shop.features.withUnread(count)
  shop.changed()
}
