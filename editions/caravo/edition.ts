import { dotted } from '../../core/formats/texts.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import type { Suggestion, SuggestionProvider } from '../../kit/suggestions/Suggestion.ts'
import type { Edition } from '../../shell/Edition.ts'
import { parties } from './books/parties/party.ts'
import { suppliers } from './books/suppliers/supplier.ts'
import { type Ticket, tickets } from './operations/tickets/ticket.ts'

const contactSuggestion =
  (tag: string, icon: string) =>
  ({ name, contact, city }: Record<'name' | 'contact' | 'city', string>): Suggestion => ({
    text: name,
    detail: dotted(contact, city),
    tag,
    icon,
  })

const ticketSuggestions = ({ passenger_name: pax, pnr_code: pnr, ticket_no }: Ticket): Suggestion[] => [
  ...(pax ? [{ text: pax, detail: dotted(ticket_no, pnr && `PNR ${pnr}`), tag: 'Ticket', icon: 'ticket' }] : []),
  ...(pnr ? [{ text: pnr, detail: pax, tag: 'PNR', icon: 'ticket' }] : []),
]

const agencySuggestions =
  (shop: ShopController): SuggestionProvider =>
  (asked) => {
    const wantsParty = asked.size === 0 || asked.has('party')
    return [
      ...(wantsParty ? shop.docs.of(parties).rows.map(contactSuggestion('Client', 'customers')) : []),
      ...(wantsParty ? shop.docs.of(suppliers).rows.map(contactSuggestion('Supplier', 'suppliers')) : []),
      ...(wantsParty || asked.has('doc') ? shop.docs.of(tickets).rows.slice(0, 400).flatMap(ticketSuggestions) : []),
    ]
  }

export const tourOperator: Edition = {
  home: async () => (await import('./shell/TourShell.tsx')).TourShell,
  suggestions: agencySuggestions,
}
