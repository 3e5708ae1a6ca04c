/*
 * Defines the document families of the agency and one table that ties each id prefix to its
 * family, permission module, label and number prefix. Lookups go from an id through its prefix to
 * the family, so a caller needs no knowledge of the kind. The lists over all kinds and the
 * numbering of new documents read the same table, and a new kind has to be entered there to be
 * found.
 */
import type { DocFamily } from '../../../../core/database/documents/docFamily.ts'
import { looseDecimal, looseText } from '../../../../core/database/field.ts'
import { hotelVouchers } from '../../operations/hotelVouchers/hotelVoucher.ts'
import type { PermissionModule } from '../../security/rights.ts'
import { type Books, findRecord, listAgencyRecords, recordsWhere } from '../posting/record.ts'
import { nextInSeries, seriesText } from '../posting/series.ts'
import { type DocumentValues, invoiceTypeOf, type LineDocument, lineDocumentFamily } from './lineDocument.ts'

export const invoices = lineDocumentFamily(
  'inv_',
  {
    /** the seat block that it sells from */
    block_id: looseText(),
  },
  ['block_id'],
)

export const hotelBookings = lineDocumentFamily('hbk_', { hotel: looseText() })
export const visaTransports = lineDocumentFamily('vt_', { service: looseText() })
export const packageVouchers = lineDocumentFamily('pkv_', { package_name: looseText() })
export const flightBookings = lineDocumentFamily('pnr_', { pnr: looseText() })
export const seatBlocks = lineDocumentFamily('blk_', { seats: looseDecimal() })

export type DocumentFamily = DocFamily<DocumentValues>

/**
 * The table below is checked against this with `satisfies`, which keeps its literal keys, so that
 * `DocumentPrefix` can be derived from them.
 */
interface DocumentKind {
  family: DocumentFamily
  /** whose rights it asks for */
  module: PermissionModule
  label: string
  /**
   * Stands before the number in the series, unless an invoice type brings its own; empty for hotel
   * vouchers.
   */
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
 * Follows the order of the table, and so do the lists that are made from it.
 */
export const documentFamilies: readonly DocumentFamily[] = Object.values(documentKinds).map(({ family }) => family)

/** None for the id of any other record. */
export const documentKindOf = (id: string): DocumentKind | undefined =>
  Object.values(documentKinds).find(({ family }) => id.startsWith(family.prefix))

/**
 * Reads only the one family that the prefix points to; an id with a foreign prefix gives undefined
 * without a search.
 */
export function findDocument(books: Books, id: string): LineDocument | undefined {
  const kind = documentKindOf(id)
  return kind && findRecord(books, kind.family, id)
}

/** Of all kinds, kind after kind. Not for operations: it reads them all. */
export const allDocuments = (books: Books): LineDocument[] =>
  documentFamilies.flatMap((family) => listAgencyRecords(books, family))

/**
 * Grouped by kind and not sorted by date across kinds; a caller that needs one timeline has to
 * sort.
 */
export const documentsOfCustomer = (books: Books, party: string): LineDocument[] =>
  documentFamilies.flatMap((family) => recordsWhere(books, family, 'customer_id', party))

/**
 * The service wins over the invoice type, and that over the label of the id's kind: a service of
 * `Combo` reads "Visa + Transport", any other service stands as it is.
 */
export function documentKindLabel({ uid, type, service }: LineDocument): string {
  if (service) return service === 'Combo' ? 'Visa + Transport' : service
  return invoiceTypeOf(type)?.label ?? documentKindOf(uid)?.label ?? 'Document'
}

/** Invoices are counted by type. */
export const nextDocumentSeq = (books: Books, prefix: DocumentPrefix, type = ''): number =>
  nextInSeries<DocumentValues>(books, documentKinds[prefix].family, 'seq', prefix === 'inv_' ? { type } : {})

/**
 * The type picks the text before the number whatever the prefix, but the count looks at it for
 * `inv_` alone, so pass a type only with invoices.
 */
export const nextDocumentNo = (books: Books, prefix: DocumentPrefix, type = ''): string =>
  seriesText(
    invoiceTypeOf(type)?.numberPrefix ?? documentKinds[prefix].numberPrefix,
    nextDocumentSeq(books, prefix, type),
  )
