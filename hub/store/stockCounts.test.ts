import { expect, test } from 'vitest'
import { commit } from './commit.ts'
import { HubStore } from './HubStore.ts'
import { readDocument } from './storedDocuments.ts'

interface Act {
  device: string
  /** pieces that are moved, or that lie there */
  moved?: number
  counted?: number
  at: number
}

/** The stock after these acts have arrived, each device's in their order; `known` is what its own books add. */
function stockAfter(acts: readonly Act[]): unknown {
  let now = 0
  const store = new HubStore(':memory:', { now: () => now, forwards: false })
  const set = { uid: 'p', name: 'Soap' }
  commit(store, [{ col: 'products', id: 'p', set, inc: { stockQuantity: 100 }, creates: true }], 'op:first0:1:0')
  now = 1000
  for (const { device, moved = 0, counted, at } of acts) {
    now += 10
    const inc = counted === undefined ? { stockQuantity: moved } : { stockQuantity: -1, corrected: -1 }
    commit(store, [{ col: 'products', id: 'p', inc, counted, age: now - at }], `op:${device}:${at}:${at}`)
  }
  const { data } = readDocument(store, 'products', 'p')
  store.close()
  return data?.stockQuantity
}

/** All orders in which two devices can be heard of. */
function* orders(a: readonly Act[], b: readonly Act[]): Generator<Act[]> {
  if (a.length === 0 || b.length === 0) return yield [...a, ...b]
  for (const rest of orders(a.slice(1), b)) yield [a[0], ...rest]
  for (const rest of orders(a, b.slice(1))) yield [b[0], ...rest]
}

test.each([
  ['a sale elsewhere before the count was counted with the rest', [{ at: 5, counted: 95 }], [{ at: 2, moved: -5 }], 95],
  ['a sale elsewhere after it leaves the shelf', [{ at: 5, counted: 95 }], [{ at: 7, moved: -5 }], 90],
  ['two count the same', [{ at: 5, counted: 90 }], [{ at: 6, counted: 90 }], 90],
  ['of two the later holds', [{ at: 5, counted: 92 }], [{ at: 6, counted: 90 }], 90],
  [
    'one looks twice',
    [
      { at: 5, counted: 92 },
      { at: 9, counted: 91 },
    ],
    [{ at: 6, counted: 90 }],
    91,
  ],
  [
    'both sell before, between and after',
    [
      { at: 1, moved: -1 },
      { at: 4, counted: 80 },
      { at: 5, moved: -2 },
      { at: 12, moved: -4 },
    ],
    [
      { at: 2, moved: -8 },
      { at: 8, moved: -16 },
      { at: 10, counted: 60 },
      { at: 14, moved: -32 },
    ],
    24,
  ],
])('%s, in whatever order it arrives', (_case, a: Omit<Act, 'device'>[], b: Omit<Act, 'device'>[], stock) => {
  const heard = orders(
    a.map((act) => ({ ...act, device: 'aaaaaa' })),
    b.map((act) => ({ ...act, device: 'bbbbbb' })),
  )
  for (const order of heard) expect([stockAfter(order), order]).toEqual([stock, order])
})

test('what a counter sells after its count, and sends to the internet server itself, leaves the shelf', () => {
  const acts = [
    { device: 'aaaaaa', at: 7, moved: -5 },
    { device: 'aaaaaa', at: 5, counted: 95 },
  ]
  expect(stockAfter(acts)).toBe(90)
})

test('a count from before its clock was put right by years counts as one of today', () => {
  const store = new HubStore(':memory:', { now: () => 5e11, forwards: false })
  const send = (device: string, write: object) =>
    commit(store, [{ col: 'products', id: 'p', ...write }], `op:${device}:1:1`)
  send('first0', { set: { uid: 'p', name: 'Soap' }, inc: { stockQuantity: 100 }, creates: true })
  send('bbbbbb', { inc: { stockQuantity: -40 }, age: 1000 })
  send('aaaaaa', { inc: { stockQuantity: -50, corrected: -50 }, counted: 50, age: 4e11 })
  send('cccccc', { inc: { stockQuantity: -5 }, age: 4e11 })
  expect(readDocument(store, 'products', 'p').data?.stockQuantity).toBe(45)
  store.close()
})

test('while the clock of the Main device has lost its years, sales and counts change the stock as ever', () => {
  let now = Date.UTC(2026, 11, 28)
  const store = new HubStore(':memory:', { now: () => now, forwards: false })
  const send = (device: string, number: number, write: object) => {
    commit(store, [{ col: 'products', id: 'p', age: 1000, ...write }], `op:${device}:1:${number}`)
    return readDocument(store, 'products', 'p').data?.stockQuantity
  }
  send('first0', 1, { set: { uid: 'p', name: 'Soap' }, inc: { stockQuantity: 100 }, creates: true })
  const count = (counted: number) => ({ inc: { stockQuantity: 1, corrected: 1 }, counted })
  const sale = { inc: { stockQuantity: -5 } }
  expect([send('bbbbbb', 1, sale), send('aaaaaa', 1, count(50))]).toEqual([95, 50])
  now = Date.UTC(2015, 0, 1)
  expect([send('bbbbbb', 2, sale), send('cccccc', 1, count(40)), send('bbbbbb', 3, sale)]).toEqual([45, 40, 35])
  now = Date.UTC(2026, 11, 29)
  expect([send('bbbbbb', 4, sale), send('aaaaaa', 2, count(20)), send('bbbbbb', 5, sale)]).toEqual([30, 20, 15])
  store.close()
})

test('a change has the time of the store, whatever the clock of its device says', () => {
  const store = new HubStore(':memory:', { now: () => 10_000_000, forwards: false })
  const set = { uid: 'b', deleted: false, updatedAt: 5 }
  commit(store, [{ col: 'hw_ord', id: 'b', set, creates: true, age: 1000 }], 'op:aaaaaa:1:5')
  expect(readDocument(store, 'hw_ord', 'b').data?.updatedAt).toBe(9_999_000)
  store.close()
})

test('who counts one product a thousand times in one request is refused before its long history is read as often', () => {
  const store = new HubStore(':memory:', { now: () => 1000, forwards: false })
  const move = { col: 'products', id: 'p', inc: { stockQuantity: -1 } }
  commit(store, Array(1000).fill(move), 'op:first0:1:0')
  expect(() => commit(store, Array(1000).fill({ ...move, counted: 5 }), 'op:other0:1:0')).toThrow('too much')
  expect(commit(store, [{ ...move, counted: 5 }], 'op:other0:2:0')).toMatchObject({ count: 1 })
  store.close()
})
