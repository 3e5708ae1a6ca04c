import { seriesText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { findRecord, listAgencyRecords, recordsWhere } from '../../access/record.ts'
import { type PartyReceipt, partyOfBill, partyReceipts } from '../../parties/party.ts'
import { type SupplierPayment, supplierName, supplierPayments } from '../../parties/supplier.ts'
import { isCashOrBank, paymentAccount } from '../../posting/accounts.ts'
import { type PosReceipt, posReceipts, posSaleNumber, posSales } from '../counter/posSale.ts'
import { documentKindLabel, findDocument } from '../lineDocuments/documentFamilies.ts'
import { documentNumber } from '../lineDocuments/lineDocument.ts'
import { type TicketPayment, ticketDisplayNumber, ticketPayments, tickets } from '../tickets/ticket.ts'

type Receipt = TicketPayment | PartyReceipt | PosReceipt
export type PaymentRecord = Receipt | SupplierPayment

/** A receipt voucher (RV) or payment voucher (PV). None is stored: it is put together from its payment records. */
export interface CashVoucher {
  no: string
  date: string
  party: string
  mode: string
  by: string
  note: string
  /** always above 0 */
  amount: number
  isReceipt: boolean
  /** a receipt has one for each bill that it paid */
  records: readonly PaymentRecord[]
}

/** All vouchers, the newest first. A journal that sets a supplier's account off against another one has paid no money. */
export function collectCashVouchers(shop: ShopController): CashVoucher[] {
  const single: PaymentRecord[] = listAgencyRecords(shop, supplierPayments).filter((payment) =>
    isCashOrBank(paymentAccount(payment)),
  )
  const numbered: Receipt[] = []
  for (const receipt of listAgencyRecords(shop, partyReceipts))
    if (receipt.rv > 0) numbered.push(receipt)
    else if (receipt.pv > 0) single.push(receipt)
  for (const receipt of listAgencyRecords(shop, posReceipts)) if (receipt.rv > 0) numbered.push(receipt)
  for (const payment of listAgencyRecords(shop, ticketPayments)) {
    if (payment.rv > 0 && payment.amount_received > 0) numbered.push(payment)
    else if (payment.amount_received !== 0) single.push(payment)
  }
  const groups = Map.groupBy(numbered, (receipt) => voucherKey(shop, receipt)).values()
  return [...groups, ...single.map((record) => [record])].map((records) => voucherFrom(shop, records)).sort(newestFirst)
}

/** The voucher that a payment record belongs to. */
export function voucherOf(shop: ShopController, record: PaymentRecord): CashVoucher {
  if (!('rv' in record) || record.rv === 0) return voucherFrom(shop, [record])
  const key = voucherKey(shop, record)
  const others = receiptsNumbered(shop, record.rv).filter(
    (other) => other.uid !== record.uid && voucherKey(shop, other) === key,
  )
  return voucherFrom(shop, [record, ...others])
}

/** A party's receipt voucher of this number. */
export function partyVoucher(shop: ShopController, partyId: string, rv: number): CashVoucher | undefined {
  const records = receiptsNumbered(shop, rv).filter((receipt) => payerId(shop, receipt) === partyId)
  return records.length > 0 ? voucherFrom(shop, records) : undefined
}

const receiptsNumbered = (shop: ShopController, rv: number): Receipt[] => [
  ...recordsWhere(shop, partyReceipts, 'rv', rv),
  ...recordsWhere(shop, posReceipts, 'rv', rv),
  ...recordsWhere(shop, ticketPayments, 'rv', rv),
]

const ticketOf = (shop: ShopController, receipt: Receipt) =>
  'ticket_id' in receipt ? findRecord(shop, tickets, receipt.ticket_id) : undefined

/** The party; for a walk-in passenger, his ticket. */
const payerId = (shop: ShopController, receipt: Receipt): string =>
  receipt.client_id || ticketOf(shop, receipt)?.client_id || ('ticket_id' in receipt ? receipt.ticket_id : '')

/** Two devices that work offline may give one number to two payers, whose money must not land on one voucher. */
const voucherKey = (shop: ShopController, receipt: Receipt) => `${receipt.rv} ${payerId(shop, receipt)}`

const numberText = (prefix: string, number: number) => (number > 0 ? seriesText(prefix, number) : '—')

function voucherFrom(shop: ShopController, records: readonly PaymentRecord[]): CashVoucher {
  const [first] = records
  const { payment_date: date, mode, notes } = first
  if ('supplier_id' in first) {
    const party = supplierName(shop, first.supplier_id) || 'Supplier'
    const no = numberText('PV-', first.pv)
    return {
      no,
      date,
      party,
      mode,
      by: first.paid_by,
      note: notes,
      amount: first.amount_paid,
      isReceipt: false,
      records,
    }
  }
  const party = partyOfBill(shop, payerId(shop, first))?.name ?? (ticketOf(shop, first)?.passenger_name || '—')
  const amount = sumOf(records as readonly Receipt[], (receipt) => receipt.amount_received)
  const isReceipt = amount > 0
  const no = isReceipt ? numberText('RV-', first.rv) : numberText('PV-', 'pv' in first ? first.pv : 0)
  const note = isReceipt ? ownNote(notes, first.rv) : notes || 'Refund'
  return { no, date, party, mode, by: first.received_by, note, amount: Math.abs(amount), isReceipt, records }
}

/** A receipt that nobody wrote a note on is stored with its number in that place, which stands beside it anyway. */
export const ownNote = (notes: string, rv: number) => (notes.startsWith(`RV-${rv} `) ? '' : notes)

const falling = (a: string, b: string) => (a < b ? 1 : a > b ? -1 : 0)

const newestFirst = (a: CashVoucher, b: CashVoucher) =>
  falling(a.date, b.date) || falling(a.records[0].created_at, b.records[0].created_at) || falling(a.no, b.no)

/** What the money was for, a line for each record: the opening balance first, an advance last. */
export const againstLines = (shop: ShopController, { records }: CashVoucher): string[] =>
  records.toSorted((a, b) => placeOf(a) - placeOf(b) || a.no - b.no).map((record) => againstLine(shop, record))

const placeOf = (record: PaymentRecord) =>
  !('apply' in record) ? 1 : record.apply === 'opening' ? 0 : record.apply === 'advance' ? 3 : 2

function againstLine(shop: ShopController, record: PaymentRecord): string {
  if ('supplier_id' in record) return 'Supplier payment'
  const amount = money(record.amount_received)
  if ('pos_id' in record) {
    const sale = findRecord(shop, posSales, record.pos_id)
    return `${sale ? posSaleNumber(sale) : 'POS'}  sale  ${amount}`
  }
  if ('apply' in record && record.pv === 0) {
    if (!record.doc_id) return `${record.apply === 'advance' ? 'Advance' : 'Opening balance'}  ${amount}`
    const document = findDocument(shop, record.doc_id)
    return `${document ? `${documentNumber(document)} ${documentKindLabel(document)}` : 'Document'}  ${amount}`
  }
  const ticket = ticketOf(shop, record)
  const label = ticket ? [ticketDisplayNumber(ticket), ticket.passenger_name] : []
  if (record.amount_received < 0) return ['Refund:', ...label].join(' ')
  return [...(ticket ? label : ['Ticket']), ...(record.rv > 0 ? [amount] : [])].join('  ')
}
