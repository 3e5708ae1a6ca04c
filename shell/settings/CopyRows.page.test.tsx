import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { formatDate } from '#core/formats/dates.ts'
import type { BackupPlatform } from '#core/shop/backup/runBackup.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { KitProvider } from '#kit/theme/KitProvider.tsx'
import { CopyRows } from './CopyRows.tsx'

const copyOf = (daysAgo: number) =>
  `quorvane_backup_${formatDate(Date.now() - daysAgo * 86_400_000, 'yyyyMMdd_HHmmss')}.db`

test.each([
  ['a copy of yesterday', [copyOf(9), copyOf(1)], /Aakhri copy: [^—]*$/],
  ['none for four days', [copyOf(9), copyOf(4)], /3 din se nayi nahi bani!/],
  ['a stick that is away', undefined, /nahi mil raha!/],
])('the settings tell of %s', async (_, copies, text) => {
  const folders = copies ? [{ list: async () => copies }] : []
  const places = async () => ({ place: 'E:\\', others: [] })
  const backups = { folders: async () => folders, places } as unknown as BackupPlatform
  const unmount = showInFrame(
    <ShopContext value={{ ports: { backups } } as unknown as ShopController}>
      <KitProvider kind="general" animations={false}>
        <CopyRows />
      </KitProvider>
    </ShopContext>,
  )
  onTestFinished(unmount)
  await expect.element(page.getByRole('button', { name: 'Rozana copy khud banti hai' })).toHaveTextContent(text)
})
