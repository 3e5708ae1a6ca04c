import { expect, it, onTestFinished, vi } from 'vitest'
import { localLink } from '../../database/localLink.ts'
import { testShop } from '../../database/testShop.ts'
import type { Ports } from '../ports.ts'
import { ShopController } from '../ShopController.ts'
import { keepCopies } from './keepCopies.ts'
import type { BackupFolder } from './runBackup.ts'

it('a full disk does not hold up the shop again and again', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const databaseFile = vi.fn(async () => new Uint8Array(8))
  const full = { list: async () => [], write: () => Promise.reject(new Error('full')) } as Partial<BackupFolder>
  const backups = { folders: async () => [full], databaseFile }
  const shop = new ShopController(localLink(testShop().store), { backups } as unknown as Ports)
  vi.spyOn(shop.account, 'currentUid', 'get').mockReturnValue('a')
  onTestFinished(() => {
    shop.end()
    vi.useRealTimers()
  })
  keepCopies(shop)
  await vi.advanceTimersByTimeAsync(59 * 60_000)
  expect(databaseFile).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(60 * 60_000)
  expect(databaseFile).toHaveBeenCalledTimes(2)
})
