import type { DocOf } from '#core/database/documents/docFamily.ts'
import { listsWithIds } from '#core/database/documents/listItems.ts'
import { refuseOverNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { recordIsGone, requireRecord } from '../../access/record.ts'
import { partyOfBill, refuseMoneyOfNobody } from '../../parties/party.ts'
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
import { bringBackParty } from '../payments/partyBalance.ts'
import { bringBackSupplier } from '../payments/supplierPosting.ts'
import {
  type DocumentPrefix,
  documentKindOf,
  documentKinds,
  nextDocumentNo,
  nextDocumentSeq,
} from './documentFamilies.ts'
import {
  type DocumentReceipt,
  keepReceipts,
  postDocumentLines,
  postDocumentReceipt,
  repostDocument,
  sendTogether,
  unpostDocument,
} from './documentPosting.ts'
import {
  type DocumentValues,
  documentBuyTotal,
  documentNumber,
  documentReceivedTotal,
  documentSellTotal,
  isPosted,
  isRefundDocument,
  type LineDocument,
} from './lineDocument.ts'
import { seatsLeft } from './seatSales.ts'

/** The kind of a document and what its form gives of it. Keys that are left out keep their stored values. */
export type DocumentDraft = {
  [P in DocumentPrefix]: { prefix: P; values: Draft<DocOf<(typeof documentKinds)[P]['family']>> }
}[DocumentPrefix]

/** What was paid beyond the price of a document that is in no khata. */
const moneyOfNobody = (tx: Tx, document: LineDocument): number =>
  partyOfBill(tx, document.customer_id)
    ? 0
    : Math.max(0, documentReceivedTotal(tx, document) - (isPosted(document) ? documentSellTotal(document) : 0))

/** A deleted customer or supplier whose khata is open again. */
function bringBackKhatas(tx: Tx, { customer_id, lines }: LineDocument): void {
  bringBackParty(tx, customer_id)
  for (const { sup } of lines) bringBackSupplier(tx, sup)
}

/** Posts a document that has been stored, with the money taken for it; after an edit `before` is what it was. */
export function postDocument(
  batch: Batch,
  document: LineDocument,
  before?: LineDocument,
  receipt?: DocumentReceipt,
): void {
  const { tx } = batch
  if (before) {
    const settled = `${shopMoney(tx, documentReceivedTotal(tx, before))} ${isRefundDocument(before) ? 'diye ja' : 'mil'} chuke hain`
    refuseMoneyOfNobody(moneyOfNobody(tx, before), moneyOfNobody(tx, document), settled)
    repostDocument(batch, document)
  } else postDocumentLines(batch, document)
  if (receipt) postDocumentReceipt(batch, document, receipt)
  for (const one of before ? [before, document] : [document]) bringBackKhatas(tx, one)
}

/** Numbers, stores and posts a document, for an operation that has checked the right itself. */
export function storeDocument(batch: Batch, draft: DocumentDraft, as: SaveAs, receipt?: DocumentReceipt): LineDocument {
  const { tx } = batch
  const { prefix } = draft
  const { family } = documentKinds[prefix]
  const stored = typeof as === 'string' && as !== '' ? requireRecord<DocumentValues>(tx, family, as) : undefined
  const values: Draft<DocumentValues> = draft.values
  const lines = values.lines ?? stored?.lines ?? []
  const computed = {
    date: (values.date ?? stored?.date) || batch.today,
    seq: stored?.seq ?? nextDocumentSeq(tx, prefix, values.type),
    doc_no: values.doc_no || stored?.doc_no || nextDocumentNo(tx, prefix, values.type),
    total_buy: documentBuyTotal({ lines }),
    total_sell: documentSellTotal({ lines }),
  }
  const seatsBefore = stored ? seatsLeft(tx, stored.uid) : 0
  const lists = listsWithIds(tx, family, stored?.uid, values)
  const document = stampRecord<DocumentValues>(batch, family, { ...values, ...lists, ...computed }, as)
  // A block that was oversold before can still be corrected.
  if (seatsLeft(tx, document.uid) < Math.min(0, seatsBefore)) refuse('Is block mein itni seats nahi hain.')
  postDocument(batch, document, stored, receipt)
  addActivity(batch, prefix + (stored ? 'update' : 'add'), document.doc_no)
  return document
}

/** A form gives the document as it has `seen` it. */
function saveDocument(
  tx: Tx,
  draft: DocumentDraft,
  as: SaveAs = '',
  receipt?: DocumentReceipt,
  seen?: LineDocument,
): string {
  const { family, module } = documentKinds[draft.prefix]
  const { batch, stored, repeated } = openSave<DocumentValues>(tx, family, as, module)
  if (stored) refuseOverNewer<object>(stored, draft.values, seen)
  return repeated ?? storeDocument(batch, draft, as, receipt).uid
}

const requireKind = (id: string) => documentKindOf(id) ?? refuse(recordIsGone)

function receiveDocumentPayment(tx: Tx, id: string, receipt: DocumentReceipt): void {
  const { family, module } = requireKind(id)
  const batch = openBatch(tx, `${module}:c`, `${module}:e`, 'ledger:c')
  if (!(receipt.amount > 0)) refuse('Amount likhein.')
  const document = requireRecord(tx, family, id)
  postDocumentReceipt(batch, document, receipt)
  addActivity(batch, 'doc_receive', `${documentNumber(document)} ${amountText(receipt.amount)}`)
}

/** Everything that the document has posted goes with it, also the money taken on it. What came by a receipt voucher is an advance. */
function deleteDocument(tx: Tx, id: string): void {
  const { family, module } = requireKind(id)
  const batch = openBatch(tx, `${module}:d`)
  const document = softDelete(batch, family, id)
  if (!document) return
  sendTogether(batch, id)
  keepReceipts(batch, id, () => true)
  unpostDocument(batch, id, true)
  bringBackKhatas(tx, document)
  addActivity(
    batch,
    module === 'vouchers' ? 'voucher_del' : 'doc_del',
    `${documentNumber(document)} (postings removed)`,
  )
}

export const documentOperations = { writes: { saveDocument, receiveDocumentPayment, deleteDocument } }
