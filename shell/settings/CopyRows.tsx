/*
 * Shows where the desktop program keeps its automatic copies and how old the newest is, and lets
 * the owner move the place or restore a copy. `readCopies` fills the state once on mount and again
 * after `choosePlace`, and the rows are drawn from that state alone. `names` runs from newest to
 * oldest, so `names[0]` decides the text, the warning colour and whether a new place needs a copy
 * at once.
 */
import { useEffect, useState } from 'react'
import { say } from '#core/formats/say.ts'
import { autoBackup } from '#core/shop/backup/backup.ts'
import { type BackupFolder, type BackupPlatform, copiedAt, copiesIn, isOverdue } from '#core/shop/backup/runBackup.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { askText } from '#kit/overlays/askText.tsx'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { restoreBackup } from './backupFile.ts'
import { SettingsRow } from './SettingsRow.tsx'

const day = 86_400_000

interface Copies {
  place: string
  /** none while a stick is away */
  folder?: BackupFolder
  /**
   * Newest first; empty when the folder is away or holds no copies.
   */
  names: string[]
}

/**
 * Uses the first folder that the platform reports and passes over further ones.
 */
async function readCopies(backups: BackupPlatform): Promise<Copies> {
  const [{ place }, [folder]] = await Promise.all([backups.places(), backups.folders()])
  return { place, folder, names: folder ? await copiesIn(folder) : [] }
}

/** The copies that the desktop program makes by itself, in a folder that the owner chooses. */
export function CopyRows() {
  const shop = useShopController()
  const { backups } = shop.ports
  const [copies, setCopies] = useState<Copies>()
  // Without a `backups` port the state stays undefined and the component renders nothing.
  const read = async () => backups && setCopies(await readCopies(backups))
  // biome-ignore lint/correctness/useExhaustiveDependencies: read once
  useEffect(() => void read(), [])
  if (!backups || !copies) return null
  const { place, folder, names } = copies
  // 0 stands for no copy yet. It must not count as overdue, or a new place would warn about a copy
  // that never existed.
  const last = names.length > 0 ? copiedAt(names[0]) : 0
  const isOld = last > 0 && isOverdue(last)
  return (
    <>
      <SettingsRow
        icon="save"
        title={say('Daily copies', 'Rozana copy khud banti hai')}
        detail={`${stateText(folder, last, isOld)}\n${place}`}
        danger={!folder || isOld}
        onOpen={() => choosePlace(shop, backups).then(read)}
      />
      {names.length > 0 && folder && (
        <SettingsRow
          icon="restore"
          title={say('Restore a daily copy', 'Rozana copy se wapas layein')}
          detail={say('The ten newest, and one of each month', 'Aakhri das copies, aur har mahine ki ek')}
          onOpen={() => restoreCopy(shop, folder, names)}
        />
      )}
    </>
  )
}

/**
 * A missing folder is told before a missing copy, since its names are empty as well.
 */
function stateText(folder: BackupFolder | undefined, last: number, isOld: boolean): string {
  if (!folder) return say('The folder or USB stick is missing!', 'Yeh folder ya USB nahi mil raha!')
  if (!last) return say('No copy yet', 'Abhi koi copy nahi bani')
  const latest = say(`Last copy: ${dateTimeText(last)}`, `Aakhri copy: ${dateTimeText(last)}`)
  return isOld ? `${latest} — ${say('more than 3 days ago!', '3 din se nayi nahi bani!')}` : latest
}

/**
 * Asks for a place, hands it to the platform and makes a first copy there unless a recent one
 * exists.
 */
export async function choosePlace(shop: ShopController, backups: BackupPlatform): Promise<void> {
  const { others } = await backups.places()
  // The empty key marks the choice to type a path; it differs from the undefined of a closed
  // dialog.
  const elsewhere = { key: '', label: say('Another folder', 'Koi aur folder') }
  const chosen = await chooseOption({
    title: say('Where to keep copies?', 'Copies kahan rakhein?'),
    subtitle: say('Best on a USB stick or in a synced folder', 'USB ya internet wale folder mein zyada mehfooz hain'),
    options: [...others.map((place) => ({ key: place, label: place })), elsewhere],
  })
  // A listed place is used as it is, the empty key leads to the text question, and a dialog closed
  // without a choice gives false, which ends the change below.
  const place = chosen || (chosen === '' && (await askText({ title: say('Folder', 'Folder ka poora pata') })))
  if (!place) return
  // The platform answers with a text if it refuses the place, and the copy step is then skipped.
  const problem = await backups.choose(place)
  if (problem) return notice(problem, true)
  // Read again after the change, so these are the names in the new place. A copy from 6 hours ago
  // differs by 21,600,000 ms, less than `day`, and no new one is made; the absolute value treats a
  // copy stamped slightly ahead by another clock the same way.
  const { names } = await readCopies(backups)
  // One of today is perhaps from a computer that broke. The copy of this one, still empty, would take its place.
  if (names.length > 0 && Math.abs(Date.now() - copiedAt(names[0])) < day) return
  if (!(await autoBackup(shop))) notice(say('The copy failed', 'Copy nahi ban saki'), true)
}

async function restoreCopy(shop: ShopController, folder: BackupFolder, names: string[]): Promise<void> {
  const name = await chooseOption({
    title: say('Which copy?', 'Kaun si copy?'),
    options: names.map((name) => ({ key: name, label: dateTimeText(copiedAt(name)) })),
  })
  // The file is read only after a choice, and a closed dialog leaves the data as it is.
  if (name) await restoreBackup(shop, name, await folder.read(name))
}
