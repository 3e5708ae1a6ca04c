import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { parties } from '../parties/party.ts'
import { posSales } from '../travel/counter/posSale.ts'
import { groupBalance, groups } from '../travel/groups/group.ts'
import { allDocuments, documentFamilies } from '../travel/lineDocuments/documentFamilies.ts'
import { documentReceivable } from '../travel/lineDocuments/lineDocument.ts'
import { partyBalanceOf } from '../travel/payments/partyBalance.ts'
import { ticketPending, tickets } from '../travel/tickets/ticket.ts'

/** The history that `totalReceivable` needs to have been read. */
export const receivableFamilies = [tickets, groups, posSales, ...documentFamilies]

/** What all customers owe. Who has paid too much counts as 0, and takes nothing off the others' debts. */
export function totalReceivable(shop: ShopController): number {
  const known = shop.docs.of(parties)
  return (
    sumOf(shop.docs.of(groups).rows, (group) => Math.max(0, groupBalance(shop, group))) +
    sumOf(shop.docs.of(tickets).rows, (ticket) => (known.get(ticket.client_id) ? 0 : ticketPending(shop, ticket))) +
    sumOf(allDocuments(shop), (document) =>
      known.get(document.customer_id) ? 0 : documentReceivable(shop, document),
    ) +
    sumOf(known.rows, (party) => Math.max(0, partyBalanceOf(shop, party, true)))
  )
}
