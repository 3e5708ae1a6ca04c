/*
 * Runs the restaurant's order operations on a test restaurant and checks the bills, payments and
 * kitchen tickets that result. Cases place orders with `shop.order`, change them through `shop.do`
 * and `shop.pay`, then read them again with `shop.stored` or `shop.all`, since an order in hand
 * does not follow later changes. The expected sums rest on 650 for a Zinger, 120 for a Garlic and
 * 700 for a Seekh. The last test plays random sequences of these operations and compares the store
 * with its own count.
 */
import fc from 'fast-check'
import { expect, test } from 'vitest'
import { wrongTallies } from '#core/database/documents/tallies.ts'
import { isRefused, refusalOf } from '#core/database/refusal.ts'
import { cashTooLittle } from '../bills/operations.ts'
import { quickCashAmounts } from '../bills/quickCash.ts'
import { draftOf, itemOf } from '../dishes/itemDraft.ts'
import { isActiveTicket, kitchenTickets } from '../kitchen/ticket.ts'
import { testRestaurant } from '../testRestaurant.ts'
import { billClosed } from './operations.ts'
import { itemQuantity, lateTotal, orderChange, orderTotal, paidTotal, restaurantOrders } from './order.ts'

test('a bill that changed or was closed on another device is not paid as it was shown', () => {
  const shop = testRestaurant()
  shop.do.saveRestaurantSettings({ taxPct: 7.5, deliveryCharge: 150 })
  const { order } = shop.order([shop.line('Zinger', 2)], { type: 'delivery' })
  const added = [shop.line('Garlic', 3)]
  shop.do.addOrderRound('again', order.uid, added)
  // The same round id is sent twice and must add its 3 Garlic once; a second helping would spoil
  // both the sum and the count of two tickets below.
  shop.do.addOrderRound('again', order.uid, added)
  expect(refusalOf(shop.pay(order))).toMatch('badla')
  const now = shop.stored(order.uid)
  // The bill comes to 1,870, so this is one rupee short. The refusal has to leave the bill open
  // for the next payment.
  expect(refusalOf(shop.pay(now, { discount: 60, received: 1869 }))).toBe(cashTooLittle)
  // 1,300 + 360 - 60, tax 120, delivery 150
  expect(orderChange(shop.pay(now, { discount: 60, received: 2000 }))).toBe(130)
  expect(refusalOf(shop.pay(now))).toBe(billClosed)
  // paid before it was cooked
  expect(shop.all(kitchenTickets).map(({ status }) => status)).toEqual(['new', 'new'])
})

test('the discount on a bill that was printed before the payment holds, and any cashier may take that money', () => {
  const shop = testRestaurant()
  const { order } = shop.order([shop.line('Zinger', 2)])
  shop.do.keepBillTerms(order.uid, { discount: 100, delivery: 0 })
  expect(orderTotal(shop.stored(order.uid))).toBe(1_200)
  shop.do.logIn('user_cashier')
  // The cashier may repeat the kept discount of 100 but not raise it, even by one rupee.
  expect(isRefused(shop.pay(order, { discount: 101 }))).toBe(true)
  expect(shop.pay(order, { discount: 100 })).toMatchObject({ status: 'paid', received: 1_200 })
})

test('bills that were printed with a discount keep it when they are paid together, or apart', () => {
  const shop = testRestaurant()
  const [one, two] = [100, 50].map((discount) => {
    const { order } = shop.order([shop.line('Zinger', 2)])
    return shop.do.keepBillTerms(order.uid, { discount, delivery: 0 })
  })
  shop.do.mergeOrders(one.uid, two.uid)
  expect(orderTotal(shop.stored(one.uid))).toBe(2_450)
  // One of the 4 Zinger leaves with its share of the joint discount: 150 × 650 / 2,600 = 37.5,
  // rounded to 38. The new bill owes 650 - 38 = 612 and the old one 1,950 - 112 = 1,838, which
  // still add up to 2,450.
  const apart = shop.do.splitOrder(one.uid, { [one.lines[0].id]: 1 }, 'order_split')!
  expect([shop.stored(one.uid), apart].map(orderTotal)).toEqual([1_838, 612])
})

test('a bill whose dishes were struck off takes nothing off the one that it joins', () => {
  const shop = testRestaurant()
  const [one, two] = [1, 2].map(() => shop.order([shop.line('Zinger')]).order)
  shop.do.keepBillTerms(two.uid, { discount: 100, delivery: 0 })
  // The second bill now has a discount but no dishes. A merge that just added the discounts would
  // leave 550 to pay.
  shop.do.removeOrderLine(two.uid, two.lines[0].id)
  shop.do.mergeOrders(one.uid, two.uid)
  expect(orderTotal(shop.stored(one.uid))).toBe(650)
})

test('a delivery charge is still asked for when its bill is paid together with another', () => {
  const shop = testRestaurant()
  const { order } = shop.order([shop.line('Garlic')])
  const sent = shop.order([shop.line('Zinger')], { type: 'delivery', delivery: 150 }).order
  shop.do.mergeOrders(order.uid, sent.uid)
  expect(orderTotal(shop.stored(order.uid))).toBe(120 + 650 + 150)
})

test('a discount above the bill leaves its delivery charge to pay', () => {
  const shop = testRestaurant()
  const { order } = shop.order([shop.line('Garlic')], { type: 'delivery', delivery: 150 })
  // The discount is cut to the 120 that the dishes cost and is stored that way, not as the 500
  // that was asked for.
  expect(shop.pay(order, { discount: 500 })).toMatchObject({ received: 150, discount: 120 })
})

test('a payment that was taken for the wrong bill goes back, and its guest gets his food and pays for it', () => {
  const shop = testRestaurant()
  const { order } = shop.order([shop.line('Zinger', 2)])
  shop.pay(order, { discount: 100, received: 5_000 })
  shop.do.reopenOrder(order.uid)
  expect(shop.all(kitchenTickets)).toMatchObject([{ order: order.uid, status: 'new' }])
  // The bill is read again because reopening changed it. Nothing of the first 5,000 may remain:
  // 1,300 - 100 = 1,200 is received.
  const paid = shop.pay(shop.stored(order.uid), { discount: 100, method: 'Card' })
  expect(paid).toMatchObject({ status: 'paid', payMethod: 'Card', received: 1_200 })
  shop.source.time += 24 * 3_600_000
  // its day has been counted
  expect(isRefused(shop.do.reopenOrder(order.uid))).toBe(true)
})

// With a discount of 120 the Garlic is paid with 0, and that must still count as paid when the
// Seekh arrives.
test.each([0, 120])('what reaches a bill after its payment is still to be paid, with a discount of %d', (discount) => {
  const shop = testRestaurant()
  const paid = shop.pay(shop.order([shop.line('Garlic')]).order, { discount })
  expect(lateTotal(paid)).toBe(0)
  // Written straight into the paid document instead of through `addOrderRound`, so that the bill
  // holds more than was paid for.
  shop.do.upsertDoc(restaurantOrders.write({ lines: [...paid.lines, shop.line('Seekh')] }, paid.uid))
  expect([paidTotal(shop.stored(paid.uid)), lateTotal(shop.stored(paid.uid))]).toEqual([120 - discount, 700])
  expect(orderTotal(shop.do.splitOffLate(paid.uid))).toBe(700)
  expect(orderTotal(shop.stored(paid.uid))).toBe(120 - discount)
})

test('without a kitchen display an order still has its ticket to print, and nothing waits for it', () => {
  const shop = testRestaurant()
  shop.do.saveRestaurantSettings({ kitchen: false })
  const { ticket } = shop.order([shop.line('Garlic')])
  expect(ticket).toMatchObject({ status: 'served', lines: [{ q: 1 }] })
  expect(shop.all(kitchenTickets).filter(isActiveTicket)).toEqual([])
})

test('the kitchen stops making what is struck off a split bill', () => {
  const shop = testRestaurant()
  const naan = shop.line('Garlic', 3)
  const { order } = shop.order([naan])
  shop.do.splitOrder(order.uid, { [naan.id]: 1 }, 'order_split')
  // The split line kept the id of the line it came from, and the single ticket still lists all 3
  // under that id. Striking it off the new bill therefore brings the ticket to 2.
  shop.do.removeOrderLine('order_split', naan.id)
  expect(shop.all(kitchenTickets)).toMatchObject([{ status: 'new', lines: [{ q: 2 }] }])
})

test('a cancelled bill takes its own food out of the kitchen, and what was split off it is cooked for whoever has it', () => {
  const shop = testRestaurant()
  const naan = shop.line('Garlic', 6)
  const { order } = shop.order([naan])
  const inKitchen = () => shop.all(kitchenTickets).filter(isActiveTicket)
  // Leaves 3 naan on the first bill and 1 on each new one, while one ticket still covers all 6.
  for (const uid of ['order_a', 'order_b', 'order_c']) shop.do.splitOrder(order.uid, { [naan.id]: 1 }, uid)
  const other = shop.order([shop.line('Zinger')]).order
  shop.do.mergeOrders(other.uid, 'order_a')
  shop.pay(shop.stored('order_b'))
  // The Zinger's ticket is listed first and stays at 1. Cancelling `order_c` takes the naan from 6
  // to 5, and cancelling the first bill takes its own 3, which leaves the one merged into the
  // Zinger's bill and the one that was paid.
  for (const [uid, left] of [
    ['order_c', 5],
    [order.uid, 2],
  ] as const) {
    shop.do.cancelOrder(uid, '')
    expect(inKitchen().map(itemQuantity)).toEqual([1, left])
  }
  // This takes away the Zinger and the naan from `order_a`; the paid naan of `order_b` is what
  // remains.
  shop.do.cancelOrder(other.uid, '')
  expect(inKitchen()).toMatchObject([{ lines: [{ q: 1 }] }])
})

test('payment ends only what is ready, and the kitchen goes on cooking the rest', () => {
  const shop = testRestaurant()
  const { order, ticket } = shop.order([shop.line('Zinger')])
  shop.do.advanceTicket(ticket!.uid, 'ready')
  const second = shop.do.addOrderRound('second', order.uid, [shop.line('Mint')]).ticket!
  shop.pay(shop.stored(order.uid))
  expect(shop.all(kitchenTickets).filter(isActiveTicket)).toMatchObject([{ uid: second.uid, status: 'new' }])
})

test('the food of guests who join another table is sent there, but not when two tables only pay together', () => {
  const shop = testRestaurant()
  const [one, two, three] = shop.tables.map(({ uid, name }) =>
    shop.order([shop.line('Garlic')], { type: 'dine', table: uid, tableName: name }),
  )
  // The third argument moves the guests: this ticket changes to T-01, while the merge without it
  // hands over the bill and leaves the food going to T-03.
  shop.do.mergeOrders(one.order.uid, two.order.uid, true)
  shop.do.mergeOrders(one.order.uid, three.order.uid)
  // A ticket of another bill would give false and be dropped, so three places also show that the
  // first bill now owns all the tickets.
  const places = shop.all(kitchenTickets).map(({ order, place }) => order === one.order.uid && place)
  expect(places.filter(Boolean).sort()).toEqual(['T-01', 'T-01', 'T-03'])
})

test('a dish that was split off and merged again stops being made with its bill', () => {
  const shop = testRestaurant()
  const naan = shop.line('Garlic', 4)
  const { order } = shop.order([naan])
  const split = shop.do.splitOrder(order.uid, { [naan.id]: 1 }, 'order_split')!
  shop.do.mergeOrders(order.uid, split.uid)
  // Both halves had the same id, so the merge adds an `m` to the incoming one. The ticket knows
  // the dish by its bare id and goes from 4 to 3.
  shop.do.removeOrderLine(order.uid, `${naan.id}m`)
  expect(shop.all(kitchenTickets)).toMatchObject([{ status: 'new', lines: [{ q: 3 }] }])
})

test("a guest's order is billed once, and without lines that would lower the bill", () => {
  const shop = testRestaurant()
  const naan = shop.line('Garlic', 2)
  // Only the first line may count, 2 × 120 = 240; the others have a negative, fractional or
  // non-numeric quantity, or a negative price.
  const sent = shop.guestOrder([naan, { ...naan, q: -3 }, { ...naan, q: 0.5 }, { ...naan, p: -1 }, { ...naan, q: 'x' }])
  const { order } = shop.do.punchQrOrder(sent)
  expect(isRefused(shop.do.punchQrOrder(sent))).toBe(true)
  expect([orderTotal(shop.stored(order.uid)), order.src]).toEqual([240, 'qr'])
})

test('a restored backup opens no paid bill again, and takes off an open one nothing that was ordered since', () => {
  const shop = testRestaurant()
  const [paid, open] = [shop.order([shop.line('Zinger')]).order, shop.order([shop.line('Zinger')]).order]
  // Saved before the payment and the extra round, so both documents are out of date when they are
  // restored.
  const saved = [paid, open].map(({ uid }) => shop.do.storedDoc('qd_ord', uid)!)
  shop.source.time += 1_000
  shop.pay(paid)
  shop.do.addOrderRound('more', open.uid, [shop.line('Garlic', 2)])
  shop.do.restoreRestaurantDocs(saved)
  expect(shop.stored(paid.uid).status).toBe('paid')
  expect(itemQuantity(shop.stored(open.uid))).toBe(3)
})

test('a deal keeps its hand-written parts and loses its removed rows', () => {
  const shop = testRestaurant()
  const stored = shop.dish('Family')
  // `1 Raita` is typed text that belongs to no row. The other parts come from rows and must go
  // when `dealRows` is emptied.
  const draft = draftOf({ ...stored, deal: [...stored.deal, '1 Raita'] })
  shop.do.changeMenuItem(
    stored.uid,
    itemOf({ ...draft, dealRows: [] }, () => undefined),
  )
  expect(shop.dish('Family')).toMatchObject({ deal: ['1 Raita'], dealRows: [] })
})

// Each list starts with 0, and the rest rise from above the total: for 2,000 the next amount is
// 4,000, not 2,000 itself.
test.each([
  [1234, [0, 1500, 2000, 5000]],
  [2000, [0, 4000, 5000, 6000]],
  [4800, [0, 5000, 6000, 7000]],
  [0, [0, 2000, 3000, 4000]],
])('quick cash for %d', (total, amounts) => expect(quickCashAmounts(total)).toEqual(amounts))

test('whatever is done with bills, every dish that was ordered and not struck off stands on exactly one', () => {
  // A step is a kind of press, 0 to 11, and two numbers that choose bills and quantities. `size:
  // 'max'` lets the lists really grow towards 50, where fast-check would otherwise favour short
  // ones.
  const steps = fc.array(fc.tuple(fc.nat(11), fc.nat(20), fc.nat(20)), { maxLength: 50, size: 'max' })
  const property = fc.property(steps, (presses) => {
    const shop = testRestaurant()
    let ordered = 0
    for (const [at, [kind, a, b]] of presses.entries()) {
      const orders = shop.all(restaurantOrders)
      // Before the first bill `% 0` gives NaN, so both are undefined and the press falls back to
      // placing an order. Both may also be the same bill.
      const [one, two] = [orders[a % orders.length], orders[b % orders.length]]
      const line = shop.line('Zinger', 1 + (b % 3))
      const first = one?.lines[0] ?? line
      // `kind` is the position in this list, so a new press needs a wider `fc.nat`, and the purge
      // has to stay at 10 for the clock below. The changes are worked out before anything runs,
      // from the bills as they stood; cancelling and paying back take off the whole bill, since
      // cancelled bills are not counted at the end.
      const press: [change: number, run: () => unknown][] = [
        [line.q, () => shop.order([line])],
        [line.q, () => shop.do.addOrderRound(`round${at}`, one.uid, [line])],
        [0, () => shop.do.mergeOrders(one.uid, two.uid)],
        [0, () => shop.do.splitOrder(one.uid, { [first.id]: b % 4 }, `order_split${at}`)],
        [0, () => shop.do.moveOrderToTable(one.uid, shop.tables[b % 3].uid)],
        [0, () => shop.pay(one)],
        [one ? -itemQuantity(one) : 0, () => shop.do.cancelOrder(one.uid, '')],
        [first === line ? 0 : -first.q, () => shop.do.removeOrderLine(one.uid, first.id)],
        [0, () => shop.do.advanceTicket(shop.all(kitchenTickets).at(-1 - (b % 3))?.uid ?? '', 'served')],
        [one ? -itemQuantity(one) : 0, () => shop.do.payBackOrder(one.uid, '')],
        [0, () => shop.do.purgeOldDocuments()],
        [0, () => shop.do.reopenOrder(one.uid)],
      ]
      const [change, run] = press[one ? kind : 0]
      // Old tickets are deleted.
      shop.source.time += kind === 10 ? 4 * 86_400_000 : 1_000
      // A refused operation must leave the dishes as they were, so its change is not counted.
      if (!isRefused(run())) ordered += change
    }
    const orders = shop.all(restaurantOrders)
    const billed = orders.filter(({ status }) => status !== 'cancelled')
    expect(itemQuantity({ lines: billed.flatMap(({ lines }) => lines) })).toBe(ordered)
    // Splitting can put one id on two bills, and a later merge brings them together, so ids could
    // clash here.
    for (const { lines } of orders) expect(new Set(lines.map(({ id }) => id)).size).toBe(lines.length)
    const cooked = shop.all(kitchenTickets).filter(isActiveTicket)
    for (const { id, q } of cooked.flatMap(({ lines }) => lines)) {
      // Repeated merges can leave several `m` at the end of an id, and all are cut off to match
      // the ticket's. The kitchen may have less to make than was billed, but not more.
      const wanted = billed.flatMap(({ lines }) => lines.filter((line) => line.id.replace(/m+$/, '') === id))
      expect(itemQuantity({ lines: wanted })).toBeGreaterThanOrEqual(q)
    }
    expect(new Set(orders.map(({ no }) => no)).size).toBe(orders.length)
    expect(shop.tx(wrongTallies)).toEqual([])
  })
  fc.assert(property, { numRuns: 25 })
})
