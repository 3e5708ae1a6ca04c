import { dotted } from '../../core/formats/texts.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import type { Suggestion, SuggestionProvider } from '../../kit/suggestions/Suggestion.ts'
import type { Edition } from '../../shell/Edition.ts'
import { docNumberText } from './ledger/numbers.ts'
import { type AgencyParty, parties, partyTypes } from './parties/party.ts'
import { type AirTicket, tickets } from './tickets/ticket.ts'

const partySuggestion = ({ name, code, phone, city, type }: AgencyParty): Suggestion => ({
  text: name,
  detail: dotted(code, phone, city),
  tag: partyTypes[type].label,
  icon: type === 'supplier' ? 'suppliers' : 'customers',
})

const ticketSuggestions = ({ pax, no, pnr, from, to, airline }: AirTicket): Suggestion[] => [
  {
    text: pax,
    detail: dotted(docNumberText('INV', no), pnr && `PNR ${pnr}`, `${from}-${to}`),
    tag: 'Ticket',
    icon: 'ticket',
  },
  ...(pnr ? [{ text: pnr, detail: dotted(pax, airline), tag: 'PNR', icon: 'ticket' }] : []),
]

const agencySuggestions =
  (shop: ShopController): SuggestionProvider =>
  (asked) => {
    const wantsParty = asked.size === 0 || asked.has('party')
    return [
      ...(wantsParty ? shop.docs.of(parties).rows.map(partySuggestion) : []),
      ...(wantsParty || asked.has('doc') ? shop.docs.of(tickets).rows.slice(0, 400).flatMap(ticketSuggestions) : []),
    ]
  }

export const airTicketAgency: Edition = {
  home: async () => (await import('./shell/AgencyShell.tsx')).AgencyShell,
  suggestions: agencySuggestions,
  sampleReceipt: async (shop) => (await import('./papers/ticketDocuments.ts')).sampleVoucher(shop),
}
