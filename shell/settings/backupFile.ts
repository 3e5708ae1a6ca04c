/*
 * Saves the database as a backup file and restores it from one. A restore runs from picking a
 * file, through a look at whose shop it holds and a question to the user, to the replacement
 * itself behind a progress display. Callers that already hold the bytes can enter at restoreBackup
 * and still get the question.
 */
import { isDamage } from '#core/database/files/storageProblem.ts'
import { exportBackup, restoreDatabase } from '#core/shop/backup/backup.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { withProgress } from '#documents/background/withProgress.tsx'
import { saveFile } from '#documents/files/saveFile.ts'
import { pickFile } from '#kit/files/pickFile.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { inform, notice } from '#kit/overlays/notice.ts'

/** Gives the user the whole database as a file. */
export async function exportBackupFile(shop: ShopController): Promise<void> {
  try {
    const { name, bytes } = await exportBackup(shop)
    // A save can fail without throwing, so the result of saveFile is checked as well as the catch
    // below.
    if (saveFile(new Uint8Array(bytes), 'application/octet-stream', name))
      inform(`Backup file saved\nDownloads mein: ${name}`)
    else notice('Export failed', true)
  } catch (error) {
    console.error(error)
    notice(isDamage(error) ? 'Backup nahi bana: dukaan ke data ki file kharab hai.' : 'Export failed', true)
  }
}

export const otherShopWarning = (shopName: string): string =>
  `Yeh backup doosri dukaan "${shopName}" ka hai! Us ka maal, log aur bill is dukaan mein mil jayenge aur alag nahi ho sakenge.`

function restoreQuestion(fileName: string, otherShopHint: string | undefined, unsent: number): string {
  const lines = [
    otherShopHint,
    `Naam, rate aur settings "${fileName}" wale ho jayenge, aur jo delete ho gaya tha woh wapas aa jaye ga.`,
    'Backup ke baad ka maal, bill, payment aur stock rahe ga. Ghalat import ka stock theek karna ho to sahi file, aaj ke stock ke saath, dobara import karein.',
    unsent > 0 && `${unsent} change(s) abhi sync nahi hue. Agar ab bhi na ja sake to woh zaya ho jayenge.`,
    'Pehle maujooda data ki backup file save kar lein.',
  ]
  // Drops the paragraphs that do not apply: with no other shop and 3 unsent changes four of the
  // five remain, with 0 unsent three.
  return lines.filter(Boolean).join('\n\n')
}

/** Replaces the shop's data with a backup file that the user picks. */
export async function restoreBackupFile(shop: ShopController): Promise<void> {
  const file = await pickFile('')
  if (file) await restoreBackup(shop, file.name, new Uint8Array(await file.arrayBuffer()))
}

/** Asks first. */
export async function restoreBackup(shop: ShopController, name: string, bytes: Uint8Array): Promise<void> {
  // Has to come before the question, which names the other shop if the backup belongs to one.
  const otherShop = await shop.link.otherShopIn(bytes)
  const isSure = await confirm({
    title: 'Backup wapas layein?',
    text: restoreQuestion(name, otherShop && otherShopWarning(otherShop), shop.sync.pending),
    yes: 'Haan, wapas layein',
    no: 'Nahi',
    danger: true,
  })
  if (!isSure) return
  // Wrapped in a function so that the restore does not start before withProgress takes it over.
  const restoring = () => restoreDatabase(shop, bytes)
  const problem = await withProgress('Backup wapas aa raha hai', restoring, { canStop: false })
  // restoreDatabase reports a failure as a text; an empty result means that it worked.
  if (problem) notice(problem, true)
  else notice('Backup wapas aa gaya')
}
