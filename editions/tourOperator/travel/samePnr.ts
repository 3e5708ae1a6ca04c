import { mapsIn } from '#core/database/field.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { allDocuments, documentKindLabel } from './lineDocuments/documentFamilies.ts'
import { documentNumber, isPosted, isRefundDocument, type LineDocument } from './lineDocuments/lineDocument.ts'
import { isRefunded, ticketDisplayNumber, tickets } from './tickets/ticket.ts'

// The same journey is entered under "Flight Tickets" or on an invoice. On both it would be sold twice.

/** The PNRs on a document, or on what a form gives of one: in its rows, or its own. */
export const pnrsOf = (document: object): string[] =>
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

/** Asked before a new flight ticket is saved. */
export function isTicketKept(shop: ShopController, pnr: string): Promise<boolean> | boolean {
  const sells = (document: LineDocument) => isPosted(document) && !isRefundDocument(document)
  const found = pnr && allDocuments(shop).find((document) => sells(document) && pnrsOf(document).includes(pnr))
  return isKept(pnr, found ? `${documentKindLabel(found)} ${documentNumber(found)}` : undefined)
}

/** Asked before a new document is saved. */
export function isDocumentKept(shop: ShopController, pnrs: readonly string[]): Promise<boolean> | boolean {
  const ticket = shop.docs.of(tickets).rows.find((one) => !isRefunded(one) && pnrs.includes(one.pnr_code.toUpperCase()))
  return isKept(ticket?.pnr_code ?? '', ticket && `Flight Ticket ${ticketDisplayNumber(ticket)}`)
}
