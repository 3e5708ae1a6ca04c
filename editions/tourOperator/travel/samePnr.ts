import { mapsIn } from '#core/database/field.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import { allDocuments, documentKindLabel } from './lineDocuments/documentFamilies.ts'
import { documentNumber, isPosted, isRefundDocument, type LineDocument } from './lineDocuments/lineDocument.ts'
import { isRefunded, type Ticket, ticketDisplayNumber, tickets } from './tickets/ticket.ts'

// The same journey is entered under "Flight Tickets" or on an invoice. On both it would be sold twice, and also where two
// people enter it in the same place. There several tickets may share a PNR, so only one for the same passenger is asked about.
// A refund is entered in the same two places.

/** The PNRs on a document, or on what a form gives of one: in its rows, or its own. */
const pnrsOf = (document: object): string[] =>
  [document, ...['rows', 'tickets'].flatMap((key) => mapsIn((document as Record<string, unknown>)[key]))]
    .map((row) =>
      String((row as { pnr?: unknown }).pnr ?? '')
        .trim()
        .toUpperCase(),
    )
    .filter(Boolean)

const twice = (pnr: string, other: string | undefined): Doubt | false =>
  other !== undefined && {
    title: `PNR ${pnr} pehle se hai: ${other}`,
    text: 'Yeh wohi ticket hai to dobara save na karein — sale, khata aur profit mein do baar ginega.',
    yes: 'Alag hai, save karein',
  }

const documentName = (document: LineDocument) => `${documentKindLabel(document)} ${documentNumber(document)}`
const ticketName = (ticket: Ticket) => `Flight Ticket ${ticketDisplayNumber(ticket)}`
const isSameName = (a: string, b: string) => a.trim().toUpperCase() === b.trim().toUpperCase()

/** Those that sell the journey, or else those on which it came back. */
const ticketsOn = (shop: ShopController, pnrs: readonly string[], cameBack = false): Ticket[] =>
  shop.docs.of(tickets).rows.filter((one) => isRefunded(one) === cameBack && pnrs.includes(one.pnr_code.toUpperCase()))

const documentsOn = (shop: ShopController, pnrs: readonly string[], cameBack = false): LineDocument[] =>
  allDocuments(shop).filter(
    (one) => isPosted(one) && isRefundDocument(one) === cameBack && pnrsOf(one).some((pnr) => pnrs.includes(pnr)),
  )

/** A new flight ticket is there already. */
export function ticketTwice(shop: ShopController, pnr: string, passenger: string): Doubt | false {
  if (!pnr) return false
  const document = documentsOn(shop, [pnr]).at(0)
  const ticket = ticketsOn(shop, [pnr]).find(({ passenger_name }) => isSameName(passenger_name, passenger))
  return twice(pnr, document ? documentName(document) : ticket && ticketName(ticket))
}

/** The refund of a flight ticket is there already. */
export function refundTwice(shop: ShopController, { pnr_code }: Ticket): Doubt | false {
  const document = pnr_code ? documentsOn(shop, [pnr_code.toUpperCase()], true).at(0) : undefined
  return twice(pnr_code, document && documentName(document))
}

/** What a new document sells or refunds is there already. */
export function documentTwice(shop: ShopController, values: Partial<LineDocument>): Doubt | false {
  const [pnrs, cameBack] = [pnrsOf(values), values.type === 'refund']
  if (pnrs.length === 0) return false
  const ticket = ticketsOn(shop, pnrs, cameBack).at(0)
  if (ticket) return twice(ticket.pnr_code, ticketName(ticket))
  const twin = documentsOn(shop, pnrs, cameBack).find(({ lead_pax }) => isSameName(lead_pax, values.lead_pax ?? ''))
  return twice(pnrs[0], twin && documentName(twin))
}
