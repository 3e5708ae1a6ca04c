import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { type Fields, listOf, looseDecimal, looseText, paperNumber, type ValuesOf } from '#core/database/field.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { type AgencyBooks, agencyRecords, looseFlag, type RecordValues, sumIn } from '../../access/record.ts'
import { partyOfBill } from '../../parties/party.ts'
import { accounts } from '../../posting/accounts.ts'
import { expectPostings } from '../../posting/expectedPostings.ts'
import { receivedBook } from '../../posting/ledgerLine.ts'
import { type Posting, postings } from '../../posting/postings.ts'
import { postProfit } from '../../posting/profit.ts'

/** Amounts are rupees. */
const lineFields = {
  /** "hotel", "visa", "transport", "ticket", "package" or "service" */
  cat: looseText(),
  /** the supplier's id */
  sup: looseText(),
  buy: looseDecimal(),
  sell: looseDecimal(),
  desc: looseText(),
  detail: looseText(),
  qty: looseDecimal(1),
  /** as it is printed */
  rate: looseText(),
}

export type DocumentLine = ValuesOf<typeof lineFields>

const documentFields = {
  date: looseText(),
  seq: paperNumber(),
  doc_no: looseText(),
  manual_no: looseText(),
  /** of an invoice; "refund" turns every posting round */
  type: looseText(),
  customer_id: looseText(),
  /** of a customer without an account */
  customer_name: looseText(),
  consultant: looseText(),
  lead_pax: looseText(),
  lead_phone: looseText(),
  supplier_id: looseText(),
  notes: looseText(),
  status: looseText(),
  /** stored but not posted, such as a flight on hold */
  posted_off: looseFlag(),
  lines: listOf(lineFields),
  total_buy: looseDecimal(),
  total_sell: looseDecimal(),
}

export type DocumentValues = RecordValues<typeof documentFields> & {
  // A hotel voucher has these in place of `doc_no`, `date` and `lead_pax`.
  voucher_no?: string
  voucher_date?: string
  family_head?: string
  /** of a visa and transport record */
  service?: string
}

/** What invoices, bookings, package vouchers, seat blocks and hotel vouchers have in common. */
export type LineDocument = Doc<DocumentValues>

/** A kind of line document, with the fields that it has beyond the common ones. */
export function lineDocumentFamily<F extends Fields>(
  prefix: `${string}_`,
  fields: F,
  lookups: (string & keyof F)[] = [],
): DocFamily<RecordValues<typeof documentFields & F>> {
  const family = agencyRecords('jd_ord', prefix, { ...documentFields, ...fields } as typeof documentFields, {
    lookups: ['customer_id', prefix === 'inv_' ? ['type', 'seq'] : 'seq', ...(lookups as never[])],
    post: (document, post) => {
      if (isPosted(document)) postProfit(post, 'documents', documentDate(document), profitOf(document))
      expectPostings(post, document.uid, documentPostings(document))
    },
    postVersion: 2,
  })
  return family as never
}

export const invoiceTypes = {
  ticket: { feature: 'inv_ticket', label: 'Ticket Invoice', numberPrefix: 'TKT-INV-', cat: 'ticket' },
  refund: { feature: 'inv_refund', label: 'Ticket Refund', numberPrefix: 'TKT-RF-', cat: 'ticket' },
  visa: { feature: 'inv_visa', label: 'Visa Invoice', numberPrefix: 'VIS-INV-', cat: 'visa' },
  transport: { feature: 'inv_transport', label: 'Transport Invoice', numberPrefix: 'TRN-INV-', cat: 'transport' },
  general: { feature: 'inv_general', label: 'General Invoice', numberPrefix: 'GINV-', cat: 'service' },
  quick: { feature: 'inv_quick', label: 'Quick Invoice', numberPrefix: 'QINV-', cat: 'service' },
} as const

export type InvoiceType = keyof typeof invoiceTypes

export const invoiceTypeOf = (type: string) =>
  Object.hasOwn(invoiceTypes, type) ? invoiceTypes[type as InvoiceType] : undefined

export const documentNumber = (document: LineDocument): string => document.voucher_no || document.doc_no
export const documentDate = (document: LineDocument): string => document.voucher_date || document.date
export const documentLeadPax = (document: LineDocument): string => document.lead_pax || (document.family_head ?? '')

export const documentCustomerName = (books: AgencyBooks, document: LineDocument): string =>
  partyOfBill(books, document.customer_id)?.name ?? document.customer_name

export const isRefundDocument = ({ type }: LineDocument): boolean => type === 'refund'
export const isPosted = ({ posted_off, status }: LineDocument): boolean => !posted_off && status !== 'Cancelled'

type Priced = { lines: readonly Pick<DocumentLine, 'buy' | 'sell'>[] }

export const documentSellTotal = ({ lines }: Priced): number => sumOf(lines, (line) => line.sell)
export const documentBuyTotal = ({ lines }: Priced): number => sumOf(lines, (line) => line.buy)

/** -1 for a refund, on which everything flows the other way. */
export const directionOf = (document: LineDocument): 1 | -1 => (isRefundDocument(document) ? -1 : 1)

export const profitOf = (document: LineDocument): number =>
  directionOf(document) * (documentSellTotal(document) - documentBuyTotal(document))

/** For a refund: what has been paid back. */
export const documentReceivedTotal = (books: AgencyBooks, document: LineDocument): number =>
  directionOf(document) * sumIn(books, receivedBook, document.uid) || 0

/** For a refund: what is still to be paid back. Below 0 when too much was paid. */
export const documentBalanceDue = (books: AgencyBooks, document: LineDocument): number =>
  isPosted(document) ? documentSellTotal(document) - documentReceivedTotal(books, document) : 0

const revenueAccounts = new Map<string, string>([
  ['ticket', accounts.ticketSales],
  ['package', accounts.packageSales],
  ['hotel', accounts.hotelSales],
  ['visa', accounts.visaSales],
  ['transport', accounts.transportSales],
])

export interface DocumentPosting extends Posting {
  /** of a cost: whose it is, empty for lines without a supplier. A sale has none. */
  supplier?: string
  lines: DocumentLine[]
}

/** What a document puts into the ledger: its price by revenue account, then its cost by supplier. */
export function documentPostings(document: LineDocument): DocumentPosting[] {
  if (!isPosted(document)) return []
  const signed = (total: number) => directionOf(document) * Math.max(0, total)
  const byRevenue = Map.groupBy(document.lines, ({ cat }) => revenueAccounts.get(cat) ?? accounts.serviceSales)
  const sales = [...byRevenue].map(([revenue, lines]) => ({
    ...postings.documentSale(document.customer_id, revenue, signed(documentSellTotal({ lines }))),
    lines,
  }))
  const costs = [...Map.groupBy(document.lines, ({ sup }) => sup)].map(([supplier, lines]) => ({
    ...postings.supplierCost(supplier, signed(documentBuyTotal({ lines }))),
    supplier,
    lines,
  }))
  return [...sales, ...costs].filter(({ amount }) => amount > 0)
}
