import { isLive } from '../../../../core/database/documents/docFamily.ts'
import { Refusal } from '../../../../core/database/refusal.ts'
import type { Tx } from '../../../../core/database/Tx.ts'
import { type Batch, batchBy } from '../posting/batch.ts'
import { followsDocument, ledgerLines, postingOf, unpostedBook } from '../posting/ledgerLine.ts'
import type { Posting } from '../posting/postings.ts'
import { findRecord, recordsWhere, sumsIn } from '../posting/record.ts'
import { entryVouchers, pairRows } from '../vouchers/entryVoucher.ts'
import { postVoucher } from '../vouchers/voucherPosting.ts'
import { documentKindOf, findDocument } from './documentFamilies.ts'
import { postDocumentLines, unpostLine } from './documentPosting.ts'
import { documentPostings } from './lineDocument.ts'

/**
 * When two devices save the same document or entry voucher before they sync, they end up with one record but with the
 * lines of both saves. The record holds: its lines are brought back in step with it.
 */
export function repostAfterPull(tx: Tx): void {
  const batch = batchBy(tx, 'System')
  for (const id of new Set([...sumsIn(tx, unpostedBook).keys()].map((key) => key.split(' ')[0]))) {
    const stored = tx.getDoc((documentKindOf(id)?.family ?? entryVouchers).collection, id)
    // Nobody has edited it, so the rest of its first save is still on its way.
    if (!stored || (isLive(stored) && !stored.data.updated_at)) continue
    try {
      repost(batch, id)
    } catch (error) {
      // A voucher whose account was deleted meanwhile cannot be posted; that must not stop the sync.
      if (!(error instanceof Refusal)) throw error
    }
  }
}

function repost(batch: Batch, id: string): void {
  const [document, voucher] = [findDocument(batch.tx, id), findRecord(batch.tx, entryVouchers, id)]
  if (document) postDocumentLines(batch, document, keepOnly(batch, id, documentPostings(document)))
  else if (voucher) postVoucher(batch, voucher, keepOnly(batch, id, pairRows(voucher.rows)))
  else keepOnly(batch, id, [])
}

const isSame = (a: Posting, b: Posting) => a.debit === b.debit && a.credit === b.credit && a.amount === b.amount

/** Deletes the lines that are not wanted and gives the postings that have none. Of equal lines all devices keep the same. */
function keepOnly<P extends Posting>(batch: Batch, id: string, wanted: P[]): P[] {
  const missing = [...wanted]
  const lines = recordsWhere(batch.tx, ledgerLines, 'src', id).filter(followsDocument)
  for (const line of lines.sort((a, b) => (a.uid > b.uid ? -1 : 1))) {
    const at = missing.findIndex((posting) => isSame(posting, postingOf(line)))
    if (at < 0) unpostLine(batch, line)
    else missing.splice(at, 1)
  }
  return missing
}
