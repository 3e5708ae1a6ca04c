/*
 * Stores, moves and takes back the money received or paid out on tickets, and keeps the ledger in
 * step with it. A receipt is a payment with a positive amount and an RV number; a payout has a
 * negative amount and a PV number. Every new payment is stored first and then posted from the
 * stored record, and a withdrawal deletes the record and posts the reversal of that same posting.
 * Most functions work within a batch of the caller; the two write operations open their own and
 * check rights, repeats and amounts first.
 */
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { halfPaisa, isDue } from '#core/formats/tolerances.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { findRecord, recordsWhere, requireRecord } from '../../access/record.ts'
import { partyOfBill, partyReceipts } from '../../parties/party.ts'
import { paymentAccount } from '../../posting/accounts.ts'
import { addActivity, type Batch, openBatch, softDelete, stampRecord } from '../../posting/batch.ts'
import { type LineDetails, ledgerLines, postLedgerLine, postReversal } from '../../posting/ledgerLine.ts'
import { isRepeated, type Payment, paymentTarget, receiptValues, requireAmount } from '../../posting/payment.ts'
import { postings } from '../../posting/postings.ts'
import { nextPaymentNo, nextReceiptNo } from '../payments/documentNumbers.ts'
import { ticketPending, ticketRefundDue } from '../payments/openDues.ts'
import { bringBackParty } from '../payments/partyBalance.ts'
import { type Ticket, type TicketPayment, ticketPayments, tickets } from './ticket.ts'

/**
 * Used both for posting and for reversing, so a reversal cancels exactly what the payment's
 * account and signed amount once posted.
 */
const postingOfPayment = (payment: TicketPayment) =>
  postings.ticketMoney(paymentAccount(payment), payment.amount_received)

export function postTicketPayment(batch: Batch, payment: TicketPayment, line: LineDetails): void {
  postLedgerLine(batch, postingOfPayment(payment), { ...line, mode: payment.mode })
}

/**
 * The owner and the number are spread last and so win over equal fields in the receipt values. A
 * ticket without a party stores no client_id.
 */
function storePayment(batch: Batch, ticket: Ticket, payment: Payment, number: { rv: number } | { pv: number }) {
  const owner = { ticket_id: ticket.uid, client_id: ticket.client_id || undefined }
  const values = { ...receiptValues(batch, payment), ...owner, ...number }
  return stampRecord(batch, ticketPayments, values, paymentTarget(ticketPayments, payment))
}

/**
 * Checks neither the amount nor what is pending; the caller must have done so.
 */
export function takeTicketMoney(batch: Batch, ticket: Ticket, payment: Payment, line: LineDetails): TicketPayment {
  const stored = storePayment(batch, ticket, payment, { rv: nextReceiptNo(batch.tx) })
  postTicketPayment(batch, stored, line)
  return stored
}

/**
 * Takes a positive amount and stores it negated: paying back 2,000 gives a payment of -2,000. The
 * caller checks the limit.
 */
export function payBack(batch: Batch, ticket: Ticket, payment: Payment, desc: string): TicketPayment {
  const stored = storePayment(batch, ticket, { ...payment, amount: -payment.amount }, { pv: nextPaymentNo(batch.tx) })
  postTicketPayment(batch, stored, { desc })
  return stored
}

/**
 * Needs the payment as it was stored, since the reversal is worked out from its account and
 * amount.
 */
function withdrawTicketPayment(batch: Batch, payment: TicketPayment, desc: string, dt?: string): void {
  softDelete(batch, ticketPayments, payment.uid)
  postReversal(batch, payment.uid, postingOfPayment(payment), { desc, dt })
}

/** Takes a payment off its ticket and leaves it, or a part of it, with the party as an advance, on the day on which it came. */
export function keepTicketPayment(
  batch: Batch,
  payment: TicketPayment,
  party: string,
  desc: string,
  { amount_received, dt } = { amount_received: payment.amount_received, dt: payment.payment_date },
): void {
  const { uid, payment_date, received_by, mode, notes, rv, pv } = payment
  // The whole payment is reversed, even if a part is kept, and the kept part is posted anew below.
  // Of a payout of -5,000 with -2,000 kept, -3,000 thus leaves the books together with the ticket.
  withdrawTicketPayment(batch, payment, desc, dt)
  const acc = paymentAccount(payment)
  const taken = { amount_received, payment_date, received_by, mode, notes, acc, rv, pv, client_id: party }
  // The receipt's id is the payment's id with the prefix exchanged, so a payment leads to one
  // fixed receipt id. Voucher numbers, mode and account are carried over too.
  const as = { newId: partyReceipts.keyOf(uid.slice(ticketPayments.prefix.length)) }
  stampRecord(batch, partyReceipts, { ...taken, apply: 'advance' }, as)
  const line = { desc: `${desc} — advance`, mode, dt }
  postLedgerLine(batch, postings.partyReceipt(acc, party, amount_received), line, as.newId)
}

/** Only a share of a party's receipt voucher names its ticket in the ledger. */
const isVoucherShare = ({ tx }: Batch, { rv, client_id, ticket_id }: TicketPayment) =>
  rv > 0 &&
  partyOfBill(tx, client_id) !== undefined &&
  recordsWhere(tx, ledgerLines, 'src', ticket_id).some(({ desc }) => desc.startsWith(`RV-${rv} `))

/**
 * Takes off a ticket that is deleted what was received on the ticket itself, with what of it has gone back, and gives those
 * payments. What came by a party's own receipt voucher, and what else the party was paid back, stays in its khata.
 */
export function withdrawTicketMoney(batch: Batch, ticket: Ticket): TicketPayment[] {
  const payments = recordsWhere(batch.tx, ticketPayments, 'ticket_id', ticket.uid).toReversed()
  // Settled for all payments before the loop below posts anything, so its new ledger lines cannot
  // change the answer.
  const shares = new Set(payments.filter((payment) => isVoucherShare(batch, payment)))
  // What was received on the ticket itself. Shares of vouchers and payouts count as 0 here.
  let own = sumOf(payments, (payment) => (shares.has(payment) ? 0 : Math.max(0, payment.amount_received)))
  return payments
    .map((payment) => {
      const { amount_received, client_id } = payment
      const desc = `ticket #${ticket.no} deleted (payment #${payment.no})`
      let kept = shares.has(payment) ? amount_received : 0
      if (amount_received < 0 && partyOfBill(batch.tx, client_id)) {
        // Payouts use up the ticket's own money first, and just the excess stays with the party.
        // With 6,000 own money, a payout of -4,000 keeps 0 and leaves 2,000; a next one of -5,000
        // keeps -3,000 and leaves 0. A payout without a party is not split and goes with the
        // ticket.
        kept = Math.min(0, own + amount_received)
        own = Math.max(0, own + amount_received)
      }
      // Up to half a paisa counts as nothing kept, so that rounding leaves no tiny advance behind.
      if (Math.abs(kept) <= halfPaisa) withdrawTicketPayment(batch, payment, desc)
      else keepTicketPayment(batch, payment, client_id, desc, { amount_received: kept, dt: batch.now })
      // Reports the part that went with the ticket: -5,000 with -3,000 kept gives -2,000. A share
      // that was kept whole gives 0 and is filtered out.
      return { ...payment, amount_received: amount_received - kept }
    })
    .filter(({ amount_received }) => Math.abs(amount_received) > halfPaisa)
}

/**
 * For a ticket that was given to another party. Money taken on the ticket itself goes with it; a share of a party's own
 * receipt voucher stays with that party.
 */
export function moveTicketMoney(batch: Batch, { uid, no, client_id }: Ticket): void {
  // The ticket must already carry its new party here, because payments that still name another one
  // are those to be moved.
  const payments = recordsWhere(batch.tx, ticketPayments, 'ticket_id', uid)
  for (const payment of payments.filter((payment) => payment.client_id !== client_id))
    if (isVoucherShare(batch, payment))
      keepTicketPayment(batch, payment, payment.client_id, `ticket #${no} given to another party`)
    else stampRecord(batch, ticketPayments, { client_id }, payment.uid)
}

/** Gives the payment's id. The quick desk takes any amount. */
export function receiveTicketPayment(tx: Tx, id: string, payment: Payment, isQuick = false): string {
  const batch = openBatch(tx, 'tickets:c', 'tickets:e', 'ledger:c', 'quick:c')
  // Comes before the checks on the amount: the first run has already lowered what is pending, so a
  // repeat would be refused instead of getting its id back.
  if (payment.key && isRepeated(batch, ticketPayments, payment)) return ticketPayments.keyOf(payment.key)
  requireAmount(payment)
  const ticket = requireRecord(tx, tickets, id)
  // With 5,000 pending, 6,000 is refused, while an excess within the tolerance passes.
  if (!isQuick && isDue(payment.amount - ticketPending(tx, ticket))) refuse('Amount pending se zyada hai.')
  const line = { desc: `Ticket #${ticket.no} payment received`, ref: isQuick ? 'Quick receive' : '' }
  const stored = takeTicketMoney(batch, ticket, payment, line)
  addActivity(batch, 'ticket_pay', `${ticket.pnr_code} +${amountText(payment.amount)}`)
  return stored.uid
}

/** Pays out what is still owed on a ticket's credit note. Gives the payment's id. */
function payCreditNote(tx: Tx, id: string, payment: Payment): string {
  const batch = openBatch(tx, 'tickets:e')
  // Answers a repeat before the due is read, since the first payout has already reduced it.
  if (payment.key && isRepeated(batch, ticketPayments, payment)) return ticketPayments.keyOf(payment.key)
  const ticket = requireRecord(tx, tickets, id)
  const due = ticketRefundDue(tx, ticket)
  // Written as a negated comparison so that NaN is refused along with 0 and negative amounts. If
  // nothing is due, any amount above the tolerance is refused too.
  if (!(payment.amount > 0) || isDue(payment.amount - due)) refuse(`Amount 1 se ${shopMoney(batch.tx, due)} tak.`)
  // This text names the PV number before payBack asks for its own, so no other payout may be
  // stored between the two calls.
  const desc = `PV-${nextPaymentNo(tx)} credit note: ${ticket.passenger_name}`
  const { uid, pv } = payBack(batch, ticket, { ...payment, notes: 'CREDIT NOTE PAYMENT' }, desc)
  addActivity(batch, 'ticket_refund', `${ticket.passenger_name} PV-${pv} ${shopMoney(batch.tx, payment.amount)}`)
  return uid
}

export function reverseTicketPayment(batch: Batch, id: string): void {
  const payment = findRecord(batch.tx, ticketPayments, id)
  // An id that finds no payment ends quietly, with no reversal and no activity entry.
  if (!payment) return
  withdrawTicketPayment(batch, payment, `ticket payment #${payment.no} deleted`)
  bringBackParty(batch.tx, payment.client_id)
  addActivity(batch, 'ticket_pay_del', `payment ${payment.no} reversed`)
}

export const ticketPaymentOperations = { writes: { receiveTicketPayment, payCreditNote } }
