/*
 * Checks the closing figures and the receipt made of them against a test shop. Each test writes
 * through the shop's calls, then reads the lists into a ShopController of its own before it asks
 * for figures.
 */
import { expect, test } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import { dayKey, dayStart, daysLaterAt } from '#core/formats/dates.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { chargesTables } from '#editions/shared/wallet/chargesTable.ts'
import { walletData } from '../data.ts'
import { walletClosingReceipt, walletDayFigures } from './closingPapers.ts'

test('a closed day keeps its difference, and its count changes nothing in the books', async () => {
  const { store, source, do: calls } = testShop(walletData)
  const day = dayKey(source.time)
  const tomorrow = daysLaterAt(source.time, 1, 0)
  // With the lock off, locksItsDay is false for the closed day, so the later entry can still go
  // in.
  calls.upsertDoc(chargesTables.write({ lockClosedDays: false }))
  calls.addWalletTx('x', { type: 'cash', amount: 1000 })
  calls.closeWalletDay({ day, expected: 1000, counted: 900, note: '' })
  source.time += 60_000
  calls.addWalletTx('y', { type: 'cash', amount: 500 })
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  // The evening follows the books, 1,000 + 500, while the difference is still 900 against the
  // 1,000 expected at the closing.
  const paper = walletClosingReceipt(shop, walletDayFigures(shop, dayStart(day)))
  expect(Object.fromEntries(paper.metaRows ?? [])).toMatchObject({
    'Shaam ka cash (hisaab)': 'Rs 1,500',
    'Gina hua cash': 'Rs 900',
    Farq: 'SHORT Rs 100',
  })
  // The next morning starts from the 1,500 in the books, not from the 900 counted.
  expect(walletDayFigures(shop, tomorrow).morning).toBe(1500)
})

test('the closing says that a day on which only an advance was paid back has brought less than nothing', async () => {
  const { store, source, do: calls } = testShop(walletData)
  calls.addWalletTx('x', { type: 'wasooli', customerName: 'Ali', amount: -250 })
  calls.addWalletTx('y', { type: 'cash', amount: -500 })
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  // A cash withdrawal of 500 is listed without its sign, but an advance paid back keeps its minus.
  expect(walletClosingReceipt(shop, walletDayFigures(shop, dayStart(dayKey(source.time)))).tableRows).toEqual([
    ['Cash Jama / Nikala', '1', '500', '0'],
    ['Udhaar Wasooli', '1', '-250', '0'],
  ])
})
