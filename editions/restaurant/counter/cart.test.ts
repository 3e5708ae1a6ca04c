import { expect, test } from 'vitest'
import { restaurantOrders } from '../orders/order.ts'
import { addToBill, addToCart, changeCart, clearCart, orderCart } from './cart.ts'

const add = (n: string) => addToCart({ m: '', n, s: '', p: 100, c: 0, q: 1, note: '', st: 'Kitchen' })

test('what is added while an order is being sent is on the next one', () => {
  add('Naan')
  changeCart({ table: 'table_1' })
  const sent = orderCart.get()
  for (const dish of ['Naan', 'Cola']) add(dish)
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

test('what is being put together for one table does not go on the bill of another', async () => {
  clearCart()
  add('Zinger')
  changeCart({ table: 'table_3' })
  await addToBill(restaurantOrders.make({ table: 'table_2' }, 'order_1'), async () => {
    add('Cola')
    expect(orderCart.get()).toMatchObject({ attached: 'order_1', lines: [{ n: 'Cola' }] })
    clearCart()
  })
  expect(orderCart.get()).toMatchObject({ attached: '', table: 'table_3', lines: [{ n: 'Zinger' }] })
})
