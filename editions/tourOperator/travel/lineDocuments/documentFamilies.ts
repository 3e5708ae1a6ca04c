/*
 * Sets out what each kind of travel document stores and answers questions about a document from
 * its id. A family ties an id prefix to the kind's own fields, and `documentKinds` adds the
 * module, label and number prefix to it. The lookups, lists and numbering further down all go
 * through that table. The kind is not stored as a field: it follows from how the id begins, so a
 * prefix cannot change once documents exist under it.
 */
import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { asMap, list, looseDecimal, looseInteger, looseText } from '#core/database/field.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { type AgencyBooks, findRecord, listAgencyRecords, recordsWhere } from '../../access/record.ts'
import type { PermissionModule } from '../../access/rights.ts'
import { hotelVouchers } from '../hotelVouchers/hotelVoucher.ts'
import { nextInSeries } from '../payments/documentNumbers.ts'
import { type DocumentValues, invoiceTypeOf, type LineDocument, lineDocumentFamily } from './lineDocument.ts'

/** The rows as their form stored them. Only the form reads them; the books go by `lines`. */
const formRows = () => list({ read: asMap })

/**
 * Sales of all types and refunds share this family and its prefix. That is why the label and the
 * number series of an invoice also depend on its `type`.
 */
export const invoices = lineDocumentFamily(
  'inv_',
  {
    /** the seat block that it sells from */
    block_id: looseText(),
    rows: formRows(),
  },
  ['block_id'],
)

/**
 * A booking is for one stay, so the form's single row lies on the document itself. The form reads
 * the two exchange rates back from here, which lets an edit of the guest's name keep the old
 * prices after the agency's rate has changed.
 */
export const hotelBookings = lineDocumentFamily('hbk_', {
  hotel: looseText(),
  city: looseText(),
  view: looseText(),
  checkin: looseText(),
  checkout: looseText(),
  conf_no: looseText(),
  room_type: looseText(),
  meal: looseText(),
  buy_cur: looseText(),
  sell_cur: looseText(),
  nights: looseInteger(),
  rooms: looseInteger(),
  buy_rate: looseDecimal(),
  sell_rate: looseDecimal(),
  /** the exchange rates that it was priced at */
  buy_fx: looseDecimal(),
  sell_fx: looseDecimal(),
})

export const visaTransports = lineDocumentFamily('vt_', {
  service: looseText(),
  passport_no: looseText(),
  route: looseText(),
  travel_date: looseText(),
  visa_type: looseText(),
  vehicle: looseText(),
  pax: looseInteger(),
})

/**
 * Each list is stored under the key of its row kind in the form. Unless the form supplies its own
 * `storedRows`, renaming a key here would make a reopened voucher lose those rows.
 */
export const packageVouchers = lineDocumentFamily('pkv_', {
  package_name: looseText(),
  departure_date: looseText(),
  arrival_date: looseText(),
  pax: looseInteger(),
  visas: formRows(),
  tickets: formRows(),
  hotels: formRows(),
  transports: formRows(),
  flights: formRows(),
})

export const flightBookings = lineDocumentFamily('pnr_', {
  pnr: looseText(),
  passport_no: looseText(),
  airline: looseText(),
  flight: looseText(),
  sector: looseText(),
  travel_date: looseText(),
  trip: looseText(),
  cabin: looseText(),
  time_limit: looseText(),
  pax: looseInteger(),
  net: looseDecimal(),
  markup: looseDecimal(),
})

export const seatBlocks = lineDocumentFamily('blk_', {
  airline: looseText(),
  flight: looseText(),
  sector: looseText(),
  travel_date: looseText(),
  pnr: looseText(),
  seats: looseInteger(),
  /** of one seat */
  cost: looseDecimal(),
  sale: looseDecimal(),
})

export type DocumentFamily = DocFamily<DocumentValues>

/**
 * The key of an entry in `documentKinds` has to equal the prefix of its family: an id is matched
 * by the family's prefix, while the numbering looks the entry up by key.
 */
interface DocumentKind {
  family: DocumentFamily
  /** whose rights it asks for */
  module: PermissionModule
  /**
   * The name shown when neither the service nor the invoice type gives a closer one.
   */
  label: string
  numberPrefix: string
}

/** By id prefix. */
export const documentKinds = {
  inv_: { family: invoices, module: 'invoices', label: 'Invoice', numberPrefix: 'INV-' },
  hbk_: { family: hotelBookings, module: 'hbookings', label: 'Hotel Booking', numberPrefix: 'HB-' },
  vt_: { family: visaTransports, module: 'vt', label: 'Visa & Transport', numberPrefix: 'VT-' },
  pkv_: { family: packageVouchers, module: 'pkgentry', label: 'Package Entry', numberPrefix: 'PKG-V-' },
  pnr_: { family: flightBookings, module: 'flights', label: 'Flight Booking', numberPrefix: 'PNR-' },
  blk_: { family: seatBlocks, module: 'pnrblocks', label: 'Seat Block', numberPrefix: 'BLK-' },
  vch_: { family: hotelVouchers, module: 'vouchers', label: 'Hotel Voucher', numberPrefix: '' },
} satisfies Record<string, DocumentKind>

/** A hotel voucher has a save and a number of its own. */
export type DocumentPrefix = Exclude<keyof typeof documentKinds, 'vch_'>

/**
 * In the order of the table, which is also the order of the lists below. Hotel vouchers are
 * included, although `DocumentPrefix` leaves them out.
 */
export const documentFamilies: readonly DocumentFamily[] = Object.values(documentKinds).map(({ family }) => family)

/** None for the id of any other record. */
export const documentKindOf = (id: string): DocumentKind | undefined =>
  Object.values(documentKinds).find(({ family }) => id.startsWith(family.prefix))

/**
 * An id of another kind of record gives undefined without a search in any family.
 */
export function findDocument(books: AgencyBooks, id: string): LineDocument | undefined {
  const kind = documentKindOf(id)
  return kind && findRecord(books, kind.family, id)
}

/** Of all kinds, kind after kind. Not for operations: it reads them all. */
export const allDocuments = (books: AgencyBooks): LineDocument[] =>
  documentFamilies.flatMap((family) => listAgencyRecords(books, family))

/**
 * Goes by the account alone, so a walk-in sale that merely carries the same name is not found for
 * that party.
 */
export const documentsOfCustomer = (books: AgencyBooks, party: string): LineDocument[] =>
  documentFamilies.flatMap((family) => recordsWhere(books, family, 'customer_id', party))

/**
 * The closest name wins: first the service, then the invoice type, then the kind. A `vt_` document
 * with the service 'Combo' reads 'Visa + Transport', one with 'Transport' reads just that, and one
 * without a service falls back to 'Visa & Transport'.
 */
export function documentKindLabel({ uid, type, service }: LineDocument): string {
  if (service) return service === 'Combo' ? 'Visa + Transport' : service
  return invoiceTypeOf(type)?.label ?? documentKindOf(uid)?.label ?? 'Document'
}

/** Invoices are counted by type. */
export const nextDocumentSeq = (books: AgencyBooks, prefix: DocumentPrefix, type = ''): number =>
  nextInSeries<DocumentValues>(books, documentKinds[prefix].family, 'seq', prefix === 'inv_' ? { type } : {})

export const nextDocumentNo = (books: AgencyBooks, prefix: DocumentPrefix, type = ''): string =>
  seriesText(
    invoiceTypeOf(type)?.numberPrefix ?? documentKinds[prefix].numberPrefix,
    nextDocumentSeq(books, prefix, type),
  )
