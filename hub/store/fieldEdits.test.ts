import { expect, onTestFinished, test } from 'vitest'
import type { Collection, Fields } from '#core/database/documents/collections.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { commit } from './commit.ts'
import { HubStore } from './HubStore.ts'
import { readDocument } from './storedDocuments.ts'

let time = 0

function newStore(now = () => ++time) {
  const store = new HubStore(':memory:', { now })
  onTestFinished(() => store.close())
  return store
}

/** What a device that has read the record at one store brings to another. */
function bring(from: HubStore, to: HubStore, col: Collection): void {
  const { data: set, marks } = readDocument(from, col, 'r')
  commit(to, [{ col, id: 'r', set, marks, joins: true, onlyIfMissing: true }], `all:device:${++time}:0`)
}

const bill = { uid: 'r', deleted: false, party: 'Ali', rows: [{ id: 'a', qty: 1 }] }
const rows = (...rows: [id: string, qty: number][]) => rows.map(([id, qty]) => ({ id, qty }))
const removal = { set: { uid: 'r', deleted: true } }
const edit = (set: Fields, items?: SyncWrite['items']) => ({ set, edit: true as const, items })

test.each<[string, Collection, Fields, atOld: Partial<SyncWrite>, atNext: Partial<SyncWrite>, Fields]>([
  [
    'of a product’s two prices the later one, and the other fields of both',
    'products',
    { name: 'Rice', salePrice: 50, unit: 'Kg', stockQuantity: 4 },
    { set: { name: 'Basmati', salePrice: 60 }, changed: ['name', 'salePrice'] },
    { set: { name: 'Rice', salePrice: 70 }, changed: ['salePrice'] },
    { name: 'Basmati', salePrice: 70, unit: 'Kg' },
  ],
  [
    'the lines that both have added to a bill',
    'ap_ord',
    bill,
    edit({ rows: rows(['a', 1], ['b', 2]) }, { rows: ['b'] }),
    edit({ rows: rows(['a', 5]) }, { rows: ['a'] }),
    { party: 'Ali', rows: rows(['a', 5], ['b', 2]) },
  ],
  ['no bill that one of them has removed', 'ap_ord', bill, removal, edit({ party: 'Sana' }), { deleted: true }],
])('two stores that worked apart have together %s', (_, col, record, atOld, atNext, expected) => {
  const [old, next] = [newStore(), newStore()]
  commit(old, [{ col, id: 'r', set: record, creates: true }], 'op:owner:1:1')
  bring(old, next, col)
  commit(old, [{ col, id: 'r', ...atOld }], 'op:anna:1:1')
  commit(next, [{ col, id: 'r', ...atNext }], 'op:bilal:1:1')
  bring(next, old, col)
  bring(old, next, col)
  for (const store of [old, next]) expect(readDocument(store, col, 'r').data).toMatchObject(expected)
})

test('a list whose lines come and go for years does not make its marks longer for ever', () => {
  const store = newStore()
  commit(store, [{ col: 'ap_ord', id: 'r', set: bill, creates: true }], 'op:owner:1:1')
  for (let day = 2; day <= 600; day++)
    commit(
      store,
      [{ col: 'ap_ord', id: 'r', ...edit({ rows: rows([`${day}`, 1]) }, { rows: [`${day}`, `${day - 1}`] }) }],
      `op:anna:${day}:1`,
    )
  const { edits } = readDocument(store, 'ap_ord', 'r').marks
  expect([Object.keys(edits).length, 'rows#600' in edits]).toEqual([500, true])
})

test.each<[Collection, Fields, edited: Fields]>([
  ['expenses', { uid: 'r', amount: 100 }, { amount: 200 }],
  ['ap_ord', bill, { party: 'Sana', rows: rows(['a', 1], ['b', 2]) }],
])(
  'an edit that has come ahead with an upload stays when the write that made the record arrives: %s',
  (col, set, edited) => {
    const store = newStore()
    const edits = { party: [2, 'anna'], 'rows#b': [2, 'anna'], amount: [2, 'anna'] }
    const brought = { col, id: 'r', set: { ...set, ...edited }, marks: { edits }, joins: true, onlyIfMissing: true }
    commit(store, [brought], 'all:anna:1:0')
    commit(store, [{ col, id: 'r', set, creates: true }], 'op:owner:1:1')
    expect(readDocument(store, col, 'r').data).toMatchObject(edited)
  },
)

test('what is changed in a record between its upload and the write that makes it is an edit', () => {
  const [old, next] = [newStore(), newStore()]
  const expense = (amount: number) => ({ col: 'expenses' as const, id: 'r', set: { uid: 'r', amount } })
  for (const store of [old, next]) commit(store, [{ ...expense(100), onlyIfMissing: true }], 'all:anna:1:0')
  commit(old, [{ ...expense(200), creates: true }], 'op:anna:1:1')
  bring(old, next, 'expenses')
  expect(readDocument(next, 'expenses', 'r').data?.amount).toBe(200)
})

test.each<[string, Collection, first: Partial<SyncWrite>, later: Partial<SyncWrite>, Fields]>([
  [
    'the older phone number',
    'customers',
    { set: { name: 'Sana', phone: '1' }, changed: ['phone'] },
    { set: { name: 'Sana', phone: '2' }, changed: ['phone'] },
    { phone: '2' },
  ],
  ['the older party of a bill', 'ap_ord', edit({ party: 'Ali' }), edit({ party: 'Sana' }), { party: 'Sana' }],
  ['a removed bill', 'ap_ord', removal, { set: bill }, { party: 'Ali', deleted: false }],
  [
    'a payment that was deleted',
    'offers',
    { set: { uid: 'r', amount: 11 }, creates: true },
    removal,
    { deleted: true },
  ],
])(
  'a change that comes after a later one of the same device does not bring back %s',
  (_, col, first, later, expected) => {
    const [old, next] = [newStore(), newStore()]
    if (!first.creates)
      for (const store of [old, next])
        commit(store, [{ col, id: 'r', set: { name: 'Sana', phone: '' }, creates: true }], 'op:owner:1:1')
    commit(old, [{ col, id: 'r', ...first }], 'op:anna:1:1')
    bring(old, next, col)
    commit(old, [{ col, id: 'r', ...later }], 'op:anna:2:1')
    bring(old, next, col)
    commit(next, [{ col, id: 'r', ...first }], 'op:anna:1:1')
    expect(readDocument(next, col, 'r').data).toMatchObject(expected)
  },
)

test('a customer who comes whole after a sale to him takes back no edit of somebody else', () => {
  const [main, server] = [newStore(), newStore()]
  const sana = { col: 'customers' as const, id: 'r', set: { name: 'Sana', phone: '' } }
  commit(server, [{ ...sana, creates: true }], 'op:owner:1:1')
  commit(server, [{ ...sana, set: { name: 'Sana', phone: '2' }, changed: ['phone'] }], 'op:anna:1:1')
  time++
  commit(main, [{ col: 'customers', id: 'r', inc: { balanceToGet: 5 } }], 'op:bilal:1:1')
  commit(main, [{ ...sana, onlyIfMissing: true }], 'all:owner:1:0')
  bring(main, server, 'customers')
  expect(readDocument(server, 'customers', 'r').data?.phone).toBe('2')
})

test('a document that was removed and entered again is the new one where nobody has heard of its removal', () => {
  const [old, next] = [newStore(), newStore()]
  for (const store of [old, next]) commit(store, [{ col: 'ap_ord', id: 'r', set: bill, creates: true }], 'op:owner:1:1')
  commit(old, [{ col: 'ap_ord', id: 'r', ...removal }], 'op:anna:1:1')
  commit(old, [{ col: 'ap_ord', id: 'r', set: { ...bill, party: 'Sana', rows: [] } }], 'op:anna:2:1')
  commit(next, [{ col: 'ap_ord', id: 'r', ...edit({ note: 'Kal' }) }], 'op:bilal:1:1')
  bring(old, next, 'ap_ord')
  expect(readDocument(next, 'ap_ord', 'r').data).toMatchObject({ party: 'Sana', rows: [], note: 'Kal' })
})

test('a document that is entered again at a store that never had it stays when its removal comes there', () => {
  const [old, next] = [newStore(), newStore()]
  commit(old, [{ col: 'ap_ord', id: 'r', set: bill, creates: true }], 'op:anna:1:1')
  commit(old, [{ col: 'ap_ord', id: 'r', ...removal }], 'op:anna:2:1')
  time++
  commit(next, [{ col: 'ap_ord', id: 'r', set: bill }], 'op:anna:3:1')
  bring(old, next, 'ap_ord')
  expect(readDocument(next, 'ap_ord', 'r').data).toMatchObject(bill)
})

test('a document whose removal has come with an upload can be entered again', () => {
  const [old, next] = [newStore(), newStore()]
  commit(old, [{ col: 'ap_ord', id: 'r', set: bill, creates: true }], 'op:owner:1:1')
  for (const change of [edit({ party: 'Sana' }), removal]) {
    commit(old, [{ col: 'ap_ord', id: 'r', ...change }], `op:anna:${++time}:1`)
    bring(old, next, 'ap_ord')
  }
  commit(next, [{ col: 'ap_ord', id: 'r', set: bill }], 'op:bilal:1:1')
  expect(readDocument(next, 'ap_ord', 'r').data).toEqual(bill)
})

test('of two edits of one device the newer holds, although the older was noted by a clock that is ahead', () => {
  const [old, next] = [newStore(() => ++time + 3_600_000), newStore()]
  commit(old, [{ col: 'ap_ord', id: 'r', set: bill, creates: true }], 'op:owner:1:1')
  bring(old, next, 'ap_ord')
  commit(old, [{ col: 'ap_ord', id: 'r', ...edit({ party: 'Sana' }) }], 'op:anna:1:1')
  commit(next, [{ col: 'ap_ord', id: 'r', ...edit({ party: 'Umar' }) }], 'op:anna:2:1')
  bring(old, next, 'ap_ord')
  bring(next, old, 'ap_ord')
  for (const store of [old, next]) expect(readDocument(store, 'ap_ord', 'r').data?.party).toBe('Umar')
})
