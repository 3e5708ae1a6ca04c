/*
 * Lets the user pick a backup and replaces the shop's data with it after a warning that names the
 * file.
 */
import { restoreDatabase } from '../../core/shop/backup/backup.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { pickFile } from '../../kit/files/pickFile.ts'
import { confirm } from '../../kit/overlays/confirm.tsx'
import { notice } from '../../kit/overlays/notice.ts'

/** Puts a backup that the user chooses in the place of the shop's data. */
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
  // The file is read into memory only after the user has agreed. restoreDatabase answers with a
  // text if it failed, and that text is shown as it is.
  const problem = await restoreDatabase(shop, new Uint8Array(await file.arrayBuffer()))
  if (problem) notice(problem, true)
  else notice('Backup wapas aa gaya')
}
