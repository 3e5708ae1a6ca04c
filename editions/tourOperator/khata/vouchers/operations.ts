/*
 * Enters and removes postings made by hand, as whole vouchers or single entries, and also deletes
 * single receipt lines. Each write opens a batch under a ledger right, and the saving ones check
 * their input before they store or post. Posting is left to `postVoucher` and `postVoucherLine`,
 * taking back to `correctEntry`. An activity is noted once the work is done.
 */
import { refuseOverNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { findRecord } from '../../access/record.ts'
import { isAccountKey } from '../../parties/accountOptions.ts'
import { parties } from '../../parties/party.ts'
import { suppliers } from '../../parties/supplier.ts'
import { splitAccountKey } from '../../posting/accounts.ts'
import {
  addActivity,
  type Batch,
  openBatch,
  openSave,
  overwriteRecord,
  type SaveAs,
  softDelete,
  stampRecord,
} from '../../posting/batch.ts'
import { isManualEntry, ledgerLines, manualPrefix } from '../../posting/ledgerLine.ts'
import type { Posting } from '../../posting/postings.ts'
import { unpostLine } from '../../travel/lineDocuments/documentPosting.ts'
import { bringBackParty } from '../../travel/payments/partyBalance.ts'
import { settleBothSides } from '../suppliers/operations.ts'
import { type EntryVoucher, entryVouchers, nextVoucherNumber } from './entryVoucher.ts'
import { correctEntry, postVoucher, postVoucherLine } from './voucherPosting.ts'

const noAccount = 'Account select karein'

type JournalEntry = Pick<EntryVoucher, 'type' | 'rows'> &
  Partial<Pick<EntryVoucher, 'date' | 'manual_no' | 'narration'>>

/** A form gives the voucher as it has `seen` it. */
function saveJournal(tx: Tx, entry: JournalEntry, as: SaveAs = '', seen?: EntryVoucher): string {
  // `repeated` is the result of a save that has already gone through; returning it here keeps the
  // voucher from being stored twice.
  const { batch, stored, repeated } = openSave(tx, entryVouchers, as, 'ledger')
  if (repeated) return repeated
  if (stored) refuseOverNewer(stored, entry, seen)
  // Blank rows are dropped, not refused. A row with an amount but no account goes too, and the
  // checks below catch what is then missing.
  const rows = entry.rows.filter(({ acc, dr, cr }) => acc && (dr > 0 || cr > 0))
  // A negative amount counts as zero, because `pairRows` posts only amounts above zero.
  const [total, credits] = (['dr', 'cr'] as const).map((side) => sumOf(rows, (row) => Math.max(0, row[side])))
  if (rows.length < 2 || total <= 0) refuse('Kam az kam 2 lines (Debit aur Credit) zaroori hain')
  // A tiny gap passes: 500 against 499.995 is accepted, 500 against 500.01 is refused.
  if (isPositive(Math.abs(total - credits)))
    refuse(`Voucher balanced nahi — Difference ${(total - credits).toFixed(2)}`)
  if (!rows.every(({ acc }) => isAccountKey(tx, acc))) refuse(noAccount)
  const values = { ...entry, rows, total, date: entry.date || batch.today }
  // A stored voucher keeps its type whatever the entry says, because its number belongs to that
  // type's series.
  const voucher = stored
    ? overwriteRecord(batch, entryVouchers, { ...values, type: stored.type }, stored.uid)
    : stampRecord(batch, entryVouchers, { ...values, ...nextVoucherNumber(tx, entry.type) }, as)
  // The old postings go before the new ones are made, so an edited voucher is not posted twice.
  correctEntry(batch, voucher.uid, () => postVoucher(batch, voucher))
  const keys = rows.map(({ acc }) => acc)
  // The uid goes along so that a later `correctEntry` on this voucher finds the set-off too.
  settleKhatas(batch, keys, voucher.uid)
  addActivity(batch, stored ? 'ev_update' : 'ev_add', `${voucher.doc_no} ${shopMoney(batch.tx, total)}`)
  return voucher.uid
}

/** Of those among the accounts that are client and supplier. */
function settleKhatas(batch: Batch, keys: string[], by: string): void {
  // A supplier's `cli_link` leads to its party; otherwise the id itself is tried as a party.
  // Accounts that lead to none are passed over.
  for (const [, id] of keys.map(splitAccountKey)) {
    const party = findRecord(batch.tx, parties, findRecord(batch.tx, suppliers, id)?.cli_link || id)
    if (party) settleBothSides(batch, party, by)
  }
}

function deleteEntryVoucher(tx: Tx, id: string): void {
  const batch = openBatch(tx, 'ledger:d')
  const voucher = softDelete(batch, entryVouchers, id)
  if (!voucher) return
  correctEntry(batch, id)
  addActivity(batch, 'doc_del', `${voucher.doc_no} (postings removed)`)
}

interface ManualEntry extends Posting {
  desc: string
  date?: string
  mode?: string
  ref?: string
}

function postManualEntry(tx: Tx, { desc, date, mode, ref, ...posting }: ManualEntry): void {
  const batch = openBatch(tx, 'ledger:c')
  // Written as a negation so that NaN is refused as well.
  if (!(posting.amount > 0) || !desc) refuse('Amount aur description zaroori hain')
  if (!isAccountKey(tx, posting.debit) || !isAccountKey(tx, posting.credit)) refuse(noAccount)
  // No voucher record stands behind this entry, so it gets a source key of its own.
  const src = tx.newDocId(manualPrefix)
  postVoucherLine(batch, posting, { desc, dt: date, mode, ref, src })
  settleKhatas(batch, [posting.debit, posting.credit], src)
  addActivity(batch, 'ledger_post', `${desc} ${shopMoney(batch.tx, posting.amount)}`)
}

/** Only a manual entry or money received on a document: any other line goes with the record that posted it. */
function deleteLedgerEntry(tx: Tx, lineId: string): void {
  const batch = openBatch(tx, 'ledger:d')
  const line = findRecord(tx, ledgerLines, lineId)
  if (!line) return
  // Undone by its source and not as one line, so the set-off and the supplier or party records go
  // with it.
  if (isManualEntry(line)) correctEntry(batch, line.src)
  else if (line.rcv) {
    unpostLine(batch, line)
    bringBackParty(tx, line.pd || line.pc)
  } else refuse('Ye entry apne record ke saath hi delete hoti hai.')
  addActivity(batch, 'ledger_del', line.desc)
}

export const voucherOperations = { writes: { saveJournal, deleteEntryVoucher, postManualEntry, deleteLedgerEntry } }
