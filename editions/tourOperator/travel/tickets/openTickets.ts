import { useDeferredValue, useMemo } from 'react'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import type { Tone } from '#kit/theme/styling.ts'
import { daysSince, displayDate } from '../../access/dates.ts'
import { ticketPending } from '../payments/openDues.ts'
import { type Ticket, tickets } from './ticket.ts'

/** The tickets that money is still to come for, newest first. */
export const pendingTickets = (shop: ShopController): Ticket[] =>
  shop.docs.of(tickets).rows.filter((ticket) => isDue(ticketPending(shop, ticket)))

/** Undefined while older tickets are still being read. What was saved is shown first, and this list follows. */
export function usePendingTickets(): readonly Ticket[] | undefined {
  const shop = useShopController()
  const list = useDeferredValue(useShop(({ docs }) => docs.of(tickets)))
  const sums = useDeferredValue(useShop(({ tallies }) => tallies))
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is pending follows from the tickets and their payments
  return useMemo(() => (list.loaded ? pendingTickets(shop) : undefined), [shop, list, sums])
}

export function dueDateLabel(dueDate: string, today: string): { text: string; tone: Tone } {
  const days = daysSince(dueDate, today)
  if (days === undefined) return { text: 'no due date', tone: 'neutral' }
  if (days > 0) return { text: `${days} din late`, tone: 'danger' }
  return days === 0 ? { text: 'Aaj due', tone: 'warning' } : { text: displayDate(dueDate), tone: 'neutral' }
}
