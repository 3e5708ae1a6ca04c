import { expect, test } from 'vitest'
import { testShop } from '../testShop.ts'
import { changedItems, mergeList, withIds } from './listItems.ts'

const list = (text: string) => text.split(' ').map((word) => ({ id: word[0], text: word }))

/** `a` and `b` are lines, `a2` is the line `a` after a change. */
test.each([
  ['two lines added at once', 'a b', 'a b x', 'a b y', 'a b x y'],
  ['one changed, another one removed', 'a b c', 'a2 b c', 'a b', 'a2 b'],
  ['one changed that somebody has removed', 'a b', 'a', 'a b2', 'a b2'],
  ['one added between the others, and one behind them', 'a b', 'a b x', 'a y b', 'a y b x'],
  ['a new order, and a new line', 'a b c', 'a b x c', 'c a b', 'c a b x'],
])('%s', (_, before, stored, written, merged) => {
  expect(mergeList(list(stored), list(written), changedItems(list(before), list(written))!)).toEqual(list(merged))
})

test('a list of any length is merged at once: the server of all shops does it', () => {
  const many = (name: string) => Array.from({ length: 60_000 }, (_, at) => ({ id: `${name}${at}` }))
  const rights = Object.fromEntries(many('right').map(({ id }) => [id, true]))
  expect(mergeList(many('a'), many('b'), ['b1'])).toHaveLength(60_001)
  expect(mergeList(rights, rights, Object.keys(rights).reverse())).toEqual(rights)
})

test('a line whose keys are only in another order is no change, and who writes it brings back nothing', () => {
  expect(changedItems([{ id: 'a', size: { w: 1, l: 2 } }], [{ size: { l: 2, w: 1 }, id: 'a' }, ...list('b')])).toEqual([
    'b',
  ])
})

test('of two people who change different rights of one user both have changed them', () => {
  const before = { discount: true, reports: false }
  const written = { discount: true, reports: true }
  expect(mergeList({ reports: false }, written, changedItems(before, written)!)).toEqual({ reports: true })
})

test('a form that knows no ids gives each line back its own, and so changes only what the user changed', () => {
  const { tx } = testShop()
  const line = (name: string, qty: number) => ({ name, qty })
  const stored = tx((open) => withIds(open, [line('oil', 1), line('oil', 5), line('belt', 1)]))
  expect(new Set(stored.map(({ id }) => id)).size).toBe(3)
  const [first, second, belt] = stored
  const saved = tx((open) => withIds(open, [line('plug', 1), line('oil', 5), line('oil', 2), belt], stored))
  expect(saved).toEqual([{ ...line('plug', 1), id: expect.any(String) }, second, { ...first, qty: 2 }, belt])
  expect(changedItems(stored, saved)).toHaveLength(2)
})
