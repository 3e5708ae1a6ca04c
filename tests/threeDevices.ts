import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished } from 'vitest'
import { login, register } from '#core/account/signIn.ts'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import type { BusinessType } from '#core/kinds.ts'
import { exportBackup, restoreDatabase } from '#core/shop/backup/backup.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { openServer } from '#server/api.ts'
import { allData } from '#web/data.ts'
import { closeDevices, listen, openDevice } from './openDevice.ts'

/** A new account on a server of its own: the device that made it, one that has signed in but not synced, and an empty one. */
export async function newAccount(businessType: BusinessType) {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-devices-'))
  const server = openServer({ folder: join(folder, 'server') })
  const http = await listen((request, response) => server.handle(request, response))
  onTestFinished(() => {
    http.close()
    server.close()
    closeDevices()
    rmSync(folder, { recursive: true })
  })
  const device = (name: string) => openDevice(new ShopStore(nodeFiles(join(folder, name)), allData), http.address)
  const [first, second, empty] = await Promise.all(['first', 'second', 'empty'].map(device))
  const profile = { shopName: 'Bismillah', ownerName: 'Ali', mobile: '', city: '', email: 'ali@shop.pk', createdAt: 1 }
  await register(first, profile.email, 'secret1', { ...profile, businessType })
  await login(second, profile.email, 'secret1')
  return [first, second, empty]
}

/** The device on which `work` was done, a second one that has synced with it, and an empty one that restored its backup. */
export async function threeDevices(businessType: BusinessType, work: (shop: ShopController) => Promise<void>) {
  const [first, second, restored] = await newAccount(businessType)
  await work(first)
  await syncNow(first)
  await syncNow(second)
  expect(await restoreDatabase(restored, (await exportBackup(first)).bytes)).toBeUndefined()

  return [first, second, restored]
}
