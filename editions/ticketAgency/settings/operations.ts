/*
 * Defines the settings writes, each of which runs in a transaction and calls act(tx, 'md') before
 * it writes. In a restore, restoreBackupDocs stores the batches and logBackupRestored follows once
 * with the total.
 */
import { upsertDoc } from '#core/database/documents/documents.ts'
import type { Tx } from '#core/database/Tx.ts'
import { type BackupDoc, restoreDocs } from '#editions/shared/backup/backupDocs.ts'
import { openSession } from '#editions/shared/staff/staff.ts'
import { act } from '../activity/activity.ts'
import { agencyStaff } from '../staff/agencyUser.ts'
import { addAgencyDemoData } from './demoData.ts'
import { type AgencyProfile, agencyProfile } from './profile.ts'

function updateAgencyProfile(tx: Tx, changes: Partial<AgencyProfile>, activityText: string): void {
  const { log } = act(tx, 'md')
  // Only the given fields are passed on, and the log entry shares the transaction, so a change and
  // its record are kept or lost together.
  upsertDoc(tx, agencyProfile.write(changes))
  log('settings', 'settings', activityText)
}

function restoreBackupDocs(tx: Tx, docs: readonly BackupDoc[]): number {
  // The file may bring staff logins, and the MD must stay signed in for the batches that follow.
  openSession(tx, agencyStaff, act(tx, 'md').user.id)
  return restoreDocs(tx, docs)
}

function logBackupRestored(tx: Tx, records: number): void {
  act(tx, 'md').log('settings', 'settings', `Backup restore: ${records} records`)
}

export const settingsOperations = {
  writes: { updateAgencyProfile, restoreBackupDocs, logBackupRestored, addAgencyDemoData },
}
