import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { openQuickStock } from './openQuickStock.tsx'

vi.mock('#kit/overlays/openForm.tsx')

test('goods that are bought at a new rate cost that from then on', async () => {
  const data = testShop()
  const rates = { purchasePrice: 100, salePrice: 150 }
  const { id } = data.do.saveProductEntry({ product: { name: 'Ghee', stockQuantity: 5, ...rates } })
  data.do.addSupplier({ name: 'Noor' })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  await openQuickStock(shop, shop.products.get(id)!)
  const [{ values, save }] = vi.mocked(openForm).mock.calls[0]
  expect(await save!({ ...values, quantity: '10', supplier: 'Noor', rate: '120' })).toBeUndefined()
  expect(shop.products.get(id)).toMatchObject({ stockQuantity: 15, purchasePrice: 120 })
  expect(shop.suppliers.rows).toMatchObject([{ balanceToGive: 1200 }])
})

test('a phone is not taken out of its model, where its number would stay in stock', async () => {
  const data = testShop()
  const { id, uid } = data.do.saveProductEntry({ product: { name: 'Nova 5', salePrice: 1200, stockQuantity: 2 } })
  data.do.upsertDoc({ collection: 'imei', uid: 'a1', data: { imei: '1', productUid: uid, status: 'stock' } })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  await openQuickStock(shop, shop.products.get(id)!)
  const { values, save } = vi.mocked(openForm).mock.lastCall![0]
  const take = () => save!({ ...values, quantity: '-1' })
  expect([await take(), await take()]).toEqual([undefined, expect.stringContaining('IMEI')])
  expect(shop.products.get(id)!.stockQuantity).toBe(1)
})
