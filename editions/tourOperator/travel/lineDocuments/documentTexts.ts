/*
 * Turns a line document into the words shown to users: payment status, names, a one-line
 * description and a WhatsApp message. Nothing is stored here; names and amounts are read from the
 * books on every call. Both the description and the message take their lines from shownLines, so
 * the rule for hiding refund charges is kept in one place.
 */
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { displayDate } from '../../access/dates.ts'
import { isCostVisible } from '../../access/Profit.tsx'
import type { AgencyBooks } from '../../access/record.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { partyOfBill } from '../../parties/party.ts'
import { supplierName } from '../../parties/supplier.ts'
import { documentLeft, documentPaid } from '../payments/openDues.ts'
import { documentKindLabel } from './documentFamilies.ts'
import {
  documentCustomerName,
  documentDate,
  documentLeadPax,
  documentNumber,
  documentSellTotal,
  isPosted,
  isRefundDocument,
  type LineDocument,
} from './lineDocument.ts'

/** Up to half a rupee counts as settled. */
const settledWithin = 0.5

/**
 * The comparison is strict: 0.5 left is settled, 0.51 is due. A negative balance, from
 * overpayment, is not due either.
 */
export const isDocumentDue = (books: AgencyBooks, document: LineDocument): boolean =>
  documentLeft(books, document) > settledWithin

export function documentPaymentStatus(books: AgencyBooks, document: LineDocument) {
  // Tested first, so a cancelled or held document says so whatever money was taken on it.
  if (!isPosted(document)) return 'Not Posted'
  if (!isDocumentDue(books, document)) return 'Paid'
  // Of a price of 900, 400 paid gives Partial, while 0.5 or less paid still counts as Un Paid.
  return documentPaid(books, document) > settledWithin ? 'Partial' : 'Un Paid'
}

/** Who is billed: the account, else whoever is named. */
export const billedName = (books: AgencyBooks, document: LineDocument): string =>
  documentCustomerName(books, document) || documentLeadPax(document) || 'Walk-in Customer'

/** A refund's details end with its charges. Those are the agency's profit, so they go while that or the prices are hidden. */
export function shownLines(shop: ShopController, document: LineDocument, hidesPrices = false): LineDocument['lines'] {
  if (!isRefundDocument(document) || (isCostVisible(shop) && !hidesPrices)) return document.lines
  // Cuts a closing charges part together with its bullet: "Lahore • charges 500" becomes "Lahore",
  // and "charges 500" alone becomes empty. Charges followed by another bullet stay. Lines are
  // copied, so the document keeps its full details.
  return document.lines.map((line) => ({ ...line, detail: line.detail.replace(/(^| • )charges [^•]*$/, '') }))
}

export const documentDescription = (shop: ShopController, document: LineDocument): string =>
  shownLines(shop, document)
    .map(({ desc, detail }) => dotted(desc, detail))
    .join(' | ')

export function documentSupplierName(books: AgencyBooks, { supplier_id, lines }: LineDocument): string {
  // The document's own supplier comes first, then those of the lines. The filter drops empty ids
  // and the Set repeated ones.
  const ids = new Set([supplier_id, ...lines.map(({ sup }) => sup)].filter(Boolean))
  return [...ids].map((id) => supplierName(books, id)).join(', ')
}

/**
 * A phone written on the document wins over the contact of the customer's account.
 */
export const documentPhone = (books: AgencyBooks, document: LineDocument): string =>
  document.lead_phone || (partyOfBill(books, document.customer_id)?.contact ?? '')

/**
 * With hidesPrices the totals go as well as the refund charges, including the blank line that
 * opens the totals.
 */
export function documentWhatsAppText(shop: ShopController, document: LineDocument, hidesPrices = false): string {
  const totals = [
    '',
    `💰 Total: *${money(documentSellTotal(document))}*`,
    `✅ ${isRefundDocument(document) ? 'Paid' : 'Received'}: ${money(documentPaid(shop, document))}`,
    `⏳ Balance: *${money(documentLeft(shop, document))}*`,
  ]
  return [
    `*${agencyDisplayName(shop)}*`,
    `🧾 ${documentKindLabel(document)} *${documentNumber(document)}*${document.status === 'Cancelled' ? ' (Cancelled)' : ''}`,
    `📅 ${displayDate(documentDate(document))}`,
    `👤 ${billedName(shop, document)}`,
    '',
    ...shownLines(shop, document, hidesPrices).map(({ desc, detail }, at) => `${at + 1}. ${dotted(desc, detail)}`),
    ...(hidesPrices ? [] : totals),
  ].join('\n')
}
