import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { formatDate } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { useLacksCopy } from './useCommonAlerts.ts'

const day = 86_400_000
const copyOf = (daysAgo: number) => `quorvane_backup_${formatDate(Date.now() - daysAgo * day, 'yyyyMMdd_HHmmss')}.db`
const Alert = () => <p>{useLacksCopy() ? 'Copy?' : 'Sab theek hai'}</p>

test.each([
  ['a copy of yesterday', [copyOf(9), copyOf(1)], 90, true, 'Sab theek hai'],
  ['a disk that has been full for four days', [copyOf(9), copyOf(4)], 90, true, 'Copy?'],
  ['a disk that was always too full', [], 90, true, 'Copy?'],
  ['a shop of today', [], 0, true, 'Sab theek hai'],
  ['an owner who wants no copies', [], 90, false, 'Sab theek hai'],
])('the alerts of %s', async (_, copies, age, isWanted, text) => {
  const list = async () => copies
  let hasLooked = false
  const folders = async () => {
    setTimeout(() => {
      hasLooked = true
    })
    return [{ list }]
  }
  const shop = {
    ports: { backups: { folders } },
    prefs: { flag: () => isWanted },
    profile: { createdAt: Date.now() - age * day },
  }
  onTestFinished(
    showInFrame(
      <ShopContext value={shop as unknown as ShopController}>
        <Alert />
      </ShopContext>,
    ),
  )
  if (isWanted) await expect.poll(() => hasLooked).toBe(true)
  await expect.element(page.getByText(text)).toBeVisible()
})
