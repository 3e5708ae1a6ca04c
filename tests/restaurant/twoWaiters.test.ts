import { expect, test } from 'vitest'
import { login } from '#core/account/signIn.ts'
import { savedMeanwhile } from '#core/database/documents/savedMeanwhile.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { undoneDeeds } from '#core/sync/undoneDeeds.ts'
import { restaurantCalls } from '#editions/restaurant/calls.ts'
import { addToCart, attachCart, orderCart } from '#editions/restaurant/counter/cart.ts'
import { sendToKitchen } from '#editions/restaurant/counter/sendToKitchen.ts'
import { type MenuItem, menuItems } from '#editions/restaurant/dishes/menuItem.ts'
import { billClosed } from '#editions/restaurant/orders/operations.ts'
import { itemQuantity, lateLines, orderTotal, paidTotal, restaurantOrders } from '#editions/restaurant/orders/order.ts'
import { openOrders } from '#editions/restaurant/orders/orderLists.ts'
import { restaurantBillReceipt } from '#editions/restaurant/papers/billReceipt.ts'
import { restaurantAlerts } from '#editions/restaurant/shell/alerts.ts'
import { staffUsers } from '#editions/restaurant/staff/staffUser.ts'
import { newAccount, threeDevices } from '../threeDevices.ts'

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
  for (const shop of [first, second]) await expect.poll(() => totals(shop)).toEqual([1620])

  accepted(await restaurantCalls(second).addOrderRound('late', bill, dish('Kheer', 200)))
  accepted(await restaurantCalls(first).cancelOrder(bill, ''))
  await syncBoth()
  expect(restaurantAlerts(first, Date.now())).toContainEqual(
    expect.objectContaining({ title: '1 bills mein band hone ke baad items aaye', detail: '#1 Rs 200' }),
  )
})

test('devices that lose their connection before any of them has made a bill still number them differently', async () => {
  const shops = await newAccount('dinaro')
  await login(shops[2], 'ali@shop.pk', 'secret1')
  for (const shop of shops) await syncNow(shop)
  const numbers = shops.toReversed().map(async (shop) => {
    const { order } = accepted(
      await restaurantCalls(shop).createOrder('one', { type: 'take', lines: dish('Naan', 120) }),
    )
    return order.no
  })
  expect(await Promise.all(numbers)).toEqual([1.2, 1.1, 1])
})

/** Two devices of a restaurant without staff logins, which both know its demo menu and one order. */
async function twoDevices() {
  const [first, second] = await newAccount('dinaro')
  accepted(await restaurantCalls(first).seedDemoMenu())
  accepted(await restaurantCalls(first).createOrder('first', { type: 'take', lines: dish('Karahi', 1400) }))
  const exchange = async () => {
    for (const shop of [first, second, first]) await syncNow(shop)
  }
  await exchange()
  return { first, second, exchange }
}

test('a dish that was open in a form while somebody else changed its sizes does not undo it', async () => {
  const { first, second, exchange } = await twoDevices()
  const pizza = () => second.docs.of(menuItems).rows.find(({ name }) => name.includes('Pizza'))!
  const opened = pizza()
  const [small, medium, large] = opened.sizes
  const save = (shop: ShopController, sizes: MenuItem['sizes'], seen: MenuItem) =>
    restaurantCalls(shop).changeMenuItem(opened.uid, { sizes }, seen)
  accepted(await save(first, [small, medium, { ...large, p: 1900 }], opened))
  await exchange()
  const typed = [{ ...small, p: 700 }, medium, large]
  expect(refusalOf(await save(second, typed, opened))).toBe(savedMeanwhile)
  expect(pizza().sizes[2].p).toBe(1900)
})

test.each([false, true])(
  'a bill for which two people took the money is named (changed meanwhile: %s)',
  async (hasMore) => {
    const { first, second, exchange } = await twoDevices()
    const payment = { discount: 0, delivery: 0, method: 'Cash', received: 0, total: 1400 }
    if (hasMore) accepted(await restaurantCalls(first).addOrderRound('more', bill, dish('Kheer', 200)))
    accepted(await restaurantCalls(first).payOrder(bill, { ...payment, total: hasMore ? 1600 : 1400 }))
    accepted(await restaurantCalls(second).payOrder(bill, { ...payment, method: 'Card' }))
    await exchange()
    for (const shop of [first, second]) {
      expect(shop.docs.get(restaurantOrders, bill)).toMatchObject({ status: 'paid', payMethod: 'Cash' })
      expect(shop.docs.of(undoneDeeds).rows).toMatchObject([{ deed: 'Bill #1 ki payment, Rs 1,400' }])
    }
  },
)

test.each([0, 1])(
  'a bill that is printed with a discount while it is paid without one was paid in full',
  async (payer) => {
    const { first, second, exchange } = await twoDevices()
    const shops = [first, second]
    const payment = { discount: 0, delivery: 0, method: 'Card', received: 0, total: 1400 }
    accepted(await restaurantCalls(shops[1 - payer]).keepBillTerms(bill, { discount: 100, delivery: 0 }))
    accepted(await restaurantCalls(shops[payer]).payOrder(bill, payment))
    await exchange()
    for (const shop of shops) {
      expect(shop.docs.get(restaurantOrders, bill)).toMatchObject({ status: 'paid', discount: 0, received: 1400 })
      expect(totals(shop)).toEqual([1400])
    }
  },
)

test('what is sent while the money is taken is collected once, on a bill of its own', async () => {
  const { first, second, exchange } = await twoDevices()
  const [cashier, waiter] = [first, second].map(restaurantCalls)
  const payment = { discount: 0, delivery: 0, method: 'Cash', received: 2000, total: 1400 }
  accepted(await cashier.payOrder(bill, payment))
  accepted(await waiter.addOrderRound('late', bill, dish('Kheer', 200)))
  await exchange()
  for (const shop of [first, second]) {
    expect(restaurantBillReceipt(shop, shop.docs.get(restaurantOrders, bill)!, []).paidRows).toEqual([
      ['Mila (Cash)', 'Rs 2,000'],
      ['Wapsi (Change)', 'Rs 600'],
      ['Baqi', 'Rs 200'],
    ])
    expect(restaurantAlerts(shop, Date.now())).toContainEqual(
      expect.objectContaining({ detail: '#1 Rs 200', recordId: bill }),
    )
  }
  for (const calls of [cashier, waiter]) accepted(await calls.splitOffLate(bill))
  await exchange()
  await exchange()
  const [late, ...others] = openOrders(first)
  expect([orderTotal(late), others]).toEqual([200, []])
  accepted(await waiter.payOrder(late.uid, { ...payment, method: 'Card', received: 0, total: 200 }))
  await exchange()
  for (const shop of [first, second]) {
    const { rows } = shop.docs.of(restaurantOrders)
    expect(rows.filter(({ status }) => status === 'paid').map(paidTotal)).toEqual([200, 1400])
    expect(restaurantAlerts(shop, Date.now()).filter((alert) => alert && alert.tone === 'danger')).toEqual([])
  }
})

test('the cart is empty once its bill turns out to be closed', async () => {
  const { first, second, exchange } = await twoDevices()
  attachCart(second.docs.get(restaurantOrders, bill)!)
  addToCart(dish('Kheer', 200)[0])
  const payment = { discount: 0, delivery: 0, method: 'Cash', received: 0, total: 1400 }
  accepted(await restaurantCalls(first).payOrder(bill, payment))
  await exchange()
  await expect(sendToKitchen(second, false)).rejects.toThrow(billClosed)
  expect(orderCart.get()).toMatchObject({ attached: '', lines: [] })
})

type Act = (calls: ReturnType<typeof restaurantCalls>, at: number, waiter: string) => Promise<unknown>

const acts: Record<string, Act> = {
  'gets a round': (calls, at, waiter) =>
    calls.addOrderRound(`${waiter}${at}`, `order_one${at}`, dish(`Kheer ${waiter}${at}`, 100)),
  'is paid': (calls, at) =>
    calls.payOrder(`order_one${at}`, { discount: 0, delivery: 0, method: 'Cash', received: 0, total: 200 }),
  'is split': (calls, at, waiter) => calls.splitOrder(`order_one${at}`, { [`one${at}`]: 1 }, `order_${waiter}${at}`),
  'joins another': (calls, at) => calls.mergeOrders(`order_two${at}`, `order_one${at}`),
  'joins a third': (calls, at) => calls.mergeOrders(`order_three${at}`, `order_one${at}`),
  'is joined by another': (calls, at) => calls.mergeOrders(`order_one${at}`, `order_two${at}`),
}

test('whatever two waiters do with a bill before they hear of each other, every dish of it can be billed', async () => {
  const { first, second, exchange } = await twoDevices()
  const calls = restaurantCalls(first)
  const pairs = Object.keys(acts).flatMap((one) => Object.keys(acts).map((other) => [one, other]))
  for (const at of pairs.keys())
    for (const name of ['one', 'two', 'three']) {
      const lines = dish(`${name}${at}`, 100).map((line) => ({ ...line, q: 2 }))
      accepted(await calls.createOrder(`${name}${at}`, { type: 'take', lines }))
    }
  await exchange()
  for (const [at, [one, other]] of pairs.entries()) {
    accepted((await acts[one](calls, at, 'a')) as object)
    accepted((await acts[other](restaurantCalls(second), at, 'b')) as object)
  }
  await exchange()
  const bills = () => first.docs.of(restaurantOrders).rows
  for (const { uid } of bills().filter((order) => lateLines(order).length > 0)) accepted(await calls.splitOffLate(uid))
  const billed = bills().flatMap(({ status, lines }) => (status === 'cancelled' ? [] : lines))
  const missing = pairs.flatMap(([one, other], at) => {
    const isThere = (name: string, q: number) => itemQuantity({ lines: billed.filter(({ n }) => n === name) }) >= q
    const rounds = [one === 'gets a round' && `Kheer a${at}`, other === 'gets a round' && `Kheer b${at}`]
    const isWhole =
      ['one', 'two', 'three'].every((name) => isThere(`${name}${at}`, 2)) &&
      rounds.every((name) => !name || isThere(name, 1))
    return isWhole ? [] : [`${one}, and ${other}`]
  })
  expect(missing).toEqual([])
})

test('of two owners who change different rights of a user both have changed them', async () => {
  const { first, second, exchange } = await twoDevices()
  const permissions = { discount: true, reports: false }
  accepted(await restaurantCalls(first).saveRestaurantSettings({ adminPin: 'digest' }))
  accepted(await restaurantCalls(first).addStaffUser('user_sana', { name: 'Sana', role: 'cashier', permissions }))
  accepted(await restaurantCalls(first).logIn('owner'))
  await exchange()
  accepted(await restaurantCalls(second).logIn('owner'))
  accepted(await restaurantCalls(first).changeStaffUser('user_sana', { permissions: { discount: false } }))
  accepted(await restaurantCalls(second).changeStaffUser('user_sana', { permissions: { reports: true } }))
  await exchange()
  for (const shop of [first, second])
    expect(shop.docs.get(staffUsers, 'user_sana')?.permissions).toEqual({ discount: false, reports: true })
})
