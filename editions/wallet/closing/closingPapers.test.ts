import { expect, test } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import { dayKey, dayStart } from '#core/formats/dates.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { walletData } from '../data.ts'
import { walletClosingReceipt, walletDayFigures } from './closingPapers.ts'

test('on the paper of a day whose difference was written, books and count still differ by it', async () => {
  const { store, source, do: calls } = testShop(walletData)
  const day = dayKey(source.time)
  calls.addWalletTx('x', { type: 'cash', amount: 1000 })
  calls.closeWalletDay({ day, expected: 1000, counted: 900, note: '' }, 'expense')
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  const rows = Object.fromEntries(walletClosingReceipt(shop, walletDayFigures(shop, dayStart(day))).metaRows ?? [])
  expect(rows).toMatchObject({
    'Shaam ka cash (hisaab)': expect.stringContaining('1,000'),
    'Gina hua cash': expect.stringContaining('900'),
    Farq: expect.stringContaining('SHORT'),
  })
})
