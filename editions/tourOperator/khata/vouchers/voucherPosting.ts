import { recordsWhere } from '../../access/record.ts'
import { parties, partyReceipts } from '../../parties/party.ts'
import { supplierPayments, supplierPurchases, suppliers } from '../../parties/supplier.ts'
import { accounts } from '../../posting/accounts.ts'
import { type Batch, stampRecord } from '../../posting/batch.ts'
import { type LineDetails, ledgerLines, manualPrefix, postLedgerLine } from '../../posting/ledgerLine.ts'
import type { Posting } from '../../posting/postings.ts'
import { sendTogether, sideRecordId, unpostDocument } from '../../travel/lineDocuments/documentPosting.ts'
import { bringBackParty } from '../../travel/payments/partyBalance.ts'
import { bringBackSupplier } from '../../travel/payments/supplierPosting.ts'
import { type EntryVoucher, pairRows } from './entryVoucher.ts'

/**
 * A line entered by hand. The statements of suppliers and parties are made from payment and purchase records, so a line
 * that touches one of them gets such a record too. It keeps the line's other account, for the day it is reversed.
 */
export function postVoucherLine(batch: Batch, posting: Posting, details: LineDetails, recordId = ''): void {
  sendTogether(batch, details.src ?? '')
  const line = postLedgerLine(batch, posting, details, recordId)
  if (!line) return
  const { dr, cr, pd, pc, amount, mode, src } = line
  const [date, notes] = [line.dt.slice(0, 10), `${line.ref} ${line.desc}`.trim()]
  const payment = { payment_date: date, notes, mode, src }
  if (dr === accounts.payables && pd.startsWith(suppliers.prefix)) {
    const values = {
      ...payment,
      supplier_id: pd,
      purchase_id: '',
      amount_paid: amount,
      paid_by: batch.user,
      pay_acc: cr,
    }
    stampRecord(batch, supplierPayments, values, { newId: sideRecordId(supplierPayments, line) })
  }
  if (cr === accounts.payables && pc.startsWith(suppliers.prefix)) {
    const values = {
      supplier_id: pc,
      package_title: notes,
      details: 'Entry voucher / ledger',
      cost_amount: amount,
      purchase_date: date,
      source_type: 'ev',
      acc: dr,
      src,
    } as const
    stampRecord(batch, supplierPurchases, values, { newId: sideRecordId(supplierPurchases, line) })
  }
  if (cr === accounts.receivables && pc.startsWith(parties.prefix)) {
    const values = { ...payment, client_id: pc, amount_received: amount, received_by: batch.user, acc: dr }
    stampRecord(batch, partyReceipts, values, { newId: sideRecordId(partyReceipts, line) })
  }
}

export function postVoucher(batch: Batch, voucher: EntryVoucher, planned = pairRows(voucher.rows)): void {
  const { uid, doc_no, type, date, narration } = voucher
  const mode = type.startsWith('B') ? 'Bank Transfer' : 'Cash'
  for (const posting of planned) {
    const desc = [doc_no, posting.desc || narration].filter(Boolean).join(': ')
    postVoucherLine(batch, posting, { desc, dt: date, mode, ref: doc_no, src: uid })
  }
}

/** The key of the entry in which a payment, voucher or entry has set off both sides of a khata. It goes with it. */
export const setOffBy = (id: string): string => manualPrefix + id

/**
 * Takes out what an entry voucher or manual entry has posted and set off; `repost` posts it anew. Whoever was deleted with a
 * settled khata is there again when that opens it.
 */
export function correctEntry(batch: Batch, src: string, repost = () => {}): void {
  const { tx } = batch
  const lines = [src, setOffBy(src)].flatMap((id) => recordsWhere(tx, ledgerLines, 'src', id))
  for (const id of new Set(lines.map((line) => line.src))) unpostDocument(batch, id, true)
  repost()
  for (const id of lines.flatMap(({ pd, pc }) => [pd, pc]))
    if (id.startsWith(parties.prefix)) bringBackParty(tx, id)
    else if (id) bringBackSupplier(tx, id)
}
