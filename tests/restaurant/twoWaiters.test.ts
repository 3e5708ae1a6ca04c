import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { restaurantCalls } from '#editions/restaurant/calls.ts'
import { orderTotal, restaurantOrders } from '#editions/restaurant/orders/order.ts'
import { restaurantAlerts } from '#editions/restaurant/shell/alerts.ts'
import { threeDevices } from '../threeDevices.ts'

const bill = 'order_first'
const dish = (n: string, p: number) => [{ id: n, m: '', n, s: '', p, c: 0, q: 1, note: '', st: 'Kitchen', r: 1 }]
const totals = (shop: ShopController) => shop.docs.of(restaurantOrders).rows.map(orderTotal)

test('two waiters add to one bill between two syncs, and all of it can be billed', async () => {
  const [first, second, restored] = await threeDevices('dinaro', async (shop) => {
    await syncNow(shop)
    accepted(await restaurantCalls(shop).createOrder('first', { type: 'take', lines: dish('Karahi', 1400) }))
  })
  for (const shop of [second, restored]) await expect.poll(() => totals(shop)).toEqual([1400])
  const syncBoth = async () => {
    for (const shop of [first, second, first]) await syncNow(shop)
  }

  await Promise.all([
    restaurantCalls(first).addOrderRound('naan', bill, dish('Naan', 120)).then(accepted),
    restaurantCalls(second).addOrderRound('cola', bill, dish('Cola', 100)).then(accepted),
  ])
  await syncBoth()
  accepted(await restaurantCalls(first).billUnbilledLines(bill))
  await syncBoth()
  for (const shop of [first, second]) await expect.poll(() => totals(shop)).toEqual([1620])

  accepted(await restaurantCalls(second).addOrderRound('late', bill, dish('Kheer', 200)))
  accepted(await restaurantCalls(first).cancelOrder(bill, ''))
  await syncBoth()
  expect(restaurantAlerts(first, Date.now())).toContainEqual(
    expect.objectContaining({ title: '1 KOT ka bill band ho chuka hai' }),
  )
})
