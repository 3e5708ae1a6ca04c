/*
 * Builds a backup and offers it as a file. An error is logged and leaves backup undefined, so a
 * failed export and a failed save end in the same notice.
 */
import { exportBackup } from '../../core/shop/backup/backup.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { saveFile } from '../../documents/files/saveFile.ts'
import { notice } from '../../kit/overlays/notice.ts'

/** Gives the user the whole database as a file. */
export async function exportBackupFile(shop: ShopController): Promise<void> {
  const backup = await exportBackup(shop).catch((error) => console.error(error))
  const isSaved = backup && saveFile(new Uint8Array(backup.bytes), 'application/octet-stream', backup.name)
  if (isSaved) notice('Backup file saved')
  else notice('Export failed', true)
}
