import { expect, it } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { countProblem, typedCount } from './stockCount.ts'

it('a laptop that a count misses is not taken out of its model, where its number would stay in stock', async () => {
  const data = testShop()
  const { id, uid } = data.do.saveProductEntry({ product: { name: 'Laptop', salePrice: 1200, stockQuantity: 3 } })
  for (const imei of ['1', '2'])
    data.do.upsertDoc({ collection: 'imei', uid: imei, data: { imei, productUid: uid, status: 'stock' } })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  const laptop = shop.products.get(id)!
  const problems = ['4', '2', '1'].map((counted) => countProblem(shop, laptop, typedCount(laptop, counted)))
  expect(problems).toEqual([undefined, undefined, expect.stringContaining('Laptop: ')])
})
