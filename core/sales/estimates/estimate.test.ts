import { expect, test } from 'vitest'
import { estimates } from './estimate.ts'

test('a loosely stored estimate is read as far as it makes sense', () => {
  const data = { no: '7', lines: [{ q: '2', r: 5, i: '3.9', w: 1 }, 'x'] }
  expect(estimates.read({ collection: 'offers', uid: 'es_1', updatedAt: 0, data })).toMatchObject({
    no: 7,
    lines: [{ q: 2, r: 5, i: 3, w: false }],
  })
})
