import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import { type PurchaseLine, purchaseLineOf } from '#core/purchases/purchaseBill.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { billTaken } from '#editions/shared/doubts/secondBill.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { saveSupplierAmount } from '../suppliers/supplierForms.tsx'
import { askPaidForFirstStock } from './askNewlyPaid.ts'
import { sameGoods } from './sameGoods.ts'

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
  const supplier = shop.suppliers.rows.find(({ name }) => name === from)
  const typed = { uid, supplier, billNo, lines: lines[names.indexOf(goods)] }
  expect(sameGoods(shop, typed).some(Boolean)).toBe(isAsked)
})

test.each([
  ['the same sum', 500, 0, true],
  ['another sum', 510, 0, false],
  ['the sum that was paid at once', 500, 500, false],
  ['the rest that was left', 300, 200, true],
])('after a bill with its goods, one of %s alone is asked about', async (_what, amount, paid, isAsked) => {
  const { shop, noor } = await soapShop((data, supplierUid, lines) =>
    data.do.savePurchaseBill({ uid: 'soap', supplierUid, paid, lines }),
  )
  const enter = (isPayment: boolean) =>
    saveSupplierAmount(shop, noor, { uid: `${isPayment}`, isPayment, amount: `${amount}`, note: '' })
  expect(await enter(true)).toBeUndefined()
  expect(await enter(false)).toBe(isAsked ? billTaken('').title : undefined)
})

test('after a bill of an amount alone, its goods are asked about', async () => {
  const { shop, lines, noor } = await soapShop((data) =>
    data.do.recordSupplierBill({ uid: 'sum', supplierId: 1, bill: 500, payment: 0, note: '' }),
  )
  const isDoubt = (quantity: number) =>
    sameGoods(shop, { uid: 'new', supplier: noor, billNo: '', lines: [{ ...lines[0], q: quantity }] }).some(Boolean)
  expect([isDoubt(100), isDoubt(90)]).toEqual([true, false])
  // they may be new to the shop
  const firstStock = (total: number) => askPaidForFirstStock(shop, { supplierName: 'noor', paid: 0 }, total)
  expect([await firstStock(500), await firstStock(450)]).toEqual([{ refused: billTaken('').title }, 0])
})

type Data = ReturnType<typeof testShop>

/** A shop that has bought soap of Noor for 500 today. */
async function soapShop(buy: (data: Data, supplierUid: string, lines: PurchaseLine[]) => unknown) {
  const data = testShop()
  data.source.time = Date.now()
  const { id, uid } = data.do.addSupplier({ name: 'Noor' })
  const lines = [purchaseLineOf(data.do.saveProductEntry({ product: { name: 'Soap' } }), 100, 5)]
  buy(data, uid, lines)
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  vi.mocked(confirm).mockReset().mockResolvedValue(false)
  return { shop, lines, noor: shop.suppliers.get(id)! }
}
