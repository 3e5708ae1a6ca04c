import { expect, test } from 'vitest'
import { addToCart, changeCart, clearCart, orderCart } from './cart.ts'

test('what is added while an order is being sent is on the next one', () => {
  const add = (n: string) => addToCart({ m: '', n, s: '', p: 100, c: 0, q: 1, note: '', st: 'Kitchen' })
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
