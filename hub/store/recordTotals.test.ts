import { expect, onTestFinished, test } from 'vitest'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { commit } from './commit.ts'
import { HubStore } from './HubStore.ts'
import { nextInOutbox } from './outbox.ts'
import { readDocument } from './storedDocuments.ts'

function newStore(forwards = true) {
  const store = new HubStore(':memory:', { forwards })
  onTestFinished(() => store.close())
  return store
}

const riceIn = (store: HubStore) => readDocument(store, 'products', 'rice')
const rice = (store: HubStore) => riceIn(store).data!
const sell = (store: HubStore, device: string, number: number, count: number, marks?: SyncWrite['marks']) =>
  commit(store, [{ col: 'products', id: 'rice', inc: { stockQuantity: -count }, marks }], `op:${device}:${number}:1`)

/** What a device that has read the record at one store brings to another. */
function bring(from: HubStore, to: HubStore, device: string): void {
  const { data: set, marks } = riceIn(from)
  const write = { col: 'products', id: 'rice', set, marks, joins: true, onlyIfMissing: true }
  commit(to, [write], `all:${device}:${to.rev}:0`)
}

const begun = { name: 'Rice', stockQuantity: 40, deleted: false }

test.each<[string, SyncWrite, key: string]>([
  ['made here', { col: 'products', id: 'rice', set: begun, inc: {}, creates: true }, 'op:owner:1:1'],
  ['that came with an upload', { col: 'products', id: 'rice', set: begun }, 'all:owner:1:0'],
])('two Main devices that worked apart have the sales of both once: a product %s', (_, product, key) => {
  const [old, next] = [newStore(), newStore()]
  commit(old, [product], key)
  sell(old, 'anna', 1, 1)
  bring(old, next, 'bilal')
  // Nobody else has heard of this one.
  sell(old, 'anna', 2, 2)
  sell(next, 'bilal', 1, 3)
  sell(next, 'anna', 3, 4, { totals: { 'anna/0': [2, { stockQuantity: -3 }] } })
  bring(next, old, 'bilal')
  expect(rice(old).stockQuantity).toBe(30)
  bring(old, next, 'anna')
  bring(next, old, 'bilal')
  expect([old, next].map((store) => rice(store).stockQuantity)).toEqual([30, 30])
})

test('a change that somebody’s data has brought here already counts no second time when it comes by itself', () => {
  const [main, server] = [newStore(), newStore()]
  commit(main, [{ col: 'products', id: 'rice', set: begun }], 'all:owner:1:0')
  bring(main, server, 'owner')
  main.database.exec('DELETE FROM outbox')
  sell(main, 'anna', 1, 5)
  const { op_key, writes } = nextInOutbox(main)!
  bring(main, server, 'bilal')
  commit(server, JSON.parse(writes), op_key)
  expect(rice(server).stockQuantity).toBe(35)
  sell(server, 'anna', 2, 5)
  expect(rice(server).stockQuantity).toBe(30)
})

test.each([
  ['before', true],
  ['before', undefined],
  ['after', true],
  ['after', undefined],
])('so it is with a whole record that the store had not got and that comes %s the change: %s', (order, joins) => {
  const [main, server] = [newStore(), newStore()]
  commit(main, [{ col: 'products', id: 'rice', set: begun }], 'all:owner:1:0')
  main.database.exec('DELETE FROM outbox')
  sell(main, 'anna', 1, 5)
  const { op_key, writes } = nextInOutbox(main)!
  const { data: set, marks } = riceIn(main)
  const whole = [{ col: 'products', id: 'rice', set, marks, joins, onlyIfMissing: true }]
  const deliver = [() => commit(server, whole, 'all:bilal:1:0'), () => commit(server, JSON.parse(writes), op_key)]
  for (const bringNext of order === 'before' ? deliver : deliver.toReversed()) bringNext()
  expect(rice(server).stockQuantity).toBe(35)
})

test('a sale that was refused for a while counts after later ones, also at a store that has lost those', () => {
  const [main, server] = [newStore(), newStore()]
  for (const store of [main, server]) commit(store, [{ col: 'products', id: 'rice', set: begun }], 'all:owner:1:0')
  main.database.exec('DELETE FROM outbox')
  sell(main, 'anna', 2, 3)
  sell(main, 'anna', 1, 5)
  const waiting = main.database.all<{ op_key: string; writes: string }>(
    'SELECT op_key, writes FROM outbox ORDER BY seq',
  )
  for (const { op_key, writes } of waiting.toReversed()) commit(server, JSON.parse(writes), op_key)
  expect(rice(server).stockQuantity).toBe(32)
})

test('a sale that never reached the Main device is not taken for the next one that does', () => {
  const [main, server, next] = [newStore(), newStore(), newStore()]
  for (const store of [main, server]) commit(store, [{ col: 'products', id: 'rice', set: begun }], 'all:owner:1:0')
  main.database.exec('DELETE FROM outbox')
  const tried = { col: 'products', id: 'rice', inc: { stockQuantity: -5 } }
  commit(server, [tried], 'op:anna:1:1')
  sell(main, 'anna', 2, 3)
  bring(server, next, 'bilal')
  const { op_key, writes } = nextInOutbox(main)!
  commit(next, JSON.parse(writes), op_key)
  expect(rice(next).stockQuantity).toBe(32)
})

test('a store that was put back still knows who has sold since, once it has again what it had lost', () => {
  const [store, next] = [newStore(), newStore()]
  commit(store, [{ col: 'products', id: 'rice', set: begun }], 'all:owner:1:0')
  sell(store, 'cara', 1, 3)
  bring(store, next, 'bilal')
  sell(next, 'dora', 1, 4)
  const marks = { totals: { 'anna/0': [1, { stockQuantity: -2 }] } }
  const known = { col: 'products', id: 'rice', set: { ...begun, stockQuantity: 38 }, marks, joins: true }
  commit(store, [{ ...known, onlyIfMissing: true }], 'all:bilal:1:0')
  bring(next, store, 'cara')
  expect(rice(store).stockQuantity).toBe(31)
})

test('a store that was put back counts once what it had lost, hears with the next change, and gets again with somebody’s data', () => {
  const store = newStore()
  commit(store, [{ col: 'products', id: 'rice', set: begun }], 'all:owner:1:0')
  const marks = { totals: { 'anna/0': [1, { stockQuantity: -2 }] } }
  const next = { col: 'products', id: 'rice', inc: { stockQuantity: -3 }, marks }
  commit(store, [next], 'op:anna:2:1')
  expect(rice(store).stockQuantity).toBe(35)
  const known = { col: 'products', id: 'rice', set: { ...begun, stockQuantity: 38 }, marks, joins: true }
  commit(store, [{ ...known, onlyIfMissing: true }], 'all:bilal:1:0')
  expect(rice(store).stockQuantity).toBe(35)
})

test.each<[string, hear: (server: HubStore, deliver: () => void) => void]>([
  ['lost', () => {}],
  [
    'got from the counter itself',
    (server, deliver) => {
      sell(server, 'anna', 1, 5)
      deliver()
    },
  ],
])('the internet server hears with the next sale of one that it has %s', (_, hear) => {
  const [main, server] = [newStore(), newStore()]
  const deliver = () => {
    const { op_key, writes } = nextInOutbox(main)!
    commit(server, JSON.parse(writes), op_key)
  }
  const forget = () => main.database.exec('DELETE FROM outbox')
  for (const store of [main, server]) commit(store, [{ col: 'products', id: 'rice', set: begun }], 'all:owner:1:0')
  forget()
  sell(main, 'anna', 1, 5)
  hear(server, deliver)
  forget()
  sell(main, 'anna', 2, 3)
  deliver()
  expect(rice(server).stockQuantity).toBe(32)
})

test('figures of which nobody can tell what is in them stay', () => {
  const [old, next] = [newStore(), newStore()]
  commit(old, [{ col: 'products', id: 'rice', set: begun }], 'all:owner:1:0')
  commit(next, [{ col: 'products', id: 'rice', set: { ...begun, stockQuantity: 12 } }], 'all:owner:1:0')
  sell(next, 'anna', 1, 2)
  bring(next, old, 'anna')
  expect(rice(old).stockQuantity).toBe(40)
})

test('counts of a shelf, and presses that count once, do not make a record longer for ever', () => {
  const store = newStore()
  commit(store, [{ col: 'products', id: 'rice', set: begun }], 'all:owner:1:0')
  for (let week = 1; week <= 200; week++) {
    const counted = { col: 'products', id: 'rice', inc: { stockQuantity: 1, corrected: 1 }, counted: 40 + week, age: 0 }
    commit(store, [counted], `op:anna:${week}:${week}`)
    const by = `op:anna:${1000 + week}:${week}`
    commit(store, [{ col: 'products', id: 'rice', inc: { stockQuantity: 1 }, by }], `once:bill${week}@0`)
  }
  expect(Object.keys(riceIn(store).marks.totals)).toHaveLength(21)
})

test('of two who delete one payment at two stores the second counts nowhere once these have met', () => {
  const stores = [newStore(), newStore()]
  const payment = { col: 'offers', id: 'rp_one' } as const
  const remove = (store: HubStore, device: string, version: number) => {
    const by = `op:${device}:1:${version}`
    const ended = { ...payment, set: { deleted: true }, edit: true, by }
    commit(store, [{ col: 'products', id: 'rice', inc: { stockQuantity: -1 }, by }, ended], `once:rp_one@${version}`)
  }
  for (const store of stores)
    commit(
      store,
      [
        { col: 'products', id: 'rice', set: begun },
        { ...payment, set: { amount: 1 } },
      ],
      'all:owner:1:0',
    )
  const [main, server] = stores
  remove(server, 'anna', 1)
  remove(main, 'bilal', 2)
  remove(server, 'bilal', 2)
  bring(main, server, 'cara')
  bring(server, main, 'cara')
  expect(stores.map((store) => rice(store).stockQuantity)).toEqual([39, 39])
})

/** Two stores that have the same product and nothing to send. */
function twoStores() {
  const stores = [newStore(), newStore(false)]
  for (const store of stores) {
    commit(store, [{ col: 'products', id: 'rice', set: begun }], 'all:owner:1:0')
    store.database.exec('DELETE FROM outbox')
  }
  return stores
}

test('a sale that a Main device gets after somebody has brought it counts once, there and at the internet server', () => {
  const [main, server] = twoStores()
  const [old] = twoStores()
  sell(old, 'anna', 1, 5)
  bring(old, main, 'bilal')
  sell(main, 'anna', 1, 5)
  const waiting = main.database.all<{ op_key: string; writes: string }>(
    'SELECT op_key, writes FROM outbox ORDER BY seq',
  )
  for (const { op_key, writes } of waiting) commit(server, JSON.parse(writes), op_key)
  expect([main, server].map((store) => rice(store).stockQuantity)).toEqual([35, 35])
})

test.each(['sale', 'count'] as const)(
  'a %s that comes by itself after somebody has brought it has its place among the counts',
  (brought) => {
    const [main, server] = twoStores()
    const soldLater = brought === 'sale'
    const acts = {
      sale: { inc: { stockQuantity: -5 }, age: soldLater ? 1000 : 3000 },
      count: { inc: { stockQuantity: -5, corrected: -5 }, counted: 35, age: 2000 },
    }
    const send = (store: HubStore, act: 'sale' | 'count') =>
      commit(store, [{ col: 'products', id: 'rice', ...acts[act] }], `op:${act}:1:1`)
    send(main, brought)
    bring(main, server, 'cara')
    send(server, brought)
    send(server, soldLater ? 'count' : 'sale')
    expect(rice(server).stockQuantity).toBe(soldLater ? 30 : 35)
  },
)

test('of two returns of one bill that of the internet server counts, whatever is brought there', () => {
  const [main, server] = twoStores()
  const giveBack = (store: HubStore, device: string, at: number, pieces: number) => {
    const by = `op:${device}:1:${at}`
    commit(store, [{ col: 'products', id: 'rice', inc: { stockQuantity: pieces }, by }], 'once:bill@0')
  }
  giveBack(server, 'anna', 1, 2)
  giveBack(main, 'bilal', 2, 3)
  bring(main, server, 'cara')
  expect(rice(server).stockQuantity).toBe(42)
})

test('a payment whose deletion came with somebody’s data is not deleted once more', () => {
  const [main, server] = twoStores()
  const payment = { col: 'offers', id: 'rp_one' } as const
  const made = { ...payment, set: { amount: 1 } }
  const remove = (store: HubStore, device: string, version: number) => {
    const by = `op:${device}:1:${version}`
    const ended = { ...payment, set: { deleted: true }, edit: true, by }
    commit(store, [{ col: 'products', id: 'rice', inc: { stockQuantity: -1 }, by }, ended], `once:rp_one@${version}`)
  }
  for (const store of [main, server]) commit(store, [made], 'all:owner:2:0')
  remove(main, 'anna', 1)
  bring(main, server, 'cara')
  const { data: set, marks } = readDocument(main, payment.col, payment.id)
  commit(server, [{ ...payment, set, marks, joins: true, onlyIfMissing: true }], 'all:cara:9:0')
  remove(server, 'bilal', 2)
  expect(rice(server).stockQuantity).toBe(39)
})
