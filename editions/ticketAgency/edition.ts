/*
 * Describes the ticket agency to the shell as an edition: its home screen, what it suggests while
 * someone types, and a sample receipt. Suggestions are made from the shop's party and ticket rows,
 * which small mapping functions turn into the shape the shared code takes.
 */
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ticketSuggestions } from '#editions/shared/airTickets/ticketSuggestions.ts'
import { type Suggestion, type SuggestionProvider, suggestionsFrom } from '#kit/suggestions/Suggestion.ts'
import type { Edition } from '#shell/Edition.ts'
import { docNumberText } from './ledger/documentNumbers.ts'
import { type AgencyParty, parties, partyTypes } from './parties/party.ts'
import { type AirTicket, tickets } from './tickets/ticket.ts'

const partySuggestion = ({ name, code, phone, city, type }: AgencyParty): Suggestion => ({
  text: name,
  detail: dotted(code, phone, city),
  tag: partyTypes[type].label,
  icon: type === 'supplier' ? 'suppliers' : 'customers',
})

const ticketWords = ({ pax, no, pnr, from, to, airline }: AirTicket) => ({
  passenger: pax,
  number: docNumberText('INV', no),
  pnr,
  route: `${from}-${to}`,
  airline,
})

/**
 * The rows are read inside the callbacks, not when the provider is built, so a later call works on
 * the rows of that moment.
 */
const agencySuggestions = (shop: ShopController): SuggestionProvider =>
  suggestionsFrom(
    [['party'], () => shop.docs.of(parties).rows.map(partySuggestion)],
    [['party', 'doc'], () => ticketSuggestions(shop.docs.of(tickets).rows, ticketWords)],
  )

export const ticketAgency: Edition = {
  // The import runs inside the function, so the screen's module is loaded at the first call and
  // not together with this description.
  home: async () => (await import('./shell/AgencyShell.tsx')).AgencyShell,
  suggestions: agencySuggestions,
  sampleReceipt: async (shop) => (await import('./papers/ticketDocuments.ts')).sampleVoucher(shop),
}
