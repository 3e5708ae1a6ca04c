/*
 * Checks two rules of the shared cart: dishes added during a sending stay for the next order, and
 * a cart begun for one place returns after a visit to another's bill. Both tests use the module's
 * single orderCart, so the second clears it first.
 */
import { expect, test } from 'vitest'
import { restaurantOrders } from '../orders/order.ts'
import { addToBill, addToCart, changeCart, clearCart, orderCart } from './cart.ts'

const add = (n: string) => addToCart({ m: '', n, s: '', p: 100, c: 0, q: 1, note: '', st: 'Kitchen' })

test('what is added while an order is being sent is on the next one', () => {
  add('Naan')
  changeCart({ table: 'table_1' })
  const sent = orderCart.get()
  for (const dish of ['Naan', 'Cola']) add(dish)
  // The cart now holds 2 Naan and 1 Cola, and 1 Naan was sent. The difference stays: 1 Naan under
  // a new id, and the Cola.
  clearCart(sent.lines)
  const next = orderCart.get()
  expect(next).toMatchObject({
    table: '',
    lines: [
      { n: 'Naan', q: 1 },
      { n: 'Cola', q: 1 },
    ],
  })
  // an order that has a line of this id was sent already
  expect(next.lines[0].id).not.toBe(sent.lines[0].id)
})

test.each([{ type: 'dine', table: 'table_3' }, { type: 'take' }] as const)(
  'what is being put together for %o does not go on the bill of another',
  async (place) => {
    clearCart()
    add('Zinger')
    changeCart(place)
    await addToBill(restaurantOrders.make({ table: 'table_2' }, 'order_1'), async (othersWait) => {
      add('Cola')
      expect([othersWait, orderCart.get()]).toMatchObject([true, { attached: 'order_1', lines: [{ n: 'Cola' }] }])
      clearCart()
    })
    expect(orderCart.get()).toMatchObject({ attached: '', ...place, lines: [{ n: 'Zinger' }] })
  },
)
