import { expect, test } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import { products } from '#core/products/product.ts'
import { purchaseLineOf } from '#core/purchases/purchaseBill.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { reorderGroups, reorderText, suggestedQuantity } from './reorder.ts'

test('what is low is ordered from its last supplier, in a quantity that fits what is known of it', async () => {
  const data = testShop()
  const add = (name: string, stockQuantity: number) => data.do.saveProductEntry({ product: { name, stockQuantity } })
  const [, ghee, tea] = [add('Aata', 1.5), add('Ghee', 2), add('Tea', -22), add('Salt', 6)]
  add('salt', 1)
  data.do.saveProductEntry({ product: { id: ghee.id }, extras: { maxStock: 30 } })
  data.do.savePurchaseBill({ uid: 'a', lines: [purchaseLineOf(tea, 24, 400)], paid: 0, supplierName: 'Noor' })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  const orders = reorderGroups(shop).map(({ supplier, products }) => {
    const goods = products.map((product) => ({ product, quantity: suggestedQuantity(shop, product) }))
    return reorderText(shop, supplier, goods)
  })
  expect(orders).toEqual([
    'Assalam o Alaikum Noor,\nHamara order:\n\n- Tea: 24 Pcs\n\nShukriya',
    'Assalam o Alaikum,\nHamara order:\n\n- Aata: 9 Pcs\n- Ghee: 28 Pcs\n- salt: 9 Pcs\n\nShukriya',
  ])
})

test('expired goods that were partly sold meanwhile end at 0, and a new delivery stays', () => {
  const data = testShop()
  const stockAfter = (stockQuantity: number) => {
    const { id } = data.do.saveProductEntry({ product: { name: 'Milk', stockQuantity } })
    data.do.writeOffExpired(id, 12.5)
    return data.tx((tx) => tx.get(products, id)?.stockQuantity)
  }
  expect([10, 12.5, 20].map(stockAfter)).toEqual([0, 0, 7.5])
})
