import { expect, test } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import { clearCart, quickAdd } from '#core/sales/cart/cart.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { followCart } from './useKeptCart.ts'

test('a bill that was sold is gone before its print dialog holds up the page', async () => {
  const { do: press, store } = testShop()
  press.saveProductEntry({ product: { name: 'Chai', salePrice: 50, stockQuantity: 9 } })
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  followCart(shop)
  quickAdd(shop, shop.products.rows[0])
  const kept = () => shop.prefs.get('open_cart_v1')
  await expect.poll(kept).toContain('Chai')
  clearCart(shop)
  expect(kept()).toBeUndefined()
})
