import { changedValues } from '#core/database/documents/docFamily.ts'
import { refuseOverNewerRows } from '#core/database/documents/savedMeanwhile.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { addDays } from '../../access/dates.ts'
import { findRecord, requireRecord } from '../../access/record.ts'
import { partyOfBill, refuseMoneyOfNobody } from '../../parties/party.ts'
import { paymentAccount } from '../../posting/accounts.ts'
import {
  addActivity,
  type Batch,
  openBatch,
  openSave,
  type SaveAs,
  softDelete,
  stampRecord,
} from '../../posting/batch.ts'
import { isRepeated, type Payment } from '../../posting/payment.ts'
import { nextInSeries } from '../payments/documentNumbers.ts'
import { ticketPaid } from '../payments/openDues.ts'
import { bringBackParty } from '../payments/partyBalance.ts'
import { removeAutoPurchase, syncAutoPurchase } from '../payments/supplierPosting.ts'
import {
  moveTicketMoney,
  payBack,
  postTicketPayment,
  takeTicketMoney,
  withdrawTicketMoney,
} from './paymentOperations.ts'
import {
  binEntries,
  isRefunded,
  type refundStatuses,
  refundTotals,
  type Ticket,
  type TicketEntry,
  type TicketValues,
  ticketBalance,
  ticketCost,
  ticketPayments,
  ticketReceived,
  tickets,
} from './ticket.ts'
import { isReissued, ticketPassengers, ticketPurchase, ticketPurchaseTexts } from './ticketFacts.ts'

/** What the agency works out itself, from the stored ticket with the changes over it. */
function derivedValues({ today }: Batch, changes: Partial<TicketValues>, stored?: Ticket): Partial<TicketValues> {
  const ticket = { ...stored, ...changes }
  const { net_fare = 0, taxes = 0, markup = 0, terms = 0 } = ticket
  const [source, destination] = [ticket.source, ticket.destination].map((code = '') => code.trim().toUpperCase())
  const stops = [source, destination, ...(ticket.trip_type === 'Return' ? [source] : [])]
  const posting_date = ticket.posting_date?.trim() || stored?.posting_date || today
  const creditDays = ticket.pay_type === 'Credit' ? Math.max(0, Math.round(terms)) : 0
  return {
    sale_price: net_fare + taxes + markup,
    source,
    destination,
    sector: source && destination ? stops.join('-') : undefined,
    posting_date,
    given: (stored && ticket.client_id !== stored.client_id) || undefined,
    due_date: changes.pay_type && (addDays(posting_date, creditDays) || addDays(today, creditDays)),
  }
}

export const syncTicketPurchase = (batch: Batch, ticket: Ticket): void =>
  syncAutoPurchase(batch, 'ticket', ticket, { ...ticketPurchaseTexts(ticket), cost: ticketCost(ticket) })

/** Stores the ticket and keeps its supplier's purchase in step. Its price is not posted: only money is. */
function storeTicket(batch: Batch, changes: Partial<TicketValues>, as: SaveAs = '', advance = 0): Ticket {
  const stored = typeof as === 'string' ? findRecord(batch.tx, tickets, as) : undefined
  const ticket = stampRecord(batch, tickets, { ...changes, ...derivedValues(batch, changes, stored) }, as)
  const { no, pnr_code, passenger_name } = ticket
  if (!stored && advance > 0)
    takeTicketMoney(batch, ticket, { amount: advance }, { desc: `Ticket #${no} advance`, ref: 'Ticket sale' })
  if (stored && stored.client_id !== ticket.client_id) moveTicketMoney(batch, ticket)
  syncTicketPurchase(batch, ticket)
  addActivity(batch, stored ? 'ticket_update' : 'ticket_add', `${pnr_code.trim()} ${passenger_name}`)
  return ticket
}

function requireSound({ passenger_name, sale_price, net_fare, taxes }: Ticket, advance: number): void {
  if (!passenger_name.trim()) refuse('Passenger name zaroori hai.')
  if (!(sale_price > 0)) refuse('Sale price likhein.')
  if (net_fare + taxes < 0) refuse('Purchase price 0 se kam nahi ho sakti.')
  if (isDue(advance - sale_price)) refuse('Received amount sale se zyada hai.')
}

/** What a walk-in paid beyond the price. A refund shows on the ticket itself. */
const overpaid = (tx: Tx, ticket: Ticket): number =>
  isRefunded(ticket) || partyOfBill(tx, ticket.client_id) ? 0 : Math.max(0, -ticketBalance(tx, ticket))

/**
 * Keys that are left out keep their stored values. Only a new ticket takes an advance. A form gives a stored one as it
 * has `seen` it.
 */
function saveTicket(tx: Tx, values: Partial<TicketEntry>, as: SaveAs = '', advance = 0, seen?: Ticket): string {
  const { batch, stored, repeated } = openSave(tx, tickets, as, 'tickets')
  if (repeated) return repeated
  if (stored && seen)
    refuseOverNewerRows<Ticket>(stored, values, seen, { pax: ticketPassengers, segs: ({ segs }) => segs })
  const priceParts = ['net_fare', 'taxes', 'markup'] as const
  // A refund that somebody makes at the same time rests on the old price.
  if (stored && priceParts.some((part) => part in changedValues(stored, values)))
    onlyOnce(tx, stored, `${stored.passenger_name} ${stored.pnr_code}: price`)
  const ticket = storeTicket(batch, values, as, advance)
  requireSound(ticket, stored ? 0 : advance)
  const before = stored ?? ticket
  const settled = `${shopMoney(tx, ticketReceived(tx, ticket))} mil chuke hain`
  refuseMoneyOfNobody(overpaid(tx, before), overpaid(tx, ticket), settled)
  const given = isRefunded(ticket) ? (ticket.rf_cust ?? 0) : 0
  if (ticket.sale_price < before.sale_price && isDue(given - ticket.sale_price))
    refuse(`Sale price customer refund (${shopMoney(tx, given)}) se kam nahi ho sakti.`)
  for (const client of new Set([before.client_id, ticket.client_id])) bringBackParty(tx, client)
  return ticket.uid
}

/** Without a new ticket the old one is as it was issued. */
function markReissued(batch: Batch, oldId: string, newId = ''): void {
  const status = newId ? 'Reissued' : 'Issued'
  const mark = { status, reissued_to: newId, status_at: batch.today, status_by: batch.user }
  stampRecord(batch, tickets, mark, oldId)
}

/** The ticket that this one replaced, and the one that replaced it, while they stand. */
const neighboursOf = (tx: Tx, { reissued_from, reissued_to }: Ticket) =>
  [findRecord(tx, tickets, reissued_from), findRecord(tx, tickets, reissued_to)] as const

/** A ticket that was reissued twice stays so when the one between them is deleted. */
function linkReissue(batch: Batch, old: Ticket, later: Ticket): void {
  stampRecord(batch, tickets, { reissued_to: later.uid }, old.uid)
  stampRecord(batch, tickets, { reissued_from: old.uid }, later.uid)
}

/** The new ticket carries only the charges of the reissue; the old one keeps its price, cost and payments. */
function reissueTicket(
  tx: Tx,
  oldId: string,
  values: Partial<TicketEntry>,
  { newId }: { newId: string },
  advance = 0,
): string {
  const batch = openBatch(tx, 'tickets:e')
  if (tx.getDoc(tickets.collection, newId)) return newId
  const old = requireRecord(tx, tickets, oldId)
  if (isRefunded(old)) refuse('Refund / void ticket reissue nahi ho sakta.')
  if (isReissued(old)) refuse('Ye ticket pehle hi reissue ho chuka hai.')
  onlyOnce(tx, old, `${old.passenger_name} ${old.pnr_code}: reissue`)
  requireSound(storeTicket(batch, { ...values, reissued_from: oldId }, { newId }, advance), advance)
  markReissued(batch, oldId, newId)
  addActivity(batch, 'ticket_reissue', `${old.passenger_name} ${old.pnr_code}`)
  return newId
}

interface Refund extends Omit<Payment, 'amount'> {
  status: (typeof refundStatuses)[number]
  /** the credit note */
  customerRefund: number
  /** the whole cost when left out */
  supplierRefund?: number
  payNow: number
}

/**
 * Turns the ticket into a credit note. A later refund replaces the amounts and keeps the note's number. A form adds to those
 * of the ticket that it has `seen`, and must not replace a refund that somebody else has made meanwhile.
 */
function refundTicket(tx: Tx, id: string, refund: Refund, seen?: Ticket): void {
  const batch = openBatch(tx, 'tickets:e')
  if (isRepeated(batch, ticketPayments, refund)) return
  const ticket = requireRecord(tx, tickets, id)
  if (seen && refundTotals(seen).length !== refundTotals(ticket).length)
    refuse('Is ticket ka refund abhi kisi aur ne bhi kiya hai. Dobara kholein.')
  onlyOnce(tx, ticket, `${ticket.passenger_name} ${ticket.pnr_code}: refund`, refund.customerRefund)
  const cost = ticketPurchase(ticket)
  const { status, customerRefund, supplierRefund = cost, payNow, notes = '' } = refund
  const isWithin = (amount: number, most: number) => amount >= 0 && !isDue(amount - most)
  if (!isWithin(customerRefund, ticket.sale_price))
    refuse(`Customer refund sale (${shopMoney(batch.tx, ticket.sale_price)}) se zyada nahi ho sakta.`)
  const paid = Math.max(0, ticketPaid(tx, ticket))
  if (!isWithin(payNow, paid)) refuse(`Pay Now received raqam (${shopMoney(batch.tx, paid)}) se zyada nahi ho sakta.`)
  if (!isWithin(supplierRefund, cost)) refuse('Supplier refund cost se zyada nahi ho sakta.')

  const note = {
    rf_cust: customerRefund,
    rf_sup: supplierRefund,
    rf_before: refundTotals(ticket),
    cn_no: ticket.cn_no || nextInSeries(tx, tickets, 'cn_no'),
  }
  storeTicket(batch, { ...note, status, status_at: batch.today, status_by: batch.user, status_note: notes.trim() }, id)
  if (payNow > 0) {
    const desc = `REFUND/VOID: ${ticket.source}-${ticket.destination} - Pax: ${ticket.passenger_name}`
    payBack(batch, ticket, { ...refund, amount: payNow, notes: 'REFUND / VOID' }, desc)
    addActivity(batch, 'ticket_refund', `${ticket.passenger_name} ${shopMoney(batch.tx, payNow)}`)
  }
  bringBackParty(tx, ticket.client_id)
}

const withoutKey = <R extends { uid: string; updatedAt: number }>({ uid: _, updatedAt: __, ...values }: R) => values

/** Reverses all that the ticket has posted and leaves a copy of it, with its own payments, in the recycle bin. */
function deleteTicket(tx: Tx, id: string): void {
  const batch = openBatch(tx, 'tickets:d')
  const ticket = findRecord(tx, tickets, id)
  if (!ticket) return
  onlyOnce(tx, ticket, `${ticket.passenger_name} ${ticket.pnr_code}: ticket delete`, ticket.sale_price)
  softDelete(batch, tickets, id)
  const [old, later] = neighboursOf(tx, ticket)
  if (old && isReissued(old) && old.reissued_to === id) {
    if (later) linkReissue(batch, old, later)
    else markReissued(batch, old.uid)
  }
  const copy = {
    kind: 'ticket',
    title: `${ticket.passenger_name} • ${ticket.pnr_code || ticket.ticket_no}`,
    amount: ticket.sale_price,
    data: withoutKey(ticket),
    pays: withdrawTicketMoney(batch, ticket).map(withoutKey),
    dt: batch.now,
  }
  // Two devices that delete the same ticket leave one copy.
  stampRecord(batch, binEntries, copy, { newId: binEntries.keyOf(id.slice(tickets.prefix.length)) })
  removeAutoPurchase(batch, 'ticket', ticket)
  bringBackParty(tx, ticket.client_id)
  addActivity(batch, 'ticket_del', `${ticket.pnr_code} reversed`)
}

/** Makes a new ticket of the copy. Its payments keep their dates and voucher numbers. Gives the new ticket's id. */
function restoreTicket(tx: Tx, entryId: string): string {
  const batch = openBatch(tx, 'tickets:d')
  const entry = requireRecord(tx, binEntries, entryId)
  onlyOnce(tx, entry, `${entry.title}: bin se wapas`, entry.amount)
  const ticket = storeTicket(batch, entry.data)
  const [old, later] = neighboursOf(tx, ticket)
  if (old && later && old.reissued_to === later.uid) linkReissue(batch, old, ticket)
  else if (old && !isRefunded(old) && !isReissued(old)) markReissued(batch, old.uid, ticket.uid)
  if (later) linkReissue(batch, ticket, later)
  else if (isReissued(ticket)) markReissued(batch, ticket.uid)
  for (const saved of entry.pays) {
    const payment = stampRecord(batch, ticketPayments, {
      ...saved,
      ticket_id: ticket.uid,
      payment_date: saved.payment_date || batch.today,
      received_by: saved.received_by || batch.user,
      acc: paymentAccount(saved),
      client_id: saved.client_id || undefined,
      rv: saved.rv || undefined,
      pv: saved.pv || undefined,
    })
    const desc = `Ticket #${ticket.no} ${saved.amount_received < 0 ? 'refund' : 'payment'} (restored)`
    postTicketPayment(batch, payment, { desc })
  }
  softDelete(batch, binEntries, entryId)
  bringBackParty(tx, ticket.client_id)
  addActivity(batch, 'ticket_restore', entry.title)
  return ticket.uid
}

function purgeBinEntry(tx: Tx, entryId: string): void {
  const batch = openBatch(tx, 'owner')
  const entry = softDelete(batch, binEntries, entryId)
  if (entry) addActivity(batch, 'bin_del', entry.title)
}

export const ticketOperations = {
  writes: { saveTicket, reissueTicket, refundTicket, deleteTicket, restoreTicket, purgeBinEntry },
}
