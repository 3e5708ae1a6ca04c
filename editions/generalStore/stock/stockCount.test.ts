import { expect, it } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { countChanges, typedCount } from './stockCount.ts'

it('a laptop that a count misses is not taken out of its model, where its number would stay in stock', async () => {
  const data = testShop()
  const { id, uid } = data.do.saveProductEntry({ product: { name: 'Laptop', salePrice: 1200, stockQuantity: 3 } })
  const tea = data.do.saveProductEntry({ product: { name: 'Chai', stockQuantity: 9 } })
  for (const imei of ['1', '2'])
    data.do.upsertDoc({ collection: 'imei', uid: imei, data: { imei, productUid: uid, status: 'stock' } })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  const countOf = (id: number, text: string) => ({ [id]: typedCount(shop.products.get(id)!, text) })
  const counted = (laptops: string) => {
    const { changes, problems } = countChanges(shop, { ...countOf(id, laptops), ...countOf(tea.id, '8') })
    return [changes.map((change) => change.id), problems]
  }
  expect(counted('4')).toEqual([[id, tea.id], []])
  expect(counted('2')).toEqual([[id, tea.id], []])
  // the rest of the count holds
  expect(counted('1')).toEqual([[tea.id], [expect.stringContaining('Laptop: ')]])
})
