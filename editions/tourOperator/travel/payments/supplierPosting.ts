/*
 * Stores and withdraws supplier purchases and payments together with their ledger lines, and keeps
 * the purchase behind a group or ticket equal to its cost. A posting is never edited: a change
 * reverses the old one and posts anew. Records and lines go through the same batch, and whatever
 * can reopen a deleted supplier's account ends with bringBackSupplier. That call must come after
 * the postings, since it judges by what remains payable.
 */
import { restoreDoc } from '#core/database/documents/familyDocs.ts'
import type { Tx } from '#core/database/Tx.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { findRecord, recordsWhere } from '../../access/record.ts'
import {
  purchasePosting,
  remainingPayable,
  type SupplierPayment,
  type SupplierPurchase,
  supplierName,
  supplierPayments,
  supplierPurchases,
  suppliers,
} from '../../parties/supplier.ts'
import { accountForMode, paymentAccount } from '../../posting/accounts.ts'
import { type Batch, overwriteRecord, softDelete, stampRecord } from '../../posting/batch.ts'
import { type PlannedLine, postLedgerLine, postRecordLine, postReversal } from '../../posting/ledgerLine.ts'
import { type Payment, paymentTarget } from '../../posting/payment.ts'
import { postings } from '../../posting/postings.ts'
import { nextPaymentNo } from './documentNumbers.ts'
import { reverseSideRecord } from './sideRecords.ts'

/** A supplier who was deleted with a settled account, and whose account is open again. */
export function bringBackSupplier(tx: Tx, id: string): void {
  // The absolute value makes an overpaid account count as open too, not just one that still owes.
  if (!findRecord(tx, suppliers, id) && isDue(Math.abs(remainingPayable(tx, id)))) restoreDoc(tx, suppliers, id)
}

/**
 * Takes its figures from purchasePosting, which the reversals use as well, so both sides of a
 * correction match.
 */
export function purchaseLine({ tx }: Batch, purchase: SupplierPurchase): PlannedLine {
  const what = purchase.source_type === 'opening' ? 'opening payable' : `purchase: ${purchase.package_title}`
  return { ...purchasePosting(purchase), desc: `Supplier ${supplierName(tx, purchase.supplier_id)} ${what}` }
}

/** Deletes a purchase and reverses its posting. */
export function withdrawPurchase(batch: Batch, purchase: SupplierPurchase, desc: string): void {
  // The order of the conditions matters. Nothing is reversed unless softDelete reports success,
  // and the purchase's own posting is reversed only if reverseSideRecord found no document line to
  // reverse. Doing both would take the amount back twice.
  if (softDelete(batch, supplierPurchases, purchase.uid) && !reverseSideRecord(batch, purchase, desc))
    postReversal(batch, purchase.uid, purchasePosting(purchase), { desc, src: purchase.src })
  bringBackSupplier(batch.tx, purchase.supplier_id)
}

/**
 * Serves both storing and withdrawing, so a reversal is built from the same supplier, account and
 * amount as the posting.
 */
const paymentPosting = (payment: SupplierPayment) =>
  postings.supplierPayment(payment.supplier_id, paymentAccount(payment), payment.amount_paid)

/**
 * Follows the same steps as withdrawPurchase: delete, reverse one line, then look at the
 * supplier's account.
 */
export function withdrawSupplierPayment(batch: Batch, payment: SupplierPayment, desc: string): void {
  if (softDelete(batch, supplierPayments, payment.uid) && !reverseSideRecord(batch, payment, desc))
    postReversal(batch, payment.uid, paymentPosting(payment), { desc, src: payment.src })
  bringBackSupplier(batch.tx, payment.supplier_id)
}

export interface Payout extends Payment {
  /** today when left out */
  date?: string
}

export function storeSupplierPayment(
  batch: Batch,
  supplierId: string,
  payout: Payout,
  line: { desc: string; ref?: string; dt?: string },
): SupplierPayment {
  // Only a missing mode becomes Cash. An empty account falls back to the one that belongs to the
  // mode.
  const { amount, mode = 'Cash', notes = '', account, date } = payout
  const values = {
    supplier_id: supplierId,
    purchase_id: '',
    amount_paid: amount,
    payment_date: date || batch.today,
    paid_by: batch.user,
    notes: notes.trim(),
    mode,
    pay_acc: account || accountForMode(mode),
    pv: nextPaymentNo(batch.tx),
  }
  const payment = stampRecord(batch, supplierPayments, values, paymentTarget(supplierPayments, payout))
  // Posts from the stored payment, not from the payout, so the defaults filled in above reach the
  // ledger. A dt in line takes precedence over the payout's date, while mode cannot be overridden
  // by line.
  postLedgerLine(batch, paymentPosting(payment), { dt: date, ...line, mode })
  return payment
}

/** A group or ticket, which has at most one purchase: its cost. */
interface CostSource {
  uid: string
  no: number
  supplier_id: string
  posting_date: string
}

type SourceKind = 'group' | 'ticket'

const purchasesOf = ({ tx }: Batch, { uid }: CostSource) => recordsWhere(tx, supplierPurchases, 'source_id', uid)

/**
 * Withdraws every purchase of the source unless the caller passes a list; syncAutoPurchase passes
 * just the surplus ones.
 */
export function removeAutoPurchase(
  batch: Batch,
  kind: SourceKind,
  source: CostSource,
  purchases = purchasesOf(batch, source),
): void {
  for (const purchase of purchases) withdrawPurchase(batch, purchase, `${kind} #${source.no} cost removed`)
}

/** Keeps the purchase of a group or ticket in step with its supplier and cost. A deleted supplier is owed nothing new. */
export function syncAutoPurchase(
  batch: Batch,
  kind: SourceKind,
  source: CostSource,
  { title, details, cost }: { title: string; details: string; cost: number },
): void {
  const { supplier_id } = source
  const purchases = purchasesOf(batch, source)
  // A deleted supplier still counts as known while a purchase of this source names him, so saving
  // an old ticket again does not drop its cost. A source without such a purchase gets none for
  // him.
  const isKnown =
    findRecord(batch.tx, suppliers, supplier_id) || purchases.some((one) => one.supplier_id === supplier_id)
  const isOwed = isKnown && cost > 0
  // Two devices may each have made one before they synced.
  removeAutoPurchase(batch, kind, source, purchases.slice(isOwed ? 1 : 0))
  // By now the surplus is withdrawn. Of two purchases, the first stays when a cost is owed; with a
  // cost of 0 both are gone and nothing is left to do.
  if (!isOwed) return

  const texts = { package_title: title, details, purchase_date: source.posting_date || batch.today }
  const values = { ...texts, supplier_id, cost_amount: cost }
  const stored = purchases.at(0)
  if (!stored) {
    const purchase = stampRecord(batch, supplierPurchases, { ...values, source_type: kind, source_id: source.uid })
    postRecordLine(batch, purchase.uid, purchaseLine(batch, purchase))
  } else if (stored.supplier_id === supplier_id && stored.cost_amount === cost) {
    // Supplier and cost are unchanged, so the ledger line still holds and just the texts and the
    // date are written.
    stampRecord(batch, supplierPurchases, texts, stored.uid)
  } else {
    // Built from the old supplier and cost, before the record is overwritten. When a cost goes
    // from 5000 to 6000, 5000 is reversed and 6000 posted.
    postReversal(batch, stored.uid, purchasePosting(stored), { desc: `${kind} #${source.no} cost changed` })
    const purchase = overwriteRecord(batch, supplierPurchases, values, stored.uid)
    postRecordLine(batch, purchase.uid, purchaseLine(batch, purchase))
    // A change of supplier moves both accounts, the one that loses the purchase and the one that
    // gains it.
    for (const id of [stored.supplier_id, supplier_id]) bringBackSupplier(batch.tx, id)
  }
}
