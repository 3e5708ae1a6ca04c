/*
 * Describes the tour operator edition to the shell: how to load its home screen and what to
 * suggest while someone types. Suggestions come from clients, suppliers and tickets.
 */
import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ticketSuggestions } from '#editions/shared/airTickets/ticketSuggestions.ts'
import { type Suggestion, type SuggestionProvider, suggestionsFrom } from '#kit/suggestions/Suggestion.ts'
import type { Edition } from '#shell/Edition.ts'
import { hasAgencyRight } from './access/agencyUser.ts'
import type { AgencyRight } from './access/rights.ts'
import { parties } from './parties/party.ts'
import { suppliers } from './parties/supplier.ts'
import { type Ticket, tickets } from './travel/tickets/ticket.ts'

const contactSuggestion =
  (tag: string, icon: string) =>
  ({ name, contact, city }: Record<'name' | 'contact' | 'city', string>): Suggestion => ({
    text: name,
    detail: dotted(contact, city),
    tag,
    icon,
  })

const ticketWords = ({ passenger_name, ticket_no, pnr_code }: Ticket) => ({
  passenger: passenger_name,
  number: ticket_no,
  pnr: pnr_code,
})

function agencySuggestions(shop: ShopController): SuggestionProvider {
  // Without the right to view a family, its rows count as empty, so suggestions reveal no names
  // that the user may not see.
  const seen = <V>(family: DocFamily<V>, right: AgencyRight) =>
    hasAgencyRight(shop, right) ? shop.docs.of(family).rows : []
  // The rows are read inside functions, so each call sees the current documents and rights.
  // Tickets serve both `party` and `doc`.
  return suggestionsFrom(
    [['party'], () => seen(parties, 'clients:v').map(contactSuggestion('Client', 'customers'))],
    [['party'], () => seen(suppliers, 'suppliers:v').map(contactSuggestion('Supplier', 'suppliers'))],
    [['party', 'doc'], () => ticketSuggestions(seen(tickets, 'tickets:v'), ticketWords)],
  )
}

/**
 * The dynamic import loads the shell's code when `home` is called, not with this module.
 */
export const tourOperator: Edition = {
  home: async () => (await import('./shell/TourShell.tsx')).TourShell,
  suggestions: agencySuggestions,
}
