import { expect, onTestFinished, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import { dayKey, dayStart, daysLaterAt } from '#core/formats/dates.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { chargesTables } from '#editions/shared/wallet/chargesTable.ts'
import { walletData } from '../data.ts'
import { walletClosingReceipt, walletDayFigures } from './closingPapers.ts'

test('who closes yesterday finds the cash of this morning in the drawer too', async () => {
  const { store, source, do: calls } = testShop(walletData)
  const yesterday = dayStart(dayKey(source.time))
  calls.addWalletTx('x', { type: 'cash', amount: 1000 })
  source.time = daysLaterAt(source.time, 1, 9)
  calls.addWalletTx('y', { type: 'cash', amount: 250 })
  vi.useFakeTimers({ now: source.time, toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  expect(walletDayFigures(shop, yesterday)).toMatchObject({ evening: 1000, since: 250 })
})

test('on the paper of a closed day, books and count differ by what was written, whoever comes later', async () => {
  const { store, source, do: calls } = testShop(walletData)
  const day = dayKey(source.time)
  calls.upsertDoc(chargesTables.write({ lockClosedDays: false }))
  calls.addWalletTx('x', { type: 'cash', amount: 1000 })
  calls.closeWalletDay({ day, expected: 1000, counted: 900, note: '' }, 'expense')
  source.time += 60_000
  calls.addWalletTx('y', { type: 'cash', amount: 500 })
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  const rows = Object.fromEntries(walletClosingReceipt(shop, walletDayFigures(shop, dayStart(day))).metaRows ?? [])
  expect(rows).toMatchObject({
    'Shaam ka cash (hisaab)': expect.stringContaining('1,000'),
    'Gina hua cash': expect.stringContaining('900'),
    Farq: expect.stringContaining('SHORT'),
    'Band hone ke baad': expect.stringContaining('500'),
  })
})
