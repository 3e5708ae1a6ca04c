import { isLive, type StoredDoc } from '#core/database/documents/docFamily.ts'
import { integer, readFields, text } from '#core/database/field.ts'
import type { Tx } from '#core/database/Tx.ts'
import { type BackupDoc, restoreDocs } from '#editions/shared/backup/backupDocs.ts'
import { openSession } from '#editions/shared/staff/staff.ts'
import { agencyStaff, requireAdmin } from '../../access/agencyUser.ts'
import { addActivity, openBatch } from '../../posting/batch.ts'

export const agencyCollections = ['jd_cfg', 'jd_ord', 'jd_log']

/** A restored document notes when its backup was made and when it was written here. */
const times = { backup_at: integer(), restoredAt: integer(), updated_at: text() }

/** Packages, pilgrims, account heads and pictures: deleting one took no ledger line back, so it may return. */
const postsNothing = /^(pkg|mut|coh|img)_/

/** A document that nobody has touched since it was restored is as old as its backup, so a later backup can follow. */
function changedAt({ updatedAt, data }: StoredDoc): number {
  const { backup_at, restoredAt } = readFields(times, data)
  return backup_at > 0 && updatedAt === restoredAt ? backup_at : updatedAt
}

/**
 * A correction or a deletion has left its reversal in the ledger. Writing the old record over it would set the records
 * against their lines.
 */
function isNewerHere(stored: StoredDoc, { uid, data }: BackupDoc, backupAt: number): boolean {
  if (!isLive(stored) && data.deleted !== true) return !postsNothing.test(uid)
  // The second test finds an edit that had not yet reached the device on which the backup was made.
  return changedAt(stored) > backupAt || readFields(times, stored.data).updated_at > readFields(times, data).updated_at
}

const bookkeeping = ['updatedAt', 'backup_at', 'restoredAt']

function isSame(stored: StoredDoc, { data }: BackupDoc): boolean {
  const holds = (key: string) =>
    bookkeeping.includes(key) || JSON.stringify(data[key]) === JSON.stringify(stored.data[key])
  return isLive(stored) === (data.deleted !== true) && Object.keys(data).every(holds)
}

/** Stores documents of a backup made at `backupAt`, but none over a newer one. Answers how many are now as in the file. */
function restoreAgencyDocs(tx: Tx, docs: readonly BackupDoc[], backupAt: number): number {
  // The file may bring staff logins, and the Admin must stay logged in for the batches that follow.
  openSession(tx, agencyStaff, requireAdmin(tx).id)
  let restored = 0
  for (const doc of docs) {
    const stored = tx.getDoc(doc.collection, doc.uid)
    if (stored && isSame(stored, doc)) restored++
    else if (!stored || !isNewerHere(stored, doc, backupAt))
      restored += restoreDocs(tx, [{ ...doc, data: { ...doc.data, backup_at: backupAt, restoredAt: tx.now } }])
  }
  return restored
}

const logBackup = (tx: Tx, fileName: string): void => addActivity(openBatch(tx, 'owner'), 'backup', fileName)

export const agencyBackupOperations = { writes: { restoreAgencyDocs, logBackup } }
