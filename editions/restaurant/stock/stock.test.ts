import { expect, test } from 'vitest'
import { savedMeanwhile } from '#core/database/documents/savedMeanwhile.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { menuItems } from '../dishes/menuItem.ts'
import { restaurantOrders } from '../orders/order.ts'
import { testRestaurant } from '../testRestaurant.ts'
import { inventoryItems, purchaseDue, purchasePaid, restaurantPurchases, stockBalances } from './stock.ts'

/** A restaurant whose burgers take 200 g of chicken each. Every step happens a moment after the one before. */
function withChicken() {
  const shop = testRestaurant()
  const burger = shop.dish('Zinger').uid
  shop.do.changeMenuItem(burger, { recipe: [{ s: 'stock_c', q: 0.2 }] })
  const draft = (q: number) => ({ supplier: 'Noor', note: '', paid: 0, lines: [{ s: 'stock_c', q, r: 600 }] })
  const step = <T>(run: () => T): T => {
    shop.source.time++
    return run()
  }
  return {
    ...shop,
    burger,
    count: (counted: number) => step(() => shop.do.saveInventoryItem('stock_c', { name: 'Chicken', counted }, true)),
    sell: (burgers: number) => step(() => shop.pay(shop.order([shop.line('Zinger', burgers)]).order)),
    buy: (uid: string, q: number) => step(() => shop.do.savePurchase(uid, draft(q))),
    correct: (uid: string, q: number) => step(() => shop.do.changePurchase(uid, draft(q))),
    cook: (q: number) => step(() => shop.do.changeMenuItem(burger, { recipe: [{ s: 'stock_c', q }] })),
    step,
    chicken: () => {
      const [dishes, purchases, orders] = [
        shop.all(menuItems),
        shop.all(restaurantPurchases),
        shop.all(restaurantOrders),
      ]
      const moves = { dishes, purchases, orders }
      return Math.round(stockBalances(shop.all(inventoryItems), moves).get('stock_c')! * 1000) / 1000
    },
  }
}

test('stock follows counts, later purchases and the recipes of what was paid after the count', () => {
  const shop = withChicken()
  shop.sell(7)
  shop.buy('pur_before', 5)
  shop.count(10)
  shop.buy('pur_later', 5)
  shop.sell(3)
  expect(shop.chicken()).toBe(14.4)
})

test('a bill that is opened again after a count, split and merged takes off only what was added to it', () => {
  const shop = withChicken()
  shop.count(10)
  const { uid, lines } = shop.sell(5)
  shop.step(() => shop.do.saveInventoryItem('stock_c', { counted: 9 }))
  shop.do.reopenOrder(uid)
  shop.do.splitOrder(uid, { [lines[0].id]: 2 }, 'order_part')
  shop.do.mergeOrders(uid, 'order_part')
  shop.do.addOrderRound('more', uid, [shop.line('Zinger', 10)])
  shop.step(() => shop.pay(shop.stored(uid)))
  expect(shop.chicken()).toBe(7)
})

test('what joins a bill that was opened again leaves the stock when it is paid for', () => {
  const shop = withChicken()
  shop.count(10)
  const { uid, lines } = shop.order([shop.line('Zinger', 2), shop.line('Zinger')]).order
  shop.do.splitOrder(uid, { [lines[0].id]: 1 }, 'order_part')
  shop.step(() => shop.pay(shop.stored(uid)))
  shop.do.reopenOrder(uid)
  shop.do.removeOrderLine(uid, lines[0].id)
  shop.step(() => shop.do.saveInventoryItem('stock_c', { counted: 9 }))
  shop.do.mergeOrders(uid, 'order_part')
  shop.step(() => shop.pay(shop.stored(uid)))
  expect(shop.chicken()).toBe(8.8)
})

test('the stock follows the recipes as they are now', () => {
  const shop = withChicken()
  shop.count(100)
  shop.sell(100)
  expect(shop.chicken()).toBe(80)
  shop.cook(0.3)
  expect(shop.chicken()).toBe(70)
  shop.step(() => shop.do.deleteMenuItem(shop.burger))
  expect(shop.chicken()).toBe(100)
})

test('an item costs what was typed last for it: a corrected purchase gives the rates that it changed, a deleted one takes none', () => {
  const shop = withChicken()
  shop.count(10)
  const buy = (r: number) => ({ supplier: 'Noor', note: '', paid: 0, lines: [{ s: 'stock_c', q: 1, r }] })
  const rate = () => shop.all(inventoryItems)[0].rate
  shop.do.savePurchase('pur_1', buy(600))
  shop.do.savePurchase('pur_2', buy(700))
  shop.do.changePurchase('pur_1', { ...buy(600), note: 'Subah' })
  expect(rate()).toBe(700)
  shop.do.changePurchase('pur_1', buy(610))
  shop.do.deletePurchase('pur_1')
  expect(rate()).toBe(610)
})

test('a corrected purchase changes the stock unless it was counted since, and is paid later', () => {
  const shop = withChicken()
  shop.count(10)
  shop.buy('pur_1', 50)
  shop.buy('pur_2', 1)
  shop.cook(0.3)
  shop.correct('pur_1', 5)
  shop.step(() => shop.do.deletePurchase('pur_2'))
  expect(shop.chicken()).toBe(15)
  shop.do.saveInventoryItem('stock_c', { counted: 12 })
  shop.correct('pur_1', 6)
  expect(shop.chicken()).toBe(12)

  const due = () => shop.all(restaurantPurchases).map(purchaseDue)
  expect(due()).toEqual([3600])
  // for other readers
  expect(shop.all(restaurantPurchases)).toMatchObject([{ total: 3600 }])
  for (const press of [1, 2]) expect([press, shop.do.payPurchase('pur_1', 600, 'a')]).toMatchObject([press, {}])
  shop.do.payPurchase('pur_1', 3000, 'b')
  expect(due()).toEqual([0])
})

test('a purchase of 231.25 is paid with 231', () => {
  const shop = withChicken()
  shop.count(10)
  const purchase = { supplier: 'Noor', note: '', paid: 231, lines: [{ s: 'stock_c', q: 1.25, r: 185 }] }
  expect(purchaseDue(shop.do.savePurchase('pur_1', purchase))).toBe(0)
})

test('a payment, and a line, that somebody saved while a purchase was open in a form both stay', () => {
  const shop = withChicken()
  shop.count(10)
  const seen = shop.buy('pur_1', 5)
  shop.do.payPurchase('pur_1', 1_000, 'a')
  const typed = { ...seen, note: 'subah' }
  const saved = shop.do.changePurchase('pur_1', typed, seen)
  expect([saved, purchasePaid(saved)]).toMatchObject([{ note: 'subah' }, 1_000])
  shop.correct('pur_1', 8)
  expect(refusalOf(shop.do.changePurchase('pur_1', typed, seen))).toBe(savedMeanwhile)
})

test('every size of a dish takes its recipe, and a deal its own', () => {
  const shop = withChicken()
  shop.step(() => shop.do.changeMenuItem(shop.dish('Loaded').uid, { recipe: [{ s: 'stock_c', q: 1 }] }))
  shop.count(10)
  shop.step(() => shop.pay(shop.order([shop.line('Loaded', 1, 'Regular'), shop.line('Family', 2)]).order))
  expect(shop.chicken()).toBe(9)
})
