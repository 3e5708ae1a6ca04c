import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import { purchaseLineOf } from '#core/purchases/purchaseBill.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { agreesToSameGoods } from './agreesToSameGoods.ts'

vi.mock('#kit/overlays/confirm.tsx')

const names = ['Soap', 'Tea', 'Oil']

test.each([
  ['A-7', 'Noor', 'Soap', true],
  ['A-8', 'Noor', 'Soap', false],
  // the second part of a long bill
  ['A-7', 'Noor', 'Oil', false],
  ['A-7', 'Other', 'Soap', false],
  ['A-7', '', 'Soap', false],
  // its number was typed into the note
  ['B-1', 'Noor', 'Tea', true],
  // a repeated press
  ['A-7', 'Noor', 'Soap', false, 'soap'],
])('bill %s of "%s" with %s is asked about: %s', async (billNo, from, goods, isAsked, uid = 'new') => {
  const data = testShop()
  const [noor] = ['Noor', 'Other'].map((name) => data.do.addSupplier({ name }))
  const lines = names.map((name) => [purchaseLineOf(data.do.saveProductEntry({ product: { name } }), 1, 5)])
  data.do.savePurchaseBill({ uid: 'soap', supplierUid: noor.uid, paid: 0, lines: lines[0], ref: 'A-7' })
  data.do.savePurchaseBill({ uid: 'tea', supplierUid: noor.uid, paid: 0, lines: lines[1], note: 'B-1' })
  data.do.savePurchaseBill({ uid: 'back', supplierUid: noor.uid, paid: 0, lines: lines[0], ref: 'A-8', isReturn: true })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  vi.mocked(confirm).mockReset().mockResolvedValue(false)
  const supplier = shop.suppliers.rows.find(({ name }) => name === from)
  const typed = { uid, supplier, billNo, lines: lines[names.indexOf(goods)] }
  expect(await agreesToSameGoods(shop, typed)).toBe(!isAsked)
})
