import type { ShopController } from '#core/shop/ShopController.ts'
import { openOutside, supportNumber } from '#kit/files/openOutside.ts'
import { whatsAppLink } from '#kit/formats/whatsApp.ts'
import { programVersion } from '../programVersion.ts'
import { readSupportTickets, type SupportTicket } from './supportTicket.ts'

export interface Support {
  tickets: SupportTicket[]
  /** the shop uses the built-in server, which the support team cannot read */
  isHere: boolean
}

/** Loads all conversations and updates the count of unread replies in the menus. */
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

/** Starts a conversation. It comes first in the returned list. */
export async function sendTicket(shop: ShopController, ticket: NewTicket): Promise<SupportTicket[]> {
  const kind = shop.businessKind ?? ''
  const body = { ...ticket, app: `${programVersion} web · ${kind}` }
  return readSupportTickets((await shop.server('support_send', { body })).tickets)
}

export async function sendReply(shop: ShopController, id: number, body: string): Promise<SupportTicket | undefined> {
  const answer = await shop.server('support_send', { body: { id, body } })
  return readSupportTickets(answer.tickets).find((ticket) => ticket.id === id)
}

/** Marks a ticket's replies as read. They stay unread if the server cannot be reached. */
export async function markSeen(shop: ShopController, id: number): Promise<void> {
  const answer = await shop.server('support_send', { body: { seen: id } }).catch(() => undefined)
  if (typeof answer?.unread === 'number') noteUnread(shop, answer.unread)
}

function noteUnread(shop: ShopController, count: number): void {
  if (shop.features.unreadReplies === count) return
  shop.features = shop.features.withUnread(count)
  shop.changed()
}

export const openSupportWhatsApp = (text: string): boolean => openOutside(whatsAppLink(supportNumber, text))
