import type { Tx } from '#core/database/Tx.ts'
import { type BackupDoc, restoreDocs } from '#editions/shared/backup/backupDocs.ts'
import { openSession } from '#editions/shared/staff/staff.ts'
import { agencyStaff, requireAdmin } from '../../access/agencyUser.ts'
import { addActivity, openBatch } from '../../posting/batch.ts'

export const agencyCollections = ['jd_cfg', 'jd_ord', 'jd_log']

function restoreAgencyDocs(tx: Tx, docs: readonly BackupDoc[]): number {
  // The file may bring staff logins, and the Admin must stay logged in for the batches that follow.
  openSession(tx, agencyStaff, requireAdmin(tx).id)
  return restoreDocs(tx, docs)
}

const logBackup = (tx: Tx, fileName: string): void => addActivity(openBatch(tx, 'owner'), 'backup', fileName)

export const agencyBackupOperations = { writes: { restoreAgencyDocs, logBackup } }
