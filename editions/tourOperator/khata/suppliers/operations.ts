import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { halfPaisa, isDue, showsAsZero } from '#core/formats/tolerances.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { findRecord, recordsWhere, requireRecord } from '../../access/record.ts'
import { refuseNamesake } from '../../parties/namesakes.ts'
import { type Party, parties } from '../../parties/party.ts'
import {
  openingAgainstCapital,
  remainingPayable,
  type Supplier,
  supplierPayments,
  supplierPurchases,
  suppliers,
} from '../../parties/supplier.ts'
import { accountKey, accounts } from '../../posting/accounts.ts'
import {
  addActivity,
  type Batch,
  type Draft,
  openBatch,
  openSave,
  type SaveAs,
  softDelete,
  stampRecord,
} from '../../posting/batch.ts'
import { postRecordLine } from '../../posting/ledgerLine.ts'
import { isRepeated, requireAmount } from '../../posting/payment.ts'
import { posting } from '../../posting/postings.ts'
import { refundsOf } from '../../travel/payments/openDues.ts'
import { partyBalanceOf } from '../../travel/payments/partyBalance.ts'
import {
  type Payout,
  purchaseLine,
  storeSupplierPayment,
  withdrawPurchase,
  withdrawSupplierPayment,
} from '../../travel/payments/supplierPosting.ts'
import { correctEntry, postVoucherLine, setOffBy } from '../vouchers/voucherPosting.ts'

type SupplierDraft = Omit<Draft<Supplier>, 'cli_link'>

/** Keys that are left out keep their stored values, the opening payable too. */
function saveSupplier(tx: Tx, values: SupplierDraft, as: SaveAs = ''): string {
  const { batch, stored, repeated } = openSave(tx, suppliers, as, 'suppliers')
  if (repeated) return repeated
  if ((values.opening_payable ?? 0) < 0) refuse('Opening payable 0 se kam nahi ho sakta.')
  const supplier = stampRecord(batch, suppliers, values, as)
  if (!supplier.name.trim()) refuse('Naam zaroori hai.')
  refuseNamesake(tx, suppliers, supplier, stored)
  if (values.opening_payable !== undefined) syncOpeningPurchase(batch, supplier)
  addActivity(batch, 'supplier_save', supplier.name)
  return supplier.uid
}

/** Keeps one purchase of the opening payable's amount, and none for 0. Two devices may each have made one. */
export function syncOpeningPurchase(batch: Batch, { uid, name, opening_payable }: Supplier): void {
  const old = recordsWhere(batch.tx, supplierPurchases, 'supplier_id', uid).filter(
    ({ source_type }) => source_type === 'opening',
  )
  const kept = old.find(({ cost_amount }) => Math.abs(opening_payable - cost_amount) <= halfPaisa)
  for (const purchase of old) if (purchase !== kept) withdrawPurchase(batch, purchase, `opening payable ${name} edited`)
  if (kept || opening_payable <= 0) return
  const purchase = stampRecord(batch, supplierPurchases, {
    supplier_id: uid,
    package_title: 'Opening Payable',
    details: 'Total payable at account opening',
    cost_amount: opening_payable,
    purchase_date: batch.today,
    source_type: 'opening',
    v: openingAgainstCapital,
  })
  postRecordLine(batch, purchase.uid, purchaseLine(batch, purchase))
}

/** Gives the payment's id. The khata and the payments desk go by the rights of the tickets. */
export function paySupplier(tx: Tx, supplierId: string, payout: Payout): string {
  const batch = openBatch(tx, 'suppliers:c', 'suppliers:e', 'tickets:e', 'quick:c')
  if (payout.key && isRepeated(batch, supplierPayments, payout)) return supplierPayments.keyOf(payout.key)
  requireAmount(payout)
  const { name, cli_link } = requireRecord(tx, suppliers, supplierId)
  const inAdvance = payout.amount - Math.max(0, remainingPayable(tx, supplierId))
  const line = { desc: `Supplier ${name} ko payment`, ref: payout.notes?.trim() }
  const payment = storeSupplierPayment(batch, supplierId, payout, line)
  const party = findRecord(tx, parties, cli_link)
  if (party) settleBothSides(batch, party, payment.uid, inAdvance)
  addActivity(batch, 'supplier_pay', `${name} ${shopMoney(batch.tx, payout.amount)}`)
  return payment.uid
}

/**
 * Who is client and supplier has one khata: once that is settled, what is open on one side has paid for the other. What he was
 * paid `inAdvance` as a supplier is no advance when it is no more than he is to get back on credit notes. `by` is the key of what
 * has settled it.
 */
export function settleBothSides(batch: Batch, party: Party, by: string, inAdvance = 0): void {
  const { tx } = batch
  const supplier = findRecord(tx, suppliers, party.sup_link)
  if (!supplier) return
  const isSettled = showsAsZero(partyBalanceOf(tx, party))
  const isRefund = inAdvance > 0 && !isDue(inAdvance - refundsOf(tx, party))
  const owes = isSettled ? partyBalanceOf(tx, party, true) : isRefund ? -inAdvance : 0
  if (showsAsZero(owes)) return
  const [debit, credit] = [accountKey(accounts.payables, supplier.uid), accountKey(accounts.receivables, party.uid)]
  const details = { desc: 'Client aur supplier ka hisab barabar', mode: 'Khata', src: setOffBy(by) }
  postVoucherLine(batch, posting(debit, credit, owes), details, by)
}

export function reverseSupplierPurchase(batch: Batch, id: string): void {
  const purchase = findRecord(batch.tx, supplierPurchases, id)
  if (!purchase) return
  withdrawPurchase(batch, purchase, `supplier buy #${purchase.no} deleted`)
  if (purchase.source_type === 'opening' && findRecord(batch.tx, suppliers, purchase.supplier_id))
    stampRecord(batch, suppliers, { opening_payable: 0 }, purchase.supplier_id)
  addActivity(batch, 'sup_buy_del', `buy ${purchase.no} reversed`)
}

export function reverseSupplierPayment(batch: Batch, id: string): void {
  const payment = findRecord(batch.tx, supplierPayments, id)
  if (!payment) return
  withdrawSupplierPayment(batch, payment, `supplier payment #${payment.no} deleted`)
  addActivity(batch, 'sup_pay_del', `payment ${payment.no} reversed`)
}

/** Nobody goes with money in his khata. What was bought from him and what he was paid stays in the books. */
export function removeSupplier(batch: Batch, id: string): void {
  const supplier = softDelete(batch, suppliers, id)
  if (!supplier) return
  if (isDue(Math.abs(remainingPayable(batch.tx, id)))) refuse('Pehle khata clear karein')
  addActivity(batch, 'supplier_del', supplier.name)
}

const deleteSupplier = (tx: Tx, id: string) => removeSupplier(openBatch(tx, 'suppliers:d'), id)

function deleteSupplierPayment(tx: Tx, id: string): void {
  const batch = openBatch(tx, 'suppliers:d', 'tickets:d')
  reverseSupplierPayment(batch, id)
  correctEntry(batch, setOffBy(id))
}

export const supplierOperations = {
  writes: { saveSupplier, paySupplier, deleteSupplier, deleteSupplierPayment },
}
