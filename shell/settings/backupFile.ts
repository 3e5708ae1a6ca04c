import { exportBackup, restoreDatabase } from '../../core/shop/backup/backup.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { saveFile } from '../../documents/files/saveFile.ts'
import { pickFile } from '../../kit/files/pickFile.ts'
import { confirm } from '../../kit/overlays/confirm.tsx'
import { inform, notice } from '../../kit/overlays/notice.ts'

/** Gives the user the whole database as a file. */
export async function exportBackupFile(shop: ShopController): Promise<void> {
  const backup = await exportBackup(shop).catch((error) => console.error(error))
  const isSaved = backup && saveFile(new Uint8Array(backup.bytes), 'application/octet-stream', backup.name)
  if (isSaved) inform(`Backup file saved\nDownloads mein: ${backup.name}`)
  else notice('Export failed', true)
}

/** Replaces the shop's data with a backup file that the user picks. */
export async function restoreBackupFile(shop: ShopController): Promise<void> {
  const file = await pickFile('')
  if (!file) return
  const isSure = await confirm({
    title: 'Backup wapas layein?',
    text: `Is waqt ka sara data "${file.name}" ke data se badal jayega. Jo sirf server par hai woh agli sync par wapas aa jata hai. Pehle maujooda data ki backup file save kar lein.`,
    yes: 'Haan, wapas layein',
    no: 'Nahi',
    danger: true,
  })
  if (!isSure) return
  const problem = await restoreDatabase(shop, new Uint8Array(await file.arrayBuffer()))
  if (problem) notice(problem, true)
  else notice('Backup wapas aa gaya')
}
