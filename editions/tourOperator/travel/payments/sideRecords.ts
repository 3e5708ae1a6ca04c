import { findRecord } from '../../access/record.ts'
import type { Batch } from '../../posting/batch.ts'
import { ledgerLines, postingOf, postReversal } from '../../posting/ledgerLine.ts'
import { removeSideRecords } from '../lineDocuments/documentPosting.ts'

/**
 * A purchase, payment or receipt that only repeats a line of a document, entry voucher or manual entry is taken back by
 * reversing that very line, once, even when it stands in two khatas. The reversal belongs to the line's document, so a
 * new save or the deletion of the document removes both. False for a record that repeats no line.
 */
export function reverseSideRecord(batch: Batch, record: { uid: string; src: string }, desc: string): boolean {
  const key = record.uid.slice(record.uid.indexOf('_') + 1)
  const line = record.src ? findRecord(batch.tx, ledgerLines, ledgerLines.keyOf(key)) : undefined
  if (!line) return false
  removeSideRecords(batch, line)
  postReversal(batch, key, postingOf(line), { desc, src: line.src })
  return true
}
