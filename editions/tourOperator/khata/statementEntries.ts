/*
 * Turns the stored records of a party or a supplier into statement rows of one shape. Each kind of
 * record is read and passed with a signed amount to entry, which puts it under lena or dena. For a
 * party, bills, receipts, ledger lines and payouts are gathered one kind after another and not
 * sorted by date here. Money can have both a record and a ledger line, so clientEntries and
 * lineEntries divide the two between them, and a change to one's filter must be matched in the
 * other. For a supplier a purchase counts as negative and a payment as positive.
 */
import { quantityText, seriesText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type AgencyBooks, findRecord, recordsWhere } from '../access/record.ts'
import { type Party, type PartyReceipt, partyReceipts } from '../parties/party.ts'
import { type Supplier, type SupplierPayment, type SupplierPurchase, supplierPayments } from '../parties/supplier.ts'
import { accounts } from '../posting/accounts.ts'
import { isManualEntry, type LedgerLine, ledgerLines } from '../posting/ledgerLine.ts'
import { type PosReceipt, type PosSale, posReceipts, posSaleNumber, posSales } from '../travel/counter/posSale.ts'
import { documentKindLabel, documentsOfCustomer, findDocument } from '../travel/lineDocuments/documentFamilies.ts'
import { sideRecordId } from '../travel/lineDocuments/documentPosting.ts'
import {
  directionOf,
  documentDate,
  documentLeadPax,
  documentNumber,
  documentPostings,
  type LineDocument,
} from '../travel/lineDocuments/lineDocument.ts'
import { ownNote } from '../travel/payments/cashVouchers.ts'
import {
  creditNoteNumber,
  refundMoment,
  type Ticket,
  type TicketPayment,
  ticketCredits,
  ticketDisplayNumber,
  ticketPayments,
  tickets,
} from '../travel/tickets/ticket.ts'
import { statementPurchases } from './statementPurchases.ts'
import { entryVouchers } from './vouchers/entryVoucher.ts'

/**
 * paidFor tells these apart by their fields: ticket_id, then pos_id, and what has neither is a
 * party's receipt.
 */
type Receipt = TicketPayment | PosReceipt | PartyReceipt

export interface StatementEntry {
  /**
   * `sale` a ticket, `credit` its credit note, `refund` money paid back on it; `pos` a counter sale, `posp` what was paid
   * at the counter; `doc` a line document, `docp` money taken on it; `entry` a line of a voucher or manual entry
   */
  kind: 'open' | 'sale' | 'credit' | 'refund' | 'recv' | 'pos' | 'posp' | 'doc' | 'docp' | 'entry' | 'buy' | 'spay'
  date: string
  /** "HH:mm:ss" */
  time: string
  reference: string
  /**
   * A second number for the same row: the PNR of a ticket, or the ticket's number on its credit
   * note or refund; otherwise empty.
   */
  subReference: string
  detail: string
  /** where the money of a receipt voucher went */
  autoPays: { label: string; amount: number }[]
  /** by how much more the party owes, and by how much less */
  lena: number
  dena: number
  ticket?: Ticket
  /** the records behind it; none for a row that only a ledger line stands for */
  sources: (Receipt | Ticket | PosSale | LineDocument | SupplierPurchase | SupplierPayment)[]
  /** the entry voucher that wrote it, where alone it can be changed */
  voucherId?: string
  /** of money taken on a document */
  line?: LedgerLine
}

/**
 * The caller must give both texts. entry spreads this last, so whatever else it holds replaces a
 * default. An amount of -500 makes lena 0 and dena 500.
 */
type Described = Pick<StatementEntry, 'reference' | 'detail'> & Partial<StatementEntry>

/** An amount above 0 raises what the party owes. */
const entry = (kind: StatementEntry['kind'], date: string, made: string, amount: number, rest: Described) => ({
  kind,
  date: date.slice(0, 10),
  time: made.slice(11),
  subReference: '',
  autoPays: [],
  sources: [],
  lena: Math.max(0, amount),
  dena: Math.max(0, -amount),
  ...rest,
})

/**
 * Turns the order of the records round in a copy, so the list it was given stays as it is.
 */
const oldestFirst = <R>(records: readonly R[]) => records.toReversed()

/** Bills come before money, so that within one second a payment follows what it pays. */
export function clientEntries(shop: ShopController, party: Party): StatementEntry[] {
  const { uid, opening, opening_side, created_at } = party
  const sold = oldestFirst(recordsWhere(shop, tickets, 'client_id', uid))
  const sales = oldestFirst(recordsWhere(shop, posSales, 'client_id', uid))
  const forTickets = sold.flatMap((ticket) => recordsWhere(shop, ticketPayments, 'ticket_id', ticket.uid))
  const onAccount = recordsWhere(shop, partyReceipts, 'client_id', uid)
  // A party receipt with a src was written by a voucher or manual entry, whose ledger line makes
  // the row in lineEntries; kept here it would be shown twice.
  const payments = [...oldestFirst(onAccount).filter(({ src }) => !src), ...forTickets]
  // Payments are split by sign: above 0 they become receipts, below 0 payouts further down, and 0
  // gives no row. Counter receipts are taken with either sign.
  const receipts = [
    ...payments.filter(({ amount_received }) => amount_received > 0),
    ...sales.flatMap((sale) => recordsWhere(shop, posReceipts, 'pos_id', sale.uid)),
  ]
  const openingTexts = { reference: 'Opening', detail: 'Opening balance' }
  // An opening on the Dr side is owed by the party, one on any other side is owed to it. The
  // led_ids come from onAccount before its filter, so that lineEntries skips the document line of
  // each receipt that has one.
  return [
    ...(opening > 0 ? [entry('open', created_at, '', opening_side === 'Dr' ? opening : -opening, openingTexts)] : []),
    ...sold.flatMap((ticket) => ticketEntries(shop, ticket)),
    ...sales.flatMap(saleEntries),
    ...oldestFirst(documentsOfCustomer(shop, uid)).flatMap(documentEntries),
    ...voucherEntries(shop, receipts),
    ...lineEntries(shop, uid, new Set(onAccount.map(({ led_id }) => led_id))),
    ...payments.filter(({ amount_received }) => amount_received < 0).map((payout) => payoutEntry(shop, payout)),
  ]
}

function ticketEntries(books: AgencyBooks, ticket: Ticket): StatementEntry[] {
  const { passenger_name, pax_count, sector, status, sale_price, posting_date, created_at } = ticket
  const shared = { ticket, sources: [ticket] }
  const number = ticketDisplayNumber(ticket)
  const passengers = pax_count > 1 ? `${passenger_name} +${pax_count - 1}` : passenger_name
  const detail = dotted(passengers, sector, ticket.airline, status !== 'Issued' && status)
  const sale = { ...shared, reference: number, subReference: ticket.pnr_code, detail }
  const note = {
    ...shared,
    reference: ticket.cn_no ? creditNoteNumber(ticket) : status,
    subReference: number,
    detail: dotted(`Credit note (${status})`, passenger_name, ticket.status_note),
  }
  // A ticket can have several credits, each a row on its own date; without any it yields just the
  // sale.
  const credits = ticketCredits(books, ticket).map(({ date, credit }) =>
    entry('credit', date, refundMoment(ticket, date), -credit, note),
  )
  return [entry('sale', posting_date, created_at, sale_price, sale), ...credits]
}

/** Of a ticket that was deleted since, only the money is left. */
function payoutEntry(books: AgencyBooks, payout: TicketPayment | PartyReceipt): StatementEntry {
  const ticket = 'ticket_id' in payout ? findRecord(books, tickets, payout.ticket_id) : undefined
  // amount_received is below 0 here, so -2,000 turns into a lena of 2,000: what was paid back is
  // owed again.
  return entry('refund', payout.payment_date, payout.created_at, -payout.amount_received, {
    reference: payout.pv ? seriesText('PV-', payout.pv) : 'Refund',
    subReference: ticket ? ticketDisplayNumber(ticket) : '',
    detail: dotted(`Refund diya (${payout.mode})`, ticket?.passenger_name),
    ticket,
    sources: [payout],
  })
}

function saleEntries(sale: PosSale): StatementEntry[] {
  const shared = { reference: posSaleNumber(sale), sources: [sale] }
  const counter = sale.return_of ? 'Counter par wapas diya' : 'Counter par mila'
  const goods = sale.lines.map(({ name, qty }) => `${name} × ${quantityText(qty)}`).join(', ')
  const paid = { ...shared, detail: `${counter} (${sale.pay_mode})` }
  // A sale of 900 with 400 paid gives lena 900 and dena 400, leaving 500. The test is for not 0
  // rather than above 0, so a negative paid_now gets its row too, under lena.
  return [
    entry('pos', sale.posting_date, sale.dt, sale.total, { ...shared, detail: goods }),
    ...(sale.paid_now !== 0 ? [entry('posp', sale.posting_date, sale.dt, -sale.paid_now, paid)] : []),
  ]
}

function documentEntries(document: LineDocument): StatementEntry[] {
  // Only postings without a supplier make up the customer's bill; those with one count as 0. When
  // nothing is billed the document gets no row.
  const billed = sumOf(documentPostings(document), ({ supplier, amount }) => (supplier === undefined ? amount : 0))
  if (billed === 0) return []
  const detail = dotted(documentKindLabel(document), documentLeadPax(document))
  const texts = { reference: documentNumber(document), detail, sources: [document] }
  return [entry('doc', documentDate(document), document.created_at, directionOf(document) * billed, texts)]
}

/** One row for all the records of a receipt voucher. Two devices may have given out one number on different days. */
function voucherEntries(books: AgencyBooks, receipts: readonly Receipt[]): StatementEntry[] {
  // Shares of 700 and 300 under one number and date become one row with a dena of 1,000; a receipt
  // without a number is keyed by its uid and stays alone.
  const vouchers = Map.groupBy(receipts, ({ rv, payment_date, uid }) => (rv ? `${rv} ${payment_date}` : uid))
  return [...vouchers.values()].map((sources) => {
    const [{ rv, no, mode, notes, payment_date, created_at }] = sources
    const amount = sumOf(sources, (receipt) => receipt.amount_received)
    // Only counter receipts can make this amount negative, as clientEntries keeps other negative
    // payments out; the row then reads as money given back.
    return entry('recv', payment_date, created_at, -amount, {
      reference: rv ? seriesText('RV-', rv) : `Receipt #${no}`,
      detail: dotted(`Payment ${amount < 0 ? 'wapas di' : 'mili'} (${mode})`, ownNote(notes, rv)),
      autoPays: rv
        ? sources.map((receipt) => ({ label: paidFor(books, receipt), amount: receipt.amount_received }))
        : [],
      sources,
    })
  })
}

function paidFor(books: AgencyBooks, receipt: Receipt): string {
  if ('ticket_id' in receipt) return labelOf(findRecord(books, tickets, receipt.ticket_id), ticketDisplayNumber)
  if ('pos_id' in receipt) return labelOf(findRecord(books, posSales, receipt.pos_id), posSaleNumber)
  // apply exists on party receipts alone, so the two tests for ticket_id and pos_id must come
  // first.
  if (receipt.apply === 'doc') return labelOf(findDocument(books, receipt.doc_id), documentNumber)
  return receipt.apply === 'opening' ? 'Opening' : 'Advance'
}

const labelOf = <R>(record: R | undefined, label: (record: R) => string) => (record ? label(record) : '—')

/**
 * For a line of an entry voucher src is the voucher's own id; any other src gives no voucher to
 * open.
 */
const voucherOf = (src: string) => (src.startsWith(entryVouchers.prefix) ? src : undefined)

/** What only the ledger knows: money taken on a document itself, and the lines of vouchers and manual entries. */
function lineEntries(shop: ShopController, party: string, inVouchers: ReadonlySet<string>): StatementEntry[] {
  // A line marked rcv is shown unless a receipt names it in its led_id. Of the others just manual
  // entries and voucher lines pass, as bills and receipts already have rows from their records.
  const isOwnRow = (line: LedgerLine) =>
    line.rcv ? !inVouchers.has(line.uid) : isManualEntry(line) || voucherOf(line.src) !== undefined
  const side = (field: 'pd' | 'pc', account: 'dr' | 'cr', sign: number) =>
    oldestFirst(recordsWhere(shop, ledgerLines, field, party))
      .filter((line) => line[account] === accounts.receivables && isOwnRow(line))
      .map((line) => {
        // A credit line may have a party receipt written beside it, whose uid is worked out from
        // the line. With one the row becomes a 'recv' and can name its source; debit lines raise
        // the debt, so none is looked for there.
        const receipt = sign < 0 ? findRecord(shop, partyReceipts, sideRecordId(partyReceipts, line)) : undefined
        return entry(receipt ? 'recv' : line.rcv ? 'docp' : 'entry', line.dt, line.dt, sign * line.amount, {
          reference: line.ref || 'Entry',
          detail: line.desc,
          sources: receipt ? [receipt] : [],
          voucherId: voucherOf(line.src),
          line: line.rcv ? line : undefined,
        })
      })
  return [...side('pd', 'dr', 1), ...side('pc', 'cr', -1)]
}

/**
 * A title of 30 characters keeps its first 24 and gets an ellipsis, while one of 26 stays whole.
 */
const longestLabel = 26

/**
 * The order counts: a ticket that was found gives its number, while a ticket purchase whose ticket
 * is gone falls through to its title.
 */
function purchaseLabel({ source_type, no, package_title }: SupplierPurchase, ticket?: Ticket): string {
  if (ticket) return ticketDisplayNumber(ticket)
  if (source_type === 'opening') return 'Opening'
  if (source_type === 'inv') return `BUY-${no}`
  const title = package_title || `Purchase #${no}`
  return title.length > longestLabel ? `${title.slice(0, longestLabel - 2)}…` : title
}

/** A document's purchase names the document in both of its texts: "GINV-0001 Visa" and "GINV-0001 — Haji Saleem". */
function purchaseDetail({ source_type, package_title, details }: SupplierPurchase): string {
  // For that example number is "GINV-0001", and the detail joins "GINV-0001 Visa" with "Haji
  // Saleem" alone. Joining lead again keeps a dash that belongs to the name.
  const [number, ...lead] = details.split(' — ')
  return dotted(package_title, source_type === 'doc' && package_title.startsWith(number) ? lead.join(' — ') : details)
}

export function supplierEntries(books: AgencyBooks, { uid }: Supplier, showsCost: boolean): StatementEntry[] {
  const purchases = oldestFirst(statementPurchases(books, uid, showsCost)).map((purchase) => {
    const { source_type, source_id, purchase_date, created_at, cost_amount } = purchase
    const ticket = source_type === 'ticket' ? findRecord(books, tickets, source_id) : undefined
    const isOpening = source_type === 'opening'
    // What is bought goes under dena and what is paid under lena: 5,000 bought and 3,000 paid
    // leave 2,000 still owed to the supplier.
    return entry(isOpening ? 'open' : 'buy', purchase_date, isOpening ? '' : created_at, -cost_amount, {
      reference: purchaseLabel(purchase, ticket),
      detail: purchaseDetail(purchase),
      ticket,
      sources: [purchase],
      voucherId: voucherOf(purchase.src),
    })
  })
  const payments = oldestFirst(recordsWhere(books, supplierPayments, 'supplier_id', uid)).map((payment) =>
    entry('spay', payment.payment_date, payment.created_at, payment.amount_paid, {
      reference: payment.pv ? seriesText('PV-', payment.pv) : 'Payment',
      detail: dotted(`Payment di (${payment.mode})`, payment.notes),
      sources: [payment],
      voucherId: voucherOf(payment.src),
    }),
  )
  return [...purchases, ...payments]
}
