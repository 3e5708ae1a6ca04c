/*
 * Books the money that parties pay and undoes such records again, all within the transaction it is
 * given. A receipt is spread over the open dues; each share becomes a record in the family of what
 * it pays, with a ledger line of its own, and one voucher number holds them together. Deleting
 * goes the other way: the source of an id is found, its reversal runs, and then the set-off made
 * at booking is corrected. Both ways must build the same paymentKey, or the set-off would not be
 * found again.
 */
import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { halfPaisa } from '#core/formats/tolerances.ts'
import { allocate } from '#editions/shared/ledger/ledger.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { findRecord, requireRecord } from '../access/record.ts'
import { receiptRights } from '../access/rights.ts'
import { type PartyReceipt, parties, partyReceipts } from '../parties/party.ts'
import { supplierPayments, supplierPurchases } from '../parties/supplier.ts'
import { paymentAccount } from '../posting/accounts.ts'
import { addActivity, type Batch, openBatch, softDelete, stampRecord } from '../posting/batch.ts'
import { ledgerLines, manualPrefix, postLedgerLine, postReversal } from '../posting/ledgerLine.ts'
import { isRepeated, type Payment, paymentTarget, receiptValues, requireAmount } from '../posting/payment.ts'
import { postings } from '../posting/postings.ts'
import { reversePosReceipt } from '../travel/counter/operations.ts'
import { posReceipts } from '../travel/counter/posSale.ts'
import { reverseStockBuy } from '../travel/inventory/operations.ts'
import { nextReceiptNo } from '../travel/payments/documentNumbers.ts'
import { openDues, type PartyDue } from '../travel/payments/openDues.ts'
import { bringBackParty } from '../travel/payments/partyBalance.ts'
import { reverseSideRecord } from '../travel/payments/sideRecords.ts'
import { reverseTicketPayment } from '../travel/tickets/paymentOperations.ts'
import { ticketPayments } from '../travel/tickets/ticket.ts'
import { reverseSupplierPayment, reverseSupplierPurchase, settleBothSides } from './suppliers/operations.ts'
import { correctEntry, setOffBy } from './vouchers/voucherPosting.ts'

const openReceipt = (tx: Tx) => openBatch(tx, ...receiptRights)

interface ReceiptVoucher {
  rv: number
  party: string
  /** its number and the party's name */
  label: string
}

/**
 * Spreads a party's money over what it owes, under one voucher number; the rest is an advance. Gives that number and how
 * many records it took, and nothing at a second press.
 */
export function receivePartyPayment(
  tx: Tx,
  partyId: string,
  payment: Payment,
): { rv: number; count: number } | undefined {
  const batch = openReceipt(tx)
  // The key sits on the first share alone, and that share may have gone to any of these three
  // families, so each must be searched.
  if ([partyReceipts, ticketPayments, posReceipts].some((family) => isRepeated(batch, family, payment)))
    return undefined
  requireAmount(payment)
  const party = requireRecord(tx, parties, partyId)
  const rv = nextReceiptNo(tx)
  const voucher = { rv, party: partyId, label: `RV-${rv} ${party.name}` }
  // storeShare has no branch for an 'entry' due and would book it as 'opening', so these are left
  // out; money that the other dues don't take becomes an advance.
  const bills = openDues(tx, party).filter(({ kind }) => kind !== 'entry')
  const dues = bills.map((due) => ({ id: due.id, date: 0, amount: due.amount, of: due }))
  // A payment of 1,500 against dues of 700 and 500 gives shares of 700 and 500 and an advance of
  // 300, so three records under one number.
  const { applied, advance } = allocate(dues, [{ id: partyId, amount: payment.amount }], { tolerance: halfPaisa })
  const shares: { amount: number; due?: PartyDue }[] = (applied.get(partyId) ?? []).map(({ due, amount }) => ({
    amount,
    due: due.of,
  }))
  if (advance > 0) shares.push({ amount: advance })
  // One record with the key is enough for the check above to know a second press.
  for (const [at, { amount, due }] of shares.entries())
    storeShare(batch, voucher, { ...payment, amount, key: at === 0 ? payment.key : undefined }, due)
  settleBothSides(batch, party, paymentKey({ uid: '', rv, client_id: partyId }))
  addActivity(batch, 'party_receive', `${party.name} RV-${rv} ${shopMoney(batch.tx, payment.amount)}`)
  return { rv, count: shares.length }
}

/** One record and one line for the part of a receipt that goes to a due, or without one into the advance. */
function storeShare(batch: Batch, { rv, party, label }: ReceiptVoucher, share: Payment, due?: PartyDue): void {
  const given = receiptValues(batch, share)
  const { acc, mode } = given
  const values = { ...given, notes: given.notes || label, rv, client_id: party }
  const line = { desc: `${label}: ${due?.label ?? 'advance'}`, mode }
  const onAccount = postings.partyReceipt(acc, party, share.amount)
  if (due?.kind === 'ticket') {
    // Its line goes first: another desk that hears of the payment alone would take it for the ticket's own money.
    postLedgerLine(batch, postings.ticketMoney(acc, share.amount, party), { ...line, src: due.id })
    stampRecord(batch, ticketPayments, { ...values, ticket_id: due.id }, paymentTarget(ticketPayments, share))
  } else if (due?.kind === 'sale') {
    stampRecord(batch, posReceipts, { ...values, pos_id: due.id }, paymentTarget(posReceipts, share))
    postLedgerLine(batch, postings.counterMoney(acc, share.amount, party), { ...line, src: due.id })
  } else if (due?.kind === 'document') {
    // The line is posted first because the record keeps its uid in led_id: withdrawReceipt deletes
    // the line by it, and a statement uses it to leave the line out where the receipt already has
    // a row.
    const posted = postLedgerLine(batch, onAccount, { ...line, grp: 'rvdoc', rcv: true, ref: due.label, src: due.id })
    const link = { apply: 'doc', doc_id: due.id, led_id: posted?.uid } as const
    stampRecord(batch, partyReceipts, { ...values, ...link }, paymentTarget(partyReceipts, share))
  } else {
    // The opening balance and an advance have no record to point at, so apply and the note tell
    // them apart. notes must come after the spread to replace the one in values.
    const apply = due ? 'opening' : 'advance'
    const notes = given.notes || `${label} (${apply})`
    stampRecord(batch, partyReceipts, { ...values, notes, apply }, paymentTarget(partyReceipts, share))
    postLedgerLine(batch, onAccount, line)
  }
}

/** Money on account: it lowers the party's balance and is applied to nothing. */
function receiveClientPayment(tx: Tx, partyId: string, payment: Payment): void {
  const batch = openReceipt(tx)
  if (isRepeated(batch, partyReceipts, payment)) return
  requireAmount(payment)
  const party = requireRecord(tx, parties, partyId)
  const { name } = party
  const values = { ...receiptValues(batch, payment), client_id: partyId }
  // Stored before posting, as the line's mode and note and the posting itself are read back from
  // the record.
  const receipt = stampRecord(batch, partyReceipts, values, paymentTarget(partyReceipts, payment))
  const line = { desc: `Client ${name} payment received`, mode: receipt.mode, ref: receipt.notes }
  postLedgerLine(batch, receiptPosting(receipt), line)
  settleBothSides(batch, party, paymentKey(receipt))
  addActivity(batch, 'client_pay', `${name} +${amountText(payment.amount)}`)
}

/**
 * Serves booking and reversal alike, so both take account, party and amount from the stored record
 * and agree.
 */
const receiptPosting = (receipt: PartyReceipt) =>
  postings.partyReceipt(paymentAccount(receipt), receipt.client_id, receipt.amount_received)

/** The line of a receipt for a document leaves the books, so that the document is owed again; any other is reversed. */
function withdrawReceipt(batch: Batch, receipt: PartyReceipt, desc: string): void {
  // Nothing more happens when softDelete deletes nothing, so a receipt taken back twice is
  // reversed once.
  if (!softDelete(batch, partyReceipts, receipt.uid)) return
  // reverseSideRecord answers whether it dealt with the receipt; only if not is the plain posting
  // reversed.
  if (receipt.led_id) softDelete(batch, ledgerLines, receipt.led_id)
  else if (!reverseSideRecord(batch, receipt, desc))
    postReversal(batch, receipt.uid, receiptPosting(receipt), { desc, src: receipt.src })
}

function reverseClientReceipt(batch: Batch, id: string): void {
  const receipt = findRecord(batch.tx, partyReceipts, id)
  if (!receipt) return
  withdrawReceipt(batch, receipt, `client receipt #${receipt.no} deleted`)
  bringBackParty(batch.tx, receipt.client_id)
  addActivity(batch, 'client_pay_del', `receipt ${receipt.no} reversed`)
}

function reversePurchase(batch: Batch, id: string): void {
  // A purchase that is not found counts as no stock buy and goes to reverseSupplierPurchase.
  const isStockBuy = findRecord(batch.tx, supplierPurchases, id)?.source_type === 'inv'
  if (isStockBuy) reverseStockBuy(batch, id)
  else reverseSupplierPurchase(batch, id)
}

interface KhataSource {
  family: DocFamily
  reverse(batch: Batch, id: string): void
  isSuppliers?: true
}

const clientReceipts: KhataSource = { family: partyReceipts, reverse: reverseClientReceipt }
const ticketMoney: KhataSource = { family: ticketPayments, reverse: reverseTicketPayment }

/**
 * deleteKhataEntry takes the first source whose family prefix begins the id, so a kind of record
 * that is not listed here can't be deleted from a khata row.
 */
const khataSources: KhataSource[] = [
  ticketMoney,
  { family: posReceipts, reverse: reversePosReceipt },
  clientReceipts,
  { family: supplierPayments, reverse: reverseSupplierPayment, isSuppliers: true },
  { family: supplierPurchases, reverse: reversePurchase, isSuppliers: true },
]

/** All records of one receipt voucher have the same. */
const paymentKey = ({ uid, rv, client_id }: { uid: string; rv?: number; client_id?: string }) =>
  rv ? `${client_id}.${rv}` : uid

/** A manual entry is deleted whole. A voucher must be edited itself: its next save would bring the money back. */
function deleteSource(batch: Batch, { family, reverse }: KhataSource, id: string): void {
  // For a record that can't be found the id alone goes on: it has no src, so the source's own
  // reverse runs and decides.
  const record = findRecord<unknown>(batch.tx, family, id) ?? { uid: id }
  const { src = '', notes, package_title } = record as Record<string, string>
  // Three cases by src: without one the record stands alone and is reversed; with the prefix of a
  // manual entry the whole entry goes; any other is refused.
  if (!src) {
    reverse(batch, id)
    // For a share of a receipt voucher the key is that of the whole voucher, such as p1.12 for
    // party p1 and RV-12, so deleting one share already corrects the set-off of all.
    correctEntry(batch, setOffBy(paymentKey(record)))
  } else if (!src.startsWith(manualPrefix)) refuse('Yeh entry ek voucher ki hai — voucher khol kar badlein.')
  else {
    correctEntry(batch, src)
    addActivity(batch, 'ledger_del', package_title ?? notes)
  }
}

const deleteTicketPayment = (tx: Tx, id: string) => deleteSource(openBatch(tx, 'tickets:d'), ticketMoney, id)
const deleteClientReceipt = (tx: Tx, id: string) =>
  deleteSource(openBatch(tx, 'clients:d', 'tickets:d'), clientReceipts, id)

/** Reverses all the records behind a row of a khata. */
function deleteKhataEntry(tx: Tx, ids: readonly string[]): void {
  for (const id of ids) {
    const source =
      khataSources.find(({ family }) => id.startsWith(family.prefix)) ?? refuse('Yeh entry yahan se delete nahi hoti.')
    // The rights asked for depend on the source, so each id opens a batch of its own.
    const batch = source.isSuppliers ? openBatch(tx, 'tickets:d', 'suppliers:d') : openBatch(tx, 'tickets:d')
    deleteSource(batch, source, id)
  }
}

export const receiptOperations = {
  writes: { receivePartyPayment, receiveClientPayment, deleteTicketPayment, deleteClientReceipt, deleteKhataEntry },
}
