import { onlyOnce } from '#core/database/outbox.ts'
import { refuse } from '#core/database/refusal.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { recordsWhere } from '../../access/record.ts'
import { partyReceipts } from '../../parties/party.ts'
import { supplierName, supplierPayments, supplierPurchases } from '../../parties/supplier.ts'
import { accountKey, accounts, modeForAccount } from '../../posting/accounts.ts'
import { type Batch, softDelete, stampRecord } from '../../posting/batch.ts'
import {
  type LedgerLine,
  ledgerLines,
  lineKey,
  postingOf,
  postLedgerLine,
  replaceLine,
} from '../../posting/ledgerLine.ts'
import { postings } from '../../posting/postings.ts'
import {
  type DocumentPosting,
  directionOf,
  documentDate,
  documentLeadPax,
  documentNumber,
  documentPostings,
  documentReceivedTotal,
  documentSellTotal,
  isRefundDocument,
  type LineDocument,
} from './lineDocument.ts'

/** The records that repeat a ledger line for the statement of a supplier or a party. */
const sideFamilies = [supplierPurchases, supplierPayments, partyReceipts] as const

/** A side record shares its line's key, so that it is found from the line. */
export const sideRecordId = (family: { keyOf(owner: string): string }, line: LedgerLine): string =>
  family.keyOf(lineKey(line))

export function removeSideRecords(batch: Batch, line: LedgerLine): void {
  for (const family of sideFamilies) softDelete<unknown>(batch, family, sideRecordId(family, line))
}

/** Takes a line out of the books, together with the records that stand for it in statements. */
export function unpostLine(batch: Batch, line: LedgerLine): void {
  softDelete(batch, ledgerLines, line.uid)
  removeSideRecords(batch, line)
  if (!line.rcv) return
  for (const receipt of recordsWhere(batch.tx, partyReceipts, 'doc_id', line.src))
    if (receipt.led_id === line.uid) softDelete(batch, partyReceipts, receipt.uid)
}

/** For all that a record posts or takes out: who hears of a line also hears of the records that stand for it. */
export const sendTogether = ({ tx }: Batch, id: string): void => onlyOnce(tx, { uid: id }, '', 0, tx.newUid())

/** Takes out what a document, entry voucher or manual entry has posted. Money received goes only with `everything`. */
export function unpostDocument(batch: Batch, id: string, everything: boolean): void {
  sendTogether(batch, id)
  for (const line of recordsWhere(batch.tx, ledgerLines, 'src', id))
    if (everything || !line.rcv) unpostLine(batch, line)
}

/** After an edit. */
export function repostDocument(batch: Batch, document: LineDocument): void {
  unpostDocument(batch, document.uid, false)
  moveDocumentMoney(batch, document)
  postDocumentLines(batch, document)
}

const moneyLines = ({ tx }: Batch, document: string) =>
  recordsWhere(tx, ledgerLines, 'src', document).filter(({ rcv }) => rcv)

/** A share of a party's own receipt voucher stays with that party. Gives the money taken on the document itself. */
export function keepReceipts(batch: Batch, document: string, leaves: (line: LedgerLine) => boolean): LedgerLine[] {
  const receipts = recordsWhere(batch.tx, partyReceipts, 'doc_id', document)
  return moneyLines(batch, document)
    .filter(leaves)
    .filter((line) => {
      const receipt = receipts.find(({ led_id }) => led_id === line.uid)
      if (!receipt) return true
      stampRecord(batch, partyReceipts, { apply: 'advance', doc_id: '', led_id: '' }, receipt.uid)
      const label = line.desc.slice(0, line.desc.length - line.ref.length)
      replaceLine(batch, line, { ...postingOf(line), desc: `${label}advance` })
      return false
    })
}

/** For a document that may have another customer now: money taken on the document itself goes with it. */
export function moveDocumentMoney(batch: Batch, { uid, customer_id }: LineDocument): void {
  for (const line of keepReceipts(batch, uid, ({ pd, pc }) => (pd || pc) !== customer_id)) {
    const { ref, src, desc, amount } = line
    const [debit, credit] = [line.dr, line.cr].map((code) =>
      code === accounts.receivables ? accountKey(code, customer_id) : code,
    )
    replaceLine(batch, line, { debit, credit, amount, ref, src, desc, rcv: true })
  }
}

/** Posts a stored document's revenue and cost. After an edit, unpost it first. */
export function postDocumentLines(batch: Batch, document: LineDocument, planned = documentPostings(document)): void {
  sendTogether(batch, document.uid)
  const number = documentNumber(document)
  const subject = [number, documentLeadPax(document)].filter(Boolean).join(' — ')
  const date = documentDate(document)
  for (const posting of planned) {
    const desc = describe(batch, document, posting) + subject
    const line = postLedgerLine(batch, posting, { desc, dt: date, ref: number, src: document.uid })
    if (!line || !posting.supplier) continue
    const items = posting.lines.map((item) => item.desc).filter(Boolean)
    const purchase = {
      supplier_id: posting.supplier,
      package_title: `${number} ${items.slice(0, 3).join(', ')}`.trim(),
      details: subject,
      cost_amount: directionOf(document) * posting.amount,
      purchase_date: date || batch.today,
      source_type: 'doc',
      source_id: `${document.uid}|${posting.supplier}`,
      src: document.uid,
    } as const
    stampRecord(batch, supplierPurchases, purchase, { newId: sideRecordId(supplierPurchases, line) })
  }
}

function describe({ tx }: Batch, document: LineDocument, { supplier }: DocumentPosting): string {
  if (supplier === undefined) return isRefundDocument(document) ? 'Refund: ' : 'Sale: '
  const name = supplierName(tx, supplier) || 'Supplier'
  return isRefundDocument(document) ? `Refund from ${name}: ` : `${name} cost: `
}

/** Money that changes hands for a document; on a refund it is paid back. */
export interface DocumentReceipt {
  amount: number
  /** a cash or bank account */
  account: string
  note?: string
}

export function postDocumentReceipt(batch: Batch, document: LineDocument, receipt: DocumentReceipt): void {
  const { amount, account, note } = receipt
  const [number, total] = [documentNumber(document), documentSellTotal(document)]
  // one without a price yet takes any advance
  if (total > 0 && isDue(documentReceivedTotal(batch.tx, document) + amount - total))
    refuse(`${isRefundDocument(document) ? 'Refund' : 'Received'} amount total se zyada hai.`)
  const signed = directionOf(document) * Math.max(0, amount)
  postLedgerLine(batch, postings.partyReceipt(account, document.customer_id, signed), {
    desc: `${isRefundDocument(document) ? 'Paid back' : 'Received'}: ${number}${note ? ` • ${note}` : ''}`,
    mode: modeForAccount(account),
    ref: number,
    src: document.uid,
    rcv: true,
  })
}
