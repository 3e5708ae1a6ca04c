import { existsSync, mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Fields } from '#core/database/documents/collections.ts'
import { maxBatchBytes, type SyncAnswer, type SyncWrite } from '#core/sync/protocol.ts'
import { applyCloudDocs } from '../cloud/applyCloudDocs.ts'
import { addDevice, checkToken, pairedDevices } from '../wifi/pairedDevices.ts'
import { bindAccount } from './bindAccount.ts'
import { pullJson, syncJson } from './changesJson.ts'
import { cloudCursor } from './cloudCursors.ts'
import { commit } from './commit.ts'
import { HubStore } from './HubStore.ts'
import { nextInOutbox, outboxCount, outboxDone } from './outbox.ts'
import { recordCount } from './storedDocuments.ts'

let store: HubStore
beforeEach(() => {
  store = new HubStore(':memory:')
})

const pull = (col: string, since = 0, limit = 0) => JSON.parse(pullJson(store, col, since, limit))
const sync = (cursors: object, limit = 0): Extract<SyncAnswer, { changed: true }> =>
  JSON.parse(syncJson(store, 0, cursors, limit))
const put = (col: string, id: string, set: Fields) => ({ col, id, set }) as SyncWrite
const add = (id: string, inc: Record<string, number>): SyncWrite => ({ col: 'products', id, inc })
const many = (col: string, count: number, data: Fields = {}) => {
  const writes = Array.from({ length: count }, (_, number) => put(col, `${number}`, data))
  for (let at = 0; at < count; at += 1000) commit(store, writes.slice(at, at + 1000))
}

test.each<[string, SyncWrite[], Fields]>([
  [
    'fields not named stay',
    [put('products', 'p', { a: 1, b: { c: 1 } }), put('products', 'p', { b: {} })],
    { a: 1, b: {} },
  ],
  ['additions start from 0', [add('p', { n: 2 })], { n: 2 }],
  ['an addition to a text starts from 0', [put('products', 'p', { n: '5' }), add('p', { n: 1 })], { n: 1 }],
  ['fractions do not drift', [add('p', { n: 0.1 }), add('p', { n: 0.2 })], { n: 0.3 }],
  ['set and add in one write', [{ ...put('products', 'p', { n: 5 }), inc: { n: 2 } }], { n: 7 }],
  [
    'create-only leaves what is there',
    [put('products', 'p', { n: 1 }), { ...put('products', 'p', { n: 2 }), onlyIfMissing: true }],
    { n: 1 },
  ],
  [
    'create-only completes a product of which only sales have come',
    [
      add('p', { stockQuantity: -2 }),
      { ...put('products', 'p', { name: 'Chai', stockQuantity: 100 }), onlyIfMissing: true },
    ],
    { name: 'Chai', stockQuantity: 98 },
  ],
  [
    'create-only completes a bill of which only the return has come',
    [
      put('sales', 'b', { isReturned: true }),
      { ...put('sales', 'b', { billNumber: 'K7M-1', isReturned: false }), onlyIfMissing: true },
    ],
    { billNumber: 'K7M-1', isReturned: true },
  ],
])('%s', (_, writes, data) => {
  commit(store, writes)
  expect(pull(writes[0].col).docs[0].data).toEqual(data)
})

test.each(['b', 'bc'])('a creation brings back no uploaded copy that %s removed; entering it again does', (by) => {
  const order = put('qd_ord', 'o', { table: 4, deleted: false })
  commit(store, [{ ...order, onlyIfMissing: true }], 'all:a:1:0')
  for (const device of by) commit(store, [put('qd_ord', 'o', { deleted: true })], `op:${device}:1:1`)
  commit(store, [{ ...order, creates: true }], 'op:a:1:1')
  expect(pull('qd_ord').docs[0].data).toEqual({ deleted: true })
  commit(store, [order], 'op:a:2:1')
  expect(pull('qd_ord').docs[0].data).toEqual(order.set)
})

test('a removal that came with an upload holds against the creation that it has overtaken', () => {
  const order = put('qd_ord', 'o', { table: 4, deleted: false })
  commit(store, [put('qd_ord', 'o', { deleted: true })], 'all:a:1:0')
  commit(store, [{ ...order, creates: true }], 'op:a:1:1')
  expect(pull('qd_ord').docs[0].data).toEqual({ deleted: true })
  commit(store, [order], 'op:a:2:1')
  expect(pull('qd_ord').docs[0].data).toEqual(order.set)
})

const rice = { name: 'Rice', unit: 'Kg', purchasePrice: 90, salePrice: 100, wholesalePrice: 98, deleted: false }
const inBags = { unit: 'Bag', purchasePrice: 4500, salePrice: 5000, wholesalePrice: 4900 }

test.each<[string, [change: string, edited: Fields, known?: Fields, minutesAgo?: number][], Fields]>([
  [
    'leaves what others have changed',
    [
      ['a:2', { salePrice: 110 }],
      ['b:1', { purchasePrice: 95 }],
    ],
    { ...rice, salePrice: 110, purchasePrice: 95 },
  ],
  [
    'gives a bag no cost of a kilogram, and leaves the bag',
    [
      ['a:2', inBags],
      ['b:1', { name: 'Basmati', purchasePrice: 95 }],
    ],
    { ...rice, ...inBags, name: 'Basmati' },
  ],
  [
    'that sells by the bag keeps no rate of a kilogram',
    [
      ['b:1', { name: 'Basmati', purchasePrice: 95, wholesalePrice: 97 }],
      ['a:2', { unit: 'Bag', salePrice: 5000 }],
    ],
    { ...rice, name: 'Basmati', unit: 'Bag', salePrice: 5000 },
  ],
  [
    'that gives a bag its rate counts also when it comes before the one that made it a bag',
    [
      ['a:3', { salePrice: 5200 }, inBags],
      ['a:2', inBags],
    ],
    { ...rice, ...inBags, salePrice: 5200 },
  ],
  [
    'that comes late brings back nothing that was removed meanwhile',
    [
      ['a:3', { salePrice: 110 }],
      ['b:1', { deleted: true }],
      ['a:2', { purchasePrice: 95 }],
    ],
    { deleted: true },
  ],
  [
    'holds against older ones, also when those of its own device come late',
    [
      ['a:3', { salePrice: 130 }, {}, 1],
      ['a:1', { salePrice: 110 }, {}, 4],
      ['a:2', { salePrice: 115 }, {}, 3],
      ['b:1', { salePrice: 120 }, {}, 2],
    ],
    { ...rice, salePrice: 130 },
  ],
  [
    'that gives a bag its rate counts, though somebody has since given one to the kilogram',
    [
      ['a:2', inBags, {}, 3],
      ['b:1', { salePrice: 120 }, {}, 1],
      ['a:3', { salePrice: 5200 }, inBags, 2],
    ],
    { ...rice, ...inBags, salePrice: 5200 },
  ],
])('an edit of a record %s', (_, edits, data) => {
  commit(store, [{ ...put('products', 'p', rice), creates: true }], 'op:a:1:1')
  for (const [change, edited, known, minutesAgo = 0] of edits) {
    const changed = edited.deleted ? undefined : Object.keys(edited)
    const write = { ...put('products', 'p', { ...rice, ...known, ...edited }), changed, age: minutesAgo * 60_000 }
    commit(store, [write], `op:${change}:1`)
  }
  expect(pull('products').docs[0].data).toEqual(data)
})

test.each<[string, edited: Fields, Fields]>([
  ['keeps its price', { salePrice: 110 }, { ...rice, salePrice: 110, purchasePrice: 95 }],
  ['stays in bags, and takes no cost of a kilogram', inBags, { ...rice, ...inBags }],
])('a product that was edited elsewhere before the write that makes it arrives %s', (_, edited, data) => {
  const edit = (fields: Fields) => ({ ...put('products', 'p', { ...rice, ...fields }), changed: Object.keys(fields) })
  commit(store, [edit(edited)], 'op:b:1:1')
  commit(store, [{ ...put('products', 'p', rice), inc: { stockQuantity: 10 }, creates: true }], 'op:a:1:1')
  commit(store, [edit({ purchasePrice: 95 })], 'op:a:2:1')
  expect(pull('products').docs[0].data).toEqual({ ...data, stockQuantity: 10 })
})

test('a price counts after a restored backup, also when its device’s clock was put right since', () => {
  const edit = (salePrice: number) => ({ ...put('products', 'p', { ...rice, salePrice }), changed: ['salePrice'] })
  commit(store, [put('products', 'p', rice)], 'put:a:1:0')
  commit(store, [edit(110)], 'op:b:1:1')
  commit(store, [put('products', 'p', rice)], 'put:a:2:0')
  commit(store, [{ ...edit(120), age: 60_000 }], 'op:c:1:1')
  expect(pull('products').docs[0].data.salePrice).toBe(120)
})

test('a product that was deleted elsewhere before the write that makes it arrives stays deleted', () => {
  commit(store, [put('products', 'p', { deleted: true })], 'op:b:1:1')
  commit(store, [{ ...put('products', 'p', rice), creates: true }], 'op:a:1:1')
  expect(pull('products').docs[0].data).toEqual({ deleted: true })
})

test('of two who take one job the first keeps it, and a late press takes no step back', () => {
  const steps = ['new', 'cooking', 'ready', 'served']
  const numbers = { a: 1, b: 0 }
  const write = (device: 'a' | 'b', given: Partial<SyncWrite>) =>
    commit(store, [{ col: 'qd_ord', id: 'kot', ...given } as SyncWrite], `op:${device}:${++numbers[device]}:1`)
  const move = (device: 'a' | 'b', status: string, more: Fields) => {
    write(device, { edit: true, set: { status, ...more }, onlyFrom: { status: steps.slice(0, steps.indexOf(status)) } })
    return pull('qd_ord').docs[0].data
  }
  write('a', { set: { status: 'new' } })
  move('a', 'cooking', { cook: 'Ustad' })
  expect(move('b', 'cooking', { cook: 'Bilal' })).toEqual({ status: 'cooking', cook: 'Ustad' })
  const ready = { status: 'ready', cook: 'Ustad', readyAt: 5 }
  expect(move('b', 'ready', { readyAt: 5 })).toEqual(ready)
  expect(move('a', 'cooking', { cook: 'Ustad', acceptedAt: 9 })).toEqual(ready)
  // The first press was sent only now, with what the second one had made of the ticket.
  move('b', 'served', {})
  expect(move('b', 'served', { servedAt: 7 })).toEqual({ ...ready, status: 'served', servedAt: 7 })
})

test('a shop keeps the kind of business it chose first', () => {
  commit(store, [put('profile', 'main', { businessType: 'general' })])
  commit(store, [put('profile', 'main', { businessType: 'mobile', city: 'Lahore' })])
  expect(pull('profile').docs[0].data).toEqual({ businessType: 'general', city: 'Lahore' })
})

test('a batch that comes again changes nothing, a refused one neither', () => {
  const sale = [add('p', { stockQuantity: -1 })]
  expect(commit(store, sale, 'op:1')).toEqual({ ok: true, rev: 1, count: 1 })
  expect(commit(store, sale, 'op:1')).toEqual({ ok: true, duplicate: true, kept: 1 })
  expect(() => commit(store, [...sale, put('products', 'a/b', {})], 'op:2')).toThrow('Invalid write #1.')
  expect(() => commit(store, [add('p', { n: Number.NaN })], 'op:3')).toThrow('Invalid increment in write #0.')
  expect(commit(store, [], 'op:4')).toEqual({ ok: true, rev: 1, count: 0 })
  expect(pull('products').docs).toEqual([{ id: 'p', rev: 1, data: { stockQuantity: -1 } }])
  expect(outboxCount(store)).toBe(1)
})

test('answers are bounded by count', () => {
  many('products', 2500)
  many('sales', 2500)
  expect([0, 2000, 5000, -1].map((limit) => pull('products', 0, limit).docs.length)).toEqual([1000, 2000, 2000, 1])
  expect(pull('products', 9000)).toMatchObject({ last: 9000, more: false, docs: [] })
  const { cols, more } = sync({ products: 0, sales: 0, expenses: 0 }, 2000)
  expect(more).toBe(true)
  expect(Object.entries(cols).map(([col, page]) => [col, page.docs.length, page.more])).toEqual([
    ['products', 2000, true],
    ['sales', 1000, true],
    ['expenses', 0, true],
  ])
})

test('answers are bounded by size, and a document larger than that still comes', () => {
  many('products', 20, { imageUrl: 'x'.repeat(maxBatchBytes / 10.5) })
  commit(store, [put('imei', 'big', { photo: 'x'.repeat(2 * maxBatchBytes) })])
  const first = pull('products')
  expect(first.docs.length).toBe(10)
  expect(pull('products', first.last)).toMatchObject({ more: false, last: 20 })
  expect(pull('imei')).toMatchObject({ more: false, last: 21 })
  expect(sync({ products: 0, imei: 0 }).cols.imei).toMatchObject({ last: 0, more: true, docs: [] })
})

test('a download waits for the upload', () => {
  commit(store, [put('products', 'p', { n: 5 })], 'op:1')
  const docs = [{ id: 'p', data: { n: 5 } }, { id: 'q', data: { n: 1 } }, { id: '../x' }]
  expect(applyCloudDocs(store, 'products', docs, 70)).toBe(false)
  expect(cloudCursor(store, 'products')).toBe(0)
  outboxDone(store, nextInOutbox(store)!.seq)
  expect(applyCloudDocs(store, 'products', docs, 70)).toBe(true)
  expect(pull('products').docs.map((doc: { id: string; rev: number }) => [doc.id, doc.rev])).toEqual([
    ['p', 2],
    ['q', 3],
  ])
  expect(cloudCursor(store, 'products')).toBe(70)
})

test('a device that pairs again has one place, and its old token ends', () => {
  const old = addDevice(store, 'Counter 2', 'install-2', '192.168.1.7')
  const token = addDevice(store, '', 'install-2', '')
  expect([old, token, store.localToken, ''].map((each) => checkToken(store, each, '192.168.1.8'))).toEqual([
    undefined,
    'Device',
    'this device',
    undefined,
  ])
  expect(pairedDevices(store)).toMatchObject([{ token, ip: '192.168.1.8' }])
})

test('another account finds an empty store, and unsent changes of the last one are kept aside', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const folder = mkdtempSync(join(tmpdir(), 'hub-store-'))
  const file = join(folder, 'hub/lan_hub.sqlite')
  store = new HubStore(file)
  bindAccount(store, 'a')
  commit(store, [put('products', 'p', { n: 1 })], 'op:1')
  const { hubId, localToken } = store
  store.close()
  store = new HubStore(file)
  bindAccount(store, 'a')
  expect([store.hubId, recordCount(store)]).toEqual([hubId, 1])
  bindAccount(store, 'b')
  expect([recordCount(store), outboxCount(store), store.localToken]).toEqual([0, 0, localToken])
  expect(store.hubId).not.toBe(hubId)
  store.close()
  const kept = readdirSync(join(folder, 'hub')).find((name) => name.endsWith('.unsent'))!
  expect(existsSync(join(folder, 'hub', kept))).toBe(true)
  const copy = new HubStore(join(folder, 'hub', kept))
  expect([copy.meta('owner_uid'), outboxCount(copy)]).toEqual(['a', 1])
  copy.close()
  rmSync(folder, { recursive: true })
})

test('a Main device that sends everything to a store put back does not bring back what was left out there since', () => {
  commit(store, [put('sales', 'old', { billNumber: '1' })])
  for (const device of ['first', 'second']) {
    const exchange = [put('sales', 'old', { isReturned: true }), put('sales', device, { billNumber: device })]
    const press = exchange.map((write) => ({ ...write, by: `op:${device}:1:1`, deed: 'Bill 1 ki wapsi' }))
    commit(store, press, 'once:old@0')
  }
  const own = put('sales', 'second', { billNumber: 'second' })
  commit(store, [{ ...own, onlyIfMissing: true, joins: true }], 'all:main:1')
  const bills = pull('sales').docs.filter(({ data }: { data: Fields }) => !data.deleted)
  expect(bills.map(({ id }: { id: string }) => id)).toEqual(['first', 'old'])
})

test('the keys of applied changes are kept for as long as a device may send them again, and no longer', () => {
  let now = Date.UTC(2026, 0, 1)
  store = new HubStore(':memory:', { now: () => now })
  const count = () => store.database.all('SELECT 1 FROM applied_ops').length
  const sell = (key: string) => commit(store, [add('p', { stockQuantity: -1 })], key)
  sell('first')
  now += 300 * 86_400_000
  expect([sell('first'), sell('second'), count()]).toMatchObject([{ duplicate: true }, { count: 1 }, 2])
  now += 200 * 86_400_000
  sell('third')
  expect(count()).toBe(2)
  // the computer's battery is empty, and the clock is right again the next day
  now -= 6_000 * 86_400_000
  sell('fourth')
  now += 6_001 * 86_400_000
  expect([sell('fifth'), sell('fourth')]).toMatchObject([{ count: 1 }, { duplicate: true }])
})
