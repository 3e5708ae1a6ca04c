import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { login, register } from '../../core/account/signIn.ts'
import { nodeFiles } from '../../core/database/files/nodeFiles.ts'
import { accepted } from '../../core/database/refusal.ts'
import { ShopStore } from '../../core/database/ShopStore.ts'
import { dayKey } from '../../core/formats/dates.ts'
import { exportBackup, restoreDatabase } from '../../core/shop/backup/backup.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { syncNow } from '../../core/sync/runs/sync.ts'
import { isDayLocked, wholeWalletBook } from '../../editions/wallet/book/shopWallet.ts'
import { udhaarReceivable } from '../../editions/wallet/customers/walletCustomer.ts'
import { walletCalls } from '../../editions/wallet/data.ts'
import { openServer } from '../../server/api.ts'
import { allData } from '../../web/data.ts'
import { listen, openDevice } from '../openDevice.ts'

/** 1,000 are sent for 20, with 500 on udhaar of which 200 come back; then the day is closed. */
async function work(shop: ShopController): Promise<void> {
  const calls = walletCalls(shop)
  const phone = '03001112223'
  accepted(await calls.addWalletAccount('ep', { name: 'EasyPaisa', openingBalance: 5000 }))
  accepted(
    await calls.addWalletTx('a', { type: 'sale', accountId: 'ep', amount: 1000, charges: 20, udhaar: 500, phone }),
  )
  const { createdAt } = accepted(await calls.addWalletTx('b', { type: 'wasooli', amount: 200, phone }))
  accepted(await calls.closeWalletDay({ day: dayKey(createdAt), expected: 720, counted: 720, note: '' }))
}

async function books(shop: ShopController) {
  const book = await wholeWalletBook(shop)
  const isLocked = isDayLocked(shop, book.transactions.get('b')?.createdAt ?? 0)
  return [book.accounts.length, book.balanceOf('ep'), book.balanceOf('cash'), udhaarReceivable(book), isLocked]
}

test("a wallet agent's book reaches a second device, and comes back from a backup", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-wallet-'))
  const server = openServer({ folder: join(folder, 'server') })
  const http = await listen((request, response) => server.handle(request, response))
  onTestFinished(() => {
    http.close()
    server.close()
    rmSync(folder, { recursive: true })
  })
  const device = (name: string) => openDevice(new ShopStore(nodeFiles(join(folder, name)), allData), http.address)
  const [first, second, restored] = await Promise.all(['first', 'second', 'restored'].map(device))
  const profile = { shopName: 'Bismillah', ownerName: 'Ali', mobile: '', city: '', email: 'ali@shop.pk', createdAt: 1 }
  await register(first, profile.email, 'secret1', { ...profile, businessType: 'easypaisa' })
  await work(first)
  await syncNow(first)
  await login(second, profile.email, 'secret1')
  await syncNow(second)
  expect(await restoreDatabase(restored, (await exportBackup(first)).bytes)).toBeUndefined()

  for (const shop of [first, second, restored]) await expect.poll(() => books(shop)).toEqual([1, 4000, 720, 300, true])
  expect(await walletCalls(second).deleteWalletTx('b')).toHaveProperty('refused')
})
