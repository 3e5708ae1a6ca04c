import { expect, test } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { kitchenTickets } from '../kitchen/ticket.ts'
import { restaurantOrders } from '../orders/order.ts'
import { lateTickets } from '../orders/orderLists.ts'
import { currentStaffUser } from '../staff/staffUser.ts'
import { testRestaurant } from '../testRestaurant.ts'
import { announcement, ticketAlerts } from './alerts.ts'

test('what a split bill waits for is not announced again when the other half is cancelled', () => {
  const shop = testRestaurant()
  const naan = shop.line('Garlic', 2)
  const { order, ticket } = shop.order([naan])
  shop.do.splitOrder(order.uid, { [naan.id]: 1 }, 'order_split')
  const waiting = () => {
    const withStatus = (wanted: string) => shop.all(kitchenTickets).filter(({ status }) => status === wanted)
    return { ready: withStatus('ready'), fresh: withStatus('new'), guests: [] }
  }
  const owner = shop.tx(currentStaffUser)!
  const heardAfter = (change: () => unknown) => {
    const before = waiting()
    change()
    return announcement(before, waiting(), owner, true)?.sound
  }
  expect(heardAfter(() => shop.do.cancelOrder(order.uid, ''))).toBeUndefined()
  const halves = shop.all(kitchenTickets).filter(({ uid }) => uid !== ticket!.uid)
  expect(heardAfter(() => shop.do.advanceTicket(halves[0].uid, 'ready'))).toBe('qd_ready')
})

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

test.each([true, false])(
  'a round that was sent to a bill closed elsewhere is named, with a kitchen display: %s',
  async (kitchen) => {
    const shop = testRestaurant()
    shop.do.saveRestaurantSettings({ kitchen })
    const { order } = shop.order([shop.line('Garlic')])
    shop.do.cancelOrder(order.uid, '')
    const closed = async () => {
      const page = new ShopController(localLink(shop.store), {} as Ports)
      await page.readLists().all
      return ticketAlerts(page, shop.source.time).flatMap((alert) =>
        alert && alert.tone === 'danger' ? alert.detail : [],
      )
    }
    expect(await closed()).toEqual([])
    // as another device does that has not heard of it
    const { status, knownTickets } = shop.stored(order.uid)
    shop.do.upsertDoc(restaurantOrders.write({ status: 'open' }, order.uid))
    shop.do.addOrderRound('late', order.uid, [shop.line('Garlic', 2)])
    shop.do.upsertDoc(restaurantOrders.write({ status, knownTickets }, order.uid))
    expect(await closed()).toEqual([expect.stringContaining('#1 ')])
  },
)
