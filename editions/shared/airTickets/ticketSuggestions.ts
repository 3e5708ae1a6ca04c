import { dotted } from '#core/formats/texts.ts'
import type { Suggestion } from '#kit/suggestions/Suggestion.ts'

interface TicketWords {
  passenger: string
  number: string
  pnr: string
  route?: string
  airline?: string
}

const newestOffered = 400

/** The newest tickets, each by its passenger and by its PNR. */
export const ticketSuggestions = <T>(tickets: readonly T[], wordsOf: (ticket: T) => TicketWords): Suggestion[] =>
  tickets.slice(0, newestOffered).flatMap((ticket) => {
    const { passenger, number, pnr, route, airline } = wordsOf(ticket)
    return [
      { text: passenger, detail: dotted(number, pnr && `PNR ${pnr}`, route), tag: 'Ticket', icon: 'ticket' },
      { text: pnr, detail: dotted(passenger, airline), tag: 'PNR', icon: 'ticket' },
    ].filter(({ text }) => text !== '')
  })
