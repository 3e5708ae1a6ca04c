import { expect, test } from 'vitest'
import { expenses } from '#core/closing/expense.ts'
import { testRestaurant } from '../testRestaurant.ts'
import { loggedChanges } from './change.ts'

/** A cashier with all permissions does it; gives the lines that the owner finds, the oldest first. */
function told(prepare: (shop: ReturnType<typeof testRestaurant>) => () => unknown): string[] {
  const shop = testRestaurant()
  shop.do.changeStaffUser('user_cashier', {
    permissions: { delete_item: true, cancel_order: true, menu: true, inventory: true, expenses: true },
  })
  const deed = prepare(shop)
  expect(shop.all(loggedChanges)).toEqual([])
  shop.do.logIn('user_cashier')
  deed()
  const lines = shop.all(loggedChanges).toReversed()
  for (const line of lines) expect(line).toMatchObject({ by: 'cashier', at: shop.source.time })
  return lines.map((line) => `${line.title} | ${line.text}`)
}

type Shop = ReturnType<typeof testRestaurant>

const withPurchase = (shop: Shop) => {
  shop.do.saveInventoryItem('stock_c', { name: 'Chicken', unit: 'kg', counted: 20, rate: 500 }, true)
  const draft = { supplier: 'Noor', note: '', paid: 5000, lines: [{ s: 'stock_c', q: 10, r: 500 }] }
  shop.do.savePurchase('pur_1', draft)
  return draft
}

test.each<[string, (shop: Shop) => () => unknown, string[]]>([
  [
    'a dish is struck off an open bill',
    (shop) => {
      const { order } = shop.order([shop.line('Zinger', 2), shop.line('Garlic')])
      return () => shop.do.removeOrderLine(order.uid, order.lines[0].id)
    },
    ['Bill #1: 2× Zinger Burger delete | Total 1,420 > 120'],
  ],
  [
    'more is ordered, and paid',
    (shop) => {
      const { order } = shop.order([shop.line('Zinger')])
      return () => shop.pay(shop.do.addOrderRound('r', order.uid, [shop.line('Garlic')]).order)
    },
    [],
  ],
  [
    'a bill is cancelled, and one without a dish',
    (shop) => {
      const { order } = shop.order([shop.line('Zinger', 2), shop.line('Garlic')])
      const empty = shop.order([shop.line('Garlic')]).order
      return () => {
        shop.do.cancelOrder(order.uid, '')
        shop.do.removeOrderLine(empty.uid, empty.lines[0].id)
        shop.do.cancelOrder(empty.uid, '')
      }
    },
    ['Bill #1 cancel | Total 1,420', 'Bill #2: 1× Garlic Naan delete | Total 120 > 0'],
  ],
  [
    'a paid bill is opened again, paid and paid back',
    (shop) => {
      const paid = shop.pay(shop.order([shop.line('Zinger', 2)]).order)
      return () => {
        shop.do.reopenOrder(paid.uid, true)
        shop.pay(shop.stored(paid.uid), { method: 'Card' })
        shop.do.payBackOrder(paid.uid, '', true)
      }
    },
    ['Bill #1 dobara khula | Total 1,300, Payment Cash', 'Bill #1 ke paise wapas | Total 1,300, Payment Card'],
  ],
  [
    'less is taken than the printed bill says, also where it is printed again before',
    (shop) => {
      const [first, second] = [1, 2].map(() => shop.order([shop.line('Zinger', 2), shop.line('Garlic')]).order)
      for (const { uid } of [first, second]) shop.do.keepBillTerms(uid, { discount: 0, delivery: 0 })
      return () => {
        shop.pay(first, { discount: 1000 }, true)
        shop.pay(shop.do.keepBillTerms(second.uid, { discount: 900, delivery: 0 }, true), { discount: 900 })
      }
    },
    ['Bill #1 | Total 1,420 > 420', 'Bill #2 | Total 1,420 > 520'],
  ],
  [
    'a purchase is raised, and deleted',
    (shop) => {
      const draft = withPurchase(shop)
      return () => {
        shop.do.changePurchase('pur_1', { ...draft, paid: 8000, lines: [{ s: 'stock_c', q: 10, r: 800 }] })
        shop.do.deletePurchase('pur_1')
      }
    },
    [
      'Purchase: Noor | Total 5,000 > 8,000, Paid 5,000 > 8,000',
      'Purchase delete | Supplier Noor, Total 8,000, Paid 8,000, Chicken 10 kg',
    ],
  ],
  [
    'less was bought, for as much',
    (shop) => {
      const draft = withPurchase(shop)
      return () => shop.do.changePurchase('pur_1', { ...draft, lines: [{ s: 'stock_c', q: 5, r: 1000 }] })
    },
    ['Purchase: Noor | Chicken 10 kg > 5 kg'],
  ],
  [
    'a purchase goes to another supplier, and a dish takes more for a while',
    (shop) => {
      const draft = withPurchase(shop)
      const dish = shop.line('Zinger').m
      shop.do.changeMenuItem(dish, { recipe: [{ s: 'stock_c', q: 0.2 }] })
      return () => {
        shop.do.changePurchase('pur_1', { ...draft, supplier: 'Bhai' })
        shop.do.changeMenuItem(dish, { recipe: [{ s: 'stock_c', q: 1 }] })
      }
    },
    ['Purchase: Noor | Supplier Noor > Bhai', 'Menu: Zinger Burger | Chicken 0.2 kg > 1 kg'],
  ],
  [
    'a supplier gets the rest',
    (shop) => {
      const draft = withPurchase(shop)
      shop.do.savePurchase('pur_2', { ...draft, paid: 1000 })
      return () => shop.do.payPurchase('pur_2', 4000, 'p')
    },
    ['Purchase: Noor | Paid 1,000 > 5,000'],
  ],
  [
    'stock is corrected, counted and deleted; what was sold and bought since the last count is known to the page',
    (shop) => {
      withPurchase(shop)
      return () => {
        shop.do.saveInventoryItem('stock_c', { rate: 600 }, false, 30)
        shop.do.saveInventoryItem('stock_c', { counted: 8 }, false, 30)
        shop.do.saveInventoryItem('stock_c', { counted: 7.5 }, false, 8)
        shop.do.saveInventoryItem('stock_c', { counted: 7.5 }, false, 7.5)
        shop.do.deleteInventoryItem('stock_c', 7.5)
      }
    },
    [
      'Stock: Chicken | Stock 30 kg > 8 kg',
      'Stock: Chicken | Stock 8 kg > 7.5 kg',
      'Stock: Chicken delete | Stock 7.5 kg',
    ],
  ],
  [
    'a dish is sold for a rupee, and a size of another',
    (shop) => {
      const [small, ...sizes] = shop.dish('Chicken Tikka').sizes
      return () => {
        shop.do.changeMenuItem(shop.dish('Zinger').uid, { price: 1 })
        shop.do.changeMenuItem(shop.dish('Zinger').uid, { price: 650, desc: 'Crisp' })
        shop.do.changeMenuItem(shop.dish('Chicken Tikka').uid, { sizes: [{ ...small, p: 1 }, ...sizes] })
        shop.do.deleteMenuItem(shop.dish('Garlic').uid)
      }
    },
    [
      'Menu: Zinger Burger | Price 650 > 1',
      'Menu: Zinger Burger | Price 1 > 650',
      'Menu: Chicken Tikka Pizza | Small 650 > 1',
      'Menu: Garlic Naan delete | Price 120',
    ],
  ],
  [
    'an expense is lowered, and deleted',
    (shop) => {
      shop.do.saveRestaurantExpense('gas', { title: 'Gas', amount: 900 }, true)
      return () => {
        shop.do.saveRestaurantExpense('gas', { note: 'cylinder' })
        shop.do.saveRestaurantExpense('gas', { amount: 100 })
        shop.do.deleteRestaurantExpense(shop.tx((tx) => tx.find(expenses, 'uid', 'gas')!.id))
      }
    },
    ['Gas | Raqam 900 > 100', 'Gas delete | Raqam 100'],
  ],
])('the owner finds who did it, and what was there before: %s', (_, prepare, lines) => {
  expect(told(prepare)).toEqual(lines)
})
