/*
 * Adapts the shared backup routines to this edition: agencyBackup supplies the names, collections,
 * texts and steps, and the two exported functions run a download or a restore with it. Both ask
 * for an Admin before they touch a file.
 */
import { accepted } from '#core/database/refusal.ts'
import { formatDate } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type EditionBackup, restoreBackupFile, saveBackupFile } from '#editions/shared/backup/editionBackup.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { requireAdmin, staffUsers } from '../../access/agencyUser.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { agencyCollections } from './backupOperations.ts'

const agencyBackup: EditionBackup = {
  name: 'Caravo',
  stem: 'caravo',
  datePattern: 'yyyyMMdd_HHmm',
  collections: agencyCollections,
  users: staffUsers,
  business: agencyDisplayName,
  texts: { wrongFile: '❌ Yeh Caravo backup file nahi hai.' },
  confirm: ({ business, count, at }, warning) =>
    confirm({
      title: `⚠️ ${business} • ${count} records • ${formatDate(at, 'dd-MM-yyyy HH:mm')}`,
      text: `${warning} Pehle current backup le lein. Continue?`,
      yes: '♻ Restore',
      danger: true,
    }),
  // Restored documents go through the agency's own operation, which renews the Admin's session
  // before it writes them.
  store: (shop, docs) => agencyCalls(shop).restoreAgencyDocs(docs),
  finish: async (_, restored) => `✅ Data restore ho gaya: ${restored} records.`,
}

/** For Admins only: the file holds every cost, every password's digest and the secrets of the one-time codes. */
export async function downloadAgencyBackup(shop: ShopController): Promise<void> {
  requireAdmin(shop)
  const fileName = await saveBackupFile(shop, agencyBackup)
  // Logged after the file is saved, and only if a file name came back, so the log holds no backup
  // that produced no file.
  if (fileName) accepted(await agencyCalls(shop).logBackup(fileName))
}

export function restoreAgencyBackup(shop: ShopController): Promise<void> {
  requireAdmin(shop)
  return restoreBackupFile(shop, agencyBackup)
}
