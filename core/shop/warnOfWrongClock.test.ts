/*
 * Runs `warnOfWrongClock` against a test database while the system clock is moved between an old
 * date and the time of a record.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { createDoc } from '../database/documents/familyDocs.ts'
import { testShop } from '../database/testShop.ts'
import { creditLimits } from '../khata/creditLimit.ts'
import type { ShopController } from './ShopController.ts'
import { warnOfWrongClock } from './warnOfWrongClock.ts'

test('a computer that wakes up years ago is named with the last record, and one that is right is not', async () => {
  const { do: calls, source, tx } = testShop()
  const warn = vi.fn()
  const shop = {
    db: { latestRecordAt: async () => calls.latestRecordAt() },
    ports: { warn },
  } as unknown as ShopController
  // Only `Date` is faked, so timers keep running as usual.
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const startAt = async (time: number) => {
    vi.setSystemTime(time)
    await warnOfWrongClock(shop)
  }
  // Without records the latest time is 0, so even 2014 raises no warning.
  await startAt(Date.UTC(2014, 0, 1))
  source.time = new Date(2026, 0, 15, 11).getTime()
  tx((open) => createDoc(open, creditLimits, { limit: 5_000 }))
  // One minute behind the record lies within the tolerance of an hour.
  await startAt(source.time - 60_000)
  expect(warn).not.toHaveBeenCalled()
  await startAt(Date.UTC(2014, 0, 1))
  expect(warn).toHaveBeenCalledWith(expect.stringContaining('aakhri record 15/01/2026, 11:00 AM ka hai'))
})
