import { expect, test } from 'vitest'
import { linesSince } from './linesSince.ts'

test("what is scanned while a bill is being stored is the next customer's, at its usual rate", () => {
  const pipe = { key: 0, item: 'pipe', qty: 2, price: 90 }
  const tap = { key: 1, item: 'tap', qty: 1 }
  expect(linesSince([pipe, tap], [pipe, tap])).toEqual([])
  expect(linesSince([pipe, tap], [{ ...pipe, qty: 3 }, tap, { key: 2, item: 'bulb', qty: 1 }])).toEqual([
    { key: 0, item: 'pipe', qty: 1 },
    { key: 2, item: 'bulb', qty: 1 },
  ])
})
