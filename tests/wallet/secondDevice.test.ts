import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { dayKey } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { isDayLocked, wholeWalletBook } from '#editions/wallet/book/shopWallet.ts'
import { udhaarReceivable } from '#editions/wallet/customers/walletCustomer.ts'
import { walletCalls } from '#editions/wallet/data.ts'
import { threeDevices } from '../threeDevices.ts'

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
  const [first, second, restored] = await threeDevices('easypaisa', work)
  for (const shop of [first, second, restored]) await expect.poll(() => books(shop)).toEqual([1, 4000, 720, 300, true])
  expect(await walletCalls(second).deleteWalletTx('b')).toHaveProperty('refused')
})
