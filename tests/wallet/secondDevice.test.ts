/*
 * Checks that the wallet book stays consistent when several devices share it. Each test has
 * threeDevices prepare a shop by running a callback of wallet calls, then compares balances, debts
 * and locked days on the devices it returns. Where devices change the book separately, the test
 * syncs first, second and first again, so that the first also receives what the second sent after
 * hearing from it.
 */
import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { dayKey } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { isDayLocked, wholeWalletBook } from '#editions/wallet/book/shopWallet.ts'
import { walletDayFigures } from '#editions/wallet/closing/closingPapers.ts'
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
  // Should entry b not have arrived yet, time 0 is asked about instead, a day that work does not
  // close, so the poll goes on.
  const isLocked = isDayLocked(shop, book.transactions.get('b')?.createdAt ?? 0)
  return [book.accounts.length, book.balanceOf('ep'), book.balanceOf('cash'), udhaarReceivable(book), isLocked]
}

test("a wallet agent's book reaches a second device, and comes back from a backup", async () => {
  const [first, second, restored] = await threeDevices('easypaisa', work)
  for (const shop of [first, second, restored]) await expect.poll(() => books(shop)).toEqual([1, 4000, 720, 300, true])
  // The closing has to bind the second device too: it may not delete an entry of the closed day.
  expect(await walletCalls(second).deleteWalletTx('b')).toHaveProperty('refused')
})

test('a deleted account stays in the closings of its days, and comes back with money that another counter takes', async () => {
  const [first, second] = await threeDevices('easypaisa', async (shop) => {
    accepted(await walletCalls(shop).addWalletAccount('ep', { name: 'EasyPaisa', openingBalance: 5000 }))
    accepted(
      await walletCalls(shop).addWalletTx('a', { type: 'self', accountId: 'ep', toAccountId: 'cash', amount: 5000 }),
    )
  })
  // Gives the accounts as the first device lists them in the closing of a day.
  const closing = (day: number) => walletDayFigures(first, day).accounts.map(({ name, balance }) => [name, balance])
  accepted(await walletCalls(first).deleteWalletAccount('ep'))
  // Today the account is gone from the list. One day back, 86,400,000 milliseconds, it still
  // stands with its opening 5,000, before the transfer to cash.
  expect([closing(Date.now()), closing(Date.now() - 86_400_000)]).toEqual([[], [['EasyPaisa', 5000]]])

  // The second device has not synced since the deletion, so it can still book onto the account.
  // Afterwards both must show it again with 5,000 - 5,000 + 700 = 700.
  accepted(await walletCalls(second).addWalletTx('b', { type: 'buy', accountId: 'ep', amount: 700 }))
  for (const shop of [first, second, first]) await syncNow(shop)
  for (const shop of [first, second]) {
    const book = await wholeWalletBook(shop)
    expect(book.accounts.map(({ name, uid }) => [name, book.balanceOf(uid)])).toEqual([['EasyPaisa', 700]])
  }
})

test.each([
  { heard: 'before either has heard of it', hearsFirst: false },
  { heard: 'while the form stands open at the other', hearsFirst: true },
])('an entry that two counters correct $heard is the one that one of them saw', async ({ hearsFirst }) => {
  const [first, second] = await threeDevices('easypaisa', async (shop) => {
    const sale = { type: 'sale', amount: 3000, charges: 600, udhaar: 3600, customerName: 'Ali' }
    accepted(await walletCalls(shop).addWalletTx('a', sale))
  })
  // Read before the first device's edit and handed to the second edit below, as a form would hold
  // the entry it was opened with.
  const seen = (await wholeWalletBook(second)).transactions.get('a')
  accepted(await walletCalls(first).editWalletTx('a', { amount: 2000, udhaar: 2600 }))
  if (hearsFirst) for (const shop of [first, second]) await syncNow(shop)
  accepted(await walletCalls(second).editWalletTx('a', { charges: 400, udhaar: 3400 }, seen))
  for (const shop of [first, second, first]) await syncNow(shop)
  for (const shop of [first, second]) {
    const { amount, charges, udhaar, profit } = (await wholeWalletBook(shop)).transactions.get('a')!
    // Either correction may win, but only whole: 2,000 + 600 = 2,600 or 3,000 + 400 = 3,400.
    // Merging field by field could give 2,000 and 400 with an udhaar of 3,400, which does not add
    // up.
    expect([udhaar, profit]).toEqual([amount + charges, charges])
  }
})
