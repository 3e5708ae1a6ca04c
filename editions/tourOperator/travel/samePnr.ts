import { mapsIn } from '#core/database/field.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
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

/** True when the user keeps it, or nothing is there twice. */
const isKept = (pnr: string, other: string | undefined) =>
  other === undefined ||
  confirm({
    title: `PNR ${pnr} pehle se hai: ${other}`,
    text: 'Yeh wohi ticket hai to dobara save na karein — sale, khata aur profit mein do baar ginega.',
    yes: 'Alag hai, save karein',
    no: 'Wapas',
    danger: true,
  })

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

/** Asked before a new flight ticket is saved. */
export function isTicketKept(shop: ShopController, pnr: string, passenger: string): Promise<boolean> | boolean {
  if (!pnr) return true
  const document = documentsOn(shop, [pnr]).at(0)
  const ticket = ticketsOn(shop, [pnr]).find(({ passenger_name }) => isSameName(passenger_name, passenger))
  return isKept(pnr, document ? documentName(document) : ticket && ticketName(ticket))
}

/** Asked before a flight ticket is refunded. */
export function isRefundKept(shop: ShopController, { pnr_code }: Ticket): Promise<boolean> | boolean {
  const document = pnr_code ? documentsOn(shop, [pnr_code.toUpperCase()], true).at(0) : undefined
  return isKept(pnr_code, document && documentName(document))
}

/** Asked before a new document is saved. */
export function isDocumentKept(shop: ShopController, values: Partial<LineDocument>): Promise<boolean> | boolean {
  const [pnrs, cameBack] = [pnrsOf(values), values.type === 'refund']
  if (pnrs.length === 0) return true
  const ticket = ticketsOn(shop, pnrs, cameBack).at(0)
  if (ticket) return isKept(ticket.pnr_code, ticketName(ticket))
  const twin = documentsOn(shop, pnrs, cameBack).find(({ lead_pax }) => isSameName(lead_pax, values.lead_pax ?? ''))
  return isKept(pnrs[0], twin && documentName(twin))
}
