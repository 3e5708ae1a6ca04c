/*
 * Checks in a browser when useLacksCopy reports that a shop lacks a recent backup. Each case gives
 * the names of the copies, the shop's age in days, whether copies are wanted, and the text
 * expected after the second look. A small button component raises the look number, and a stub shop
 * supplies the folders, the flag and the creation time.
 */
import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { formatDate } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { useLacksCopy } from './useCommonAlerts.ts'

const day = 86_400_000
/**
 * The stub folders return bare names, so a copy's age can be told only from the date in its name.
 */
const copyOf = (daysAgo: number) => `quorvane_backup_${formatDate(Date.now() - daysAgo * day, 'yyyyMMdd_HHmmss')}.db`

function Alert() {
  const [looks, setLooks] = useState(1)
  const text = useLacksCopy(looks) ? 'Copy?' : 'Sab theek hai'
  return (
    <button type="button" onClick={() => setLooks(looks + 1)}>
      {text}
    </button>
  )
}

test.each([
  ['a copy of yesterday', [copyOf(9), copyOf(1)], 90, true, 'Sab theek hai'],
  ['a disk that has been full for four days', [copyOf(9), copyOf(4)], 90, true, 'Copy?'],
  ['a disk that was always too full', [], 90, true, 'Copy?'],
  ['a shop of today', [], 0, true, 'Sab theek hai'],
  ['an owner who wants no copies', [], 90, false, 'Sab theek hai'],
])('the alerts of %s', async (_, copies, age, isWanted, text) => {
  const { now } = Date
  let ahead = 0
  // The real clock was taken before the spy, so time keeps running and only the offset is added.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + ahead)
  onTestFinished(() => clock.mockRestore())
  const list = async () => copies
  let looks = 0
  const folders = async () => {
    // Counted in a later task, so the promise steps already queued run before the count rises.
    setTimeout(() => looks++)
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
  // With copies unwanted, no look is waited for.
  if (isWanted) await expect.poll(() => looks).toBe(1)
  // the day may have begun after a holiday
  await expect.element(page.getByText('Sab theek hai')).toBeVisible()
  // An hour passes before the second look. Until then even a copy that is four days old must raise
  // no alert.
  ahead = 3_600_000
  await page.getByRole('button').click()
  if (isWanted) await expect.poll(() => looks).toBe(2)
  await expect.element(page.getByText(text)).toBeVisible()
})
