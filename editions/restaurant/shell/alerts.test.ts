import { expect, test } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { lateTickets } from '../orders/orderLists.ts'
import { testRestaurant } from '../testRestaurant.ts'

test('a paid order is late only where the kitchen uses its display', async () => {
  const shop = testRestaurant()
  const late = async () => {
    const page = new ShopController(localLink(shop.store), {} as Ports)
    await page.readLists().all
    return lateTickets(page, shop.source.time + 3_600_000).map(({ no }) => no)
  }
  shop.pay(shop.order([shop.line('Garlic')]).order)
  const { ticket } = shop.order([shop.line('Garlic')])
  expect(await late()).toEqual([2])
  shop.do.advanceTicket(ticket!.uid, 'ready')
  expect(await late()).toEqual([1])
})
