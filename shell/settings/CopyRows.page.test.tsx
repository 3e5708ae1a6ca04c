/*
 * Checks the rows for automatic copies in a real browser page, against folders that exist only in
 * memory. The first group reads the state text for a fresh, an old and a missing copy folder. The
 * second drives `choosePlace` through its dialog and counts the file names afterwards.
 */
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { formatDate } from '#core/formats/dates.ts'
import type { BackupFolder, BackupPlatform } from '#core/shop/backup/runBackup.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { KitProvider } from '#kit/theme/KitProvider.tsx'
import { CopyRows, choosePlace } from './CopyRows.tsx'

/**
 * Fractions work too: 0.1 days is 8,640,000 ms, a name stamped 2.4 hours ago.
 */
const copyOf = (daysAgo: number) =>
  `quorvane_backup_${formatDate(Date.now() - daysAgo * 86_400_000, 'yyyyMMdd_HHmmss')}.db`

/**
 * The shop has just the few fields set here, hence the cast; code under test that reads another
 * one finds it undefined.
 */
function showRows(backups: Partial<BackupPlatform>): ShopController {
  const values = { ports: { backups }, prefs: { flag: () => true }, account: { currentUid: 'ali' } }
  const shop = values as unknown as ShopController
  const unmount = showInFrame(
    <ShopContext value={shop}>
      <KitProvider kind="general" animations={false}>
        <CopyRows />
      </KitProvider>
    </ShopContext>,
  )
  onTestFinished(unmount)
  return shop
}

// Names are listed oldest first, so the first case passes only if the newest copy counts. Its
// pattern allows no dash after the date, which rules out the overdue warning.
test.each([
  ['a copy of yesterday', [copyOf(9), copyOf(1)], /Aakhri copy: [^—]*$/],
  ['none for four days', [copyOf(9), copyOf(4)], /3 din se nayi nahi bani!/],
  ['a stick that is away', undefined, /nahi mil raha!/],
])('the settings tell of %s', async (_, copies, text) => {
  const folders = copies ? [{ list: async () => copies }] : []
  const places = async () => ({ place: 'E:\\', others: [] })
  showRows({ folders: async () => folders as BackupFolder[], places })
  await expect.element(page.getByRole('button', { name: 'Rozana copy khud banti hai' })).toHaveTextContent(text)
})

// After 0.1 days the copy is under a day old and the single name stays; after 2 days a backup runs
// and three names are expected.
test.each([
  ['keeps the copy that a broken computer made this morning', 0.1, 1],
  ['gets a copy at once where the last one is older', 2, 3],
])('a place that the owner chooses %s', async (_, daysAgo, count) => {
  const old = copyOf(daysAgo)
  const names = [old]
  const stick: BackupFolder = {
    list: async () => [...names],
    read: async () => new Uint8Array(8),
    write: async (name) => void names.push(name),
    remove: async (name) => void names.splice(names.indexOf(name), 1),
  }
  const backups: BackupPlatform = {
    folders: async () => [stick],
    databaseFile: async () => new Uint8Array(8),
    places: async () => ({ place: 'C:', others: ['E:'] }),
    choose: async () => undefined,
  }
  // Not awaited yet, because the promise waits for the choice that the click below makes.
  const chosen = choosePlace(showRows(backups), backups)
  await page.getByText('E:').click()
  await chosen
  expect(names).toHaveLength(count)
  // The copy found in the new place must survive in both cases.
  expect(names[0]).toBe(old)
})
