/*
 * Puts together the tour operator's edition: the shell that it opens with and the suggestions
 * offered while typing. Clients, suppliers and tickets are each turned into suggestions from their
 * stored rows.
 */
import { dotted } from '../../core/formats/texts.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { type Suggestion, type SuggestionProvider, suggestionsFrom } from '../../kit/suggestions/Suggestion.ts'
import type { Edition } from '../../shell/Edition.ts'
import { ticketSuggestions } from '../shared/airTickets/ticketSuggestions.ts'
import { parties } from './books/parties/party.ts'
import { suppliers } from './books/suppliers/supplier.ts'
import { type Ticket, tickets } from './operations/tickets/ticket.ts'

/**
 * Takes the tag and icon first and returns the mapper for the rows, so parties and suppliers share
 * one layout.
 */
const contactSuggestion =
  (tag: string, icon: string) =>
  ({ name, contact, city }: Record<'name' | 'contact' | 'city', string>): Suggestion => ({
    text: name,
    detail: dotted(contact, city),
    tag,
    icon,
  })

/**
 * Translates the ticket's field names into those that the shared ticket suggestions work with.
 */
const ticketWords = ({ passenger_name, ticket_no, pnr_code }: Ticket) => ({
  passenger: passenger_name,
  number: ticket_no,
  pnr: pnr_code,
})

/**
 * Rows are read inside the functions, not when the provider is made.
 */
const agencySuggestions = (shop: ShopController): SuggestionProvider =>
  suggestionsFrom(
    [['party'], () => shop.docs.of(parties).rows.map(contactSuggestion('Client', 'customers'))],
    [['party'], () => shop.docs.of(suppliers).rows.map(contactSuggestion('Supplier', 'suppliers'))],
    [['party', 'doc'], () => ticketSuggestions(shop.docs.of(tickets).rows, ticketWords)],
  )

/**
 * The shell is imported on demand, so naming the edition does not load its screens.
 */
export const tourOperator: Edition = {
  home: async () => (await import('./shell/TourShell.tsx')).TourShell,
  suggestions: agencySuggestions,
}
