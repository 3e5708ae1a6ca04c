import fc from 'fast-check'
import { expect, test } from 'vitest'
import { login } from '#core/account/signIn.ts'
import { savedMeanwhile } from '#core/database/documents/savedMeanwhile.ts'
import { accepted, isRefused, refusalOf } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { addedAfterPayment } from '#editions/restaurant/bills/unbilled.ts'
import { restaurantCalls } from '#editions/restaurant/calls.ts'
import { addToCart, attachCart } from '#editions/restaurant/counter/cart.ts'
import { sendToKitchen } from '#editions/restaurant/counter/sendToKitchen.ts'
import { type MenuItem, menuItems } from '#editions/restaurant/dishes/menuItem.ts'
import { kitchenTickets } from '#editions/restaurant/kitchen/ticket.ts'
import { billClosed } from '#editions/restaurant/orders/operations.ts'
import { itemQuantity, orderTotal, paidTotal, restaurantOrders } from '#editions/restaurant/orders/order.ts'
import { openOrders } from '#editions/restaurant/orders/orderLists.ts'
import { restaurantBillReceipt } from '#editions/restaurant/papers/billReceipt.ts'
import { restaurantAlerts } from '#editions/restaurant/shell/alerts.ts'
import { staffUsers } from '#editions/restaurant/staff/staffUser.ts'
import { diningTables } from '#editions/restaurant/tables/table.ts'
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

test('of two cooks without logins of their own the second one sees at which computer the ticket is', async () => {
  const { first, second, exchange } = await twoDevices()
  const [ticket] = second.docs.of(kitchenTickets).rows
  const accept = async (shop: ShopController) =>
    refusalOf(await restaurantCalls(shop).advanceTicket(ticket.uid, 'cooking'))
  expect([await accept(first), await accept(first)]).toEqual([undefined, undefined])
  await exchange()
  expect(await accept(second)).toBe(`#1 PC ${first.prefs.text('bill_device_code')} par ban raha hai`)
})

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

test('a bill for which two people took the money is named with its sum', async () => {
  const { first, second, exchange } = await twoDevices()
  const payment = { discount: 0, delivery: 0, method: 'Cash', received: 0, total: 1400 }
  const disputed = { title: expect.stringMatching('^1 bills par payment bhi hui'), detail: '#1 Rs 1,400' }
  accepted(await restaurantCalls(first).payOrder(bill, payment))
  accepted(await restaurantCalls(second).payOrder(bill, { ...payment, method: 'Card' }))
  await exchange()
  for (const shop of [first, second]) {
    expect(shop.docs.get(restaurantOrders, bill)).toMatchObject({ status: 'paid', payMethod: 'Cash' })
    expect(restaurantAlerts(shop, Date.now())).toContainEqual(expect.objectContaining(disputed))
  }
})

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
  for (const calls of [cashier, waiter]) accepted(await calls.splitOffUnpaid(bill))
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

test('what was typed for a bill that is paid meanwhile is a new order at the same table', async () => {
  const { first, second, exchange } = await twoDevices()
  const [{ uid, name }] = first.docs.of(diningTables).rows
  accepted(await restaurantCalls(first).moveOrderToTable(bill, uid))
  await exchange()
  attachCart(second.docs.get(restaurantOrders, bill)!)
  addToCart(dish('Kheer', 200)[0])
  const payment = { discount: 0, delivery: 0, method: 'Cash', received: 0, total: 1400 }
  accepted(await restaurantCalls(first).payOrder(bill, payment))
  await exchange()
  await expect(sendToKitchen(second, false)).rejects.toThrow(billClosed)
  expect((await sendToKitchen(second, false))?.order).toMatchObject({
    table: uid,
    tableName: name,
    lines: [{ n: 'Kheer' }],
  })
})

test('two bills that were merged into each other are one, which is paid without a question left', async () => {
  const { first, second, exchange } = await twoDevices()
  const { order } = accepted(
    await restaurantCalls(second).createOrder('other', { type: 'take', lines: dish('Naan', 120) }),
  )
  await exchange()
  accepted(await restaurantCalls(first).mergeOrders(bill, order.uid))
  accepted(await restaurantCalls(second).mergeOrders(order.uid, bill))
  await exchange()
  const [left, ...others] = openOrders(first)
  expect([orderTotal(left), others]).toEqual([1520, []])
  const payment = { discount: 0, delivery: 0, method: 'Cash', received: 0, total: 1520 }
  accepted(await restaurantCalls(second).payOrder(left.uid, payment))
  await exchange()
  for (const shop of [first, second])
    expect(restaurantAlerts(shop, Date.now()).filter((alert) => alert && alert.tone === 'danger')).toEqual([])
})

test('two waiters who split one bill at the same time get paid for both parts, and for no dish twice', async () => {
  const { first, second, exchange } = await twoDevices()
  const naans = dish('Naan', 120).map((line) => ({ ...line, q: 3 }))
  accepted(await restaurantCalls(first).addOrderRound('more', bill, [...naans, ...dish('Kabab', 500)]))
  await exchange()
  accepted(await restaurantCalls(first).splitOrder(bill, { Naan: 1 }, 'order_a'))
  accepted(await restaurantCalls(second).splitOrder(bill, { Naan: 1, Kabab: 1 }, 'order_b'))
  await exchange()
  const payment = { discount: 0, delivery: 0, method: 'Cash', received: 0, total: 1520 }
  accepted(await restaurantCalls(first).payOrder(bill, payment))
  await exchange()
  for (const shop of [first, second])
    expect(openOrders(shop).map((order) => [order.uid, orderTotal(order)])).toEqual([
      ['order_b', 620],
      ['order_a', 120],
    ])
})

test.each([
  ['gets another dish', { order_a: 500, order_other: 1720 }],
  ['is paid', { order_a: 500, order_other: 120 }],
])(
  'what is split off a bill while somebody else merges it is asked for once, also when the rest %s',
  async (act, owed) => {
    const { first, second, exchange } = await twoDevices()
    accepted(await restaurantCalls(second).createOrder('other', { type: 'take', lines: dish('Naan', 120) }))
    accepted(await restaurantCalls(second).addOrderRound('more', bill, dish('Kabab', 500)))
    await exchange()
    const calls = restaurantCalls(first)
    accepted(await calls.splitOrder(bill, { Kabab: 1 }, 'order_a'))
    const payment = { discount: 0, delivery: 0, method: 'Cash', received: 0, total: 1400 }
    if (act === 'is paid') accepted(await calls.payOrder(bill, payment))
    else accepted(await calls.addOrderRound('late', bill, dish('Kheer', 200)))
    accepted(await restaurantCalls(second).mergeOrders('order_other', bill))
    await exchange()
    for (const shop of [first, second])
      expect(Object.fromEntries(openOrders(shop).map((order) => [order.uid, orderTotal(order)]))).toEqual(owed)
  },
)

type Act = (calls: ReturnType<typeof restaurantCalls>) => Promise<unknown>

test.each<[string, Act, Act]>([
  [
    'its bill is merged into one that is merged away',
    (calls) => calls.mergeOrders('order_other', bill),
    (calls) => calls.mergeOrders(bill, 'order_naan'),
  ],
  [
    'its bill is merged into one that is merged further',
    (calls) => calls.mergeOrders('order_other', 'order_naan'),
    (calls) => calls.mergeOrders(bill, 'order_other'),
  ],
  [
    'two waiters split it off, and one is paid for the rest',
    (calls) => calls.splitOrder('order_naan', { Naan: 1 }, 'order_c'),
    async (calls) => {
      accepted(await calls.splitOrder('order_naan', { Naan: 1 }, 'order_b'))
      const payment = { discount: 0, delivery: 0, method: 'Cash', received: 0, total: 120 }
      accepted(await calls.payOrder('order_naan', payment))
    },
  ],
  [
    'its bill is merged into another one, and both have been paid meanwhile',
    async (calls) => {
      const payment = { discount: 0, delivery: 0, method: 'Cash', received: 0 }
      accepted(await calls.payOrder('order_naan', { ...payment, total: 240 }))
      accepted(await calls.payOrder('order_other', { ...payment, total: 200 }))
    },
    (calls) => calls.mergeOrders('order_other', 'order_naan'),
  ],
])('a dish of which one was split off before stands on one bill where %s', async (_, one, other) => {
  const { first, second, exchange } = await twoDevices()
  const naans = dish('Naan', 120).map((line) => ({ ...line, q: 3 }))
  accepted(await restaurantCalls(first).createOrder('naan', { type: 'take', lines: naans }))
  accepted(await restaurantCalls(first).splitOrder('order_naan', { Naan: 1 }, 'order_a'))
  accepted(await restaurantCalls(first).createOrder('other', { type: 'take', lines: dish('Kheer', 200) }))
  await exchange()
  await one(restaurantCalls(first))
  await other(restaurantCalls(second))
  await exchange()
  for (const shop of [first, second]) {
    const bills = shop.docs.of(restaurantOrders).rows.filter(({ status }) => status !== 'cancelled')
    expect(sumOf(bills, orderTotal)).toBe(1960)
  }
})

test('whatever two waiters do with the same bills before they hear of each other, each dish stands on one', async () => {
  const { first, second, exchange } = await twoDevices()
  const calls = restaurantCalls(first)
  const bills = () => first.docs.of(restaurantOrders).rows.filter(({ status }) => status !== 'cancelled')
  const pay = async (uid: string) => {
    const total = orderTotal(first.docs.get(restaurantOrders, uid)!)
    await calls.payOrder(uid, { discount: 0, delivery: 0, method: 'Cash', received: 0, total })
  }
  let made = 0
  const dishes = (q: number) => dish(`Dish ${++made}`, 100).map((line) => ({ ...line, q }))
  const press = fc.tuple(fc.boolean(), fc.nat(9), fc.nat(20), fc.nat(20))
  const evenings = fc.sample(fc.array(press, { minLength: 4, maxLength: 14, size: 'max' }), { seed: 3, numRuns: 15 })
  for (const presses of evenings) {
    const ordered = new Map<string, number>()
    const order = async (lines: ReturnType<typeof dishes>, send: (key: string) => Promise<unknown>) => {
      if (!isRefused(await send(`evening${made}`))) for (const { n, q } of lines) ordered.set(n, q)
    }
    for (const q of [2, 3, 3]) {
      const lines = [...dishes(q), ...dishes(1)]
      await order(lines, (key) => calls.createOrder(key, { type: 'take', lines }))
    }
    await exchange()
    for (const [isFirst, kind, a, b] of presses) {
      const shop = isFirst ? first : second
      const waiter = restaurantCalls(shop)
      const open = openOrders(shop)
      const [one, two] = [open[a % open.length], open[b % open.length]]
      if (!one) continue
      const part = Object.fromEntries(one.lines.map(({ id }, at) => [id, (a + b + at) % 3]))
      if (kind < 3) await waiter.splitOrder(one.uid, part, `order_split${++made}`)
      else if (kind < 6) await waiter.mergeOrders(one.uid, two.uid)
      else if (kind === 6) await syncNow(shop)
      // It was another bill that was paid.
      else if (kind === 9) {
        const paid = shop.docs.of(restaurantOrders).where('status', 'paid').at(0)
        if (paid) await waiter.reopenOrder(paid.uid)
      }
      // The money goes to the counter.
      else if (kind === 7 && isFirst) await pay(one.uid)
      else {
        const lines = dishes(1 + (b % 3))
        await order(lines, (key) => waiter.addOrderRound(key, one.uid, lines))
      }
    }
    for (const _ of 'ab') await exchange()
    for (const { uid } of bills().filter(addedAfterPayment)) accepted(await calls.splitOffUnpaid(uid))
    await exchange()
    expect(bills().filter(addedAfterPayment)).toEqual([])
    const billed = Map.groupBy(
      bills().flatMap(({ lines }) => lines),
      ({ n }) => n,
    )
    for (const [name, q] of ordered) expect([name, itemQuantity({ lines: billed.get(name) ?? [] })]).toEqual([name, q])
    for (const { uid } of openOrders(first)) await pay(uid)
    await exchange()
  }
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
