import { expect, test } from 'vitest'
import { stockByCount } from './stockCount.ts'

test.each([
  ['two of ten sold after the count stay sold', '10', 8],
  ['one that was missing stays missing', '9', 7],
  ['an emptied field says nothing', '', 8],
])('%s', (_name, text, stock) => expect(stockByCount({ stockQuantity: 8 }, { text, stock: 10 })).toBe(stock))
