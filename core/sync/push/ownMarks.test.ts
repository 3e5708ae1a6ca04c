import { expect, test } from 'vitest'
import { upsertDoc } from '../../database/documents/documents.ts'
import { type TestShop, testShop } from '../../database/testShop.ts'
import { applyPulled, pullCursors, skipTo } from '../pull/syncPull.ts'
import { positionKey } from '../syncKeys.ts'
import { writeOrigin } from './backupOrigin.ts'
import { endSending, nextToSend } from './syncPush.ts'

const noteMainDevice = (shop: TestShop, at: number) =>
  shop.tx((tx) => tx.setPreference(positionKey('shop'), JSON.stringify({ store: 'main', rev: 1, at })))
const editsOf = (shop: TestShop) =>
  JSON.parse(String(shop.tx((tx) => tx.query("SELECT marks ->> 'edits' AS edits FROM marks"))[0].edits))

test('an edit counts from when it was made, however late the Main device’s answer comes', () => {
  const shop = testShop()
  const save = (party: string) => shop.do.upsertDoc({ collection: 'ap_ord', uid: 'bill', data: { party } })
  save('Ali')
  shop.tx((tx) => tx.query('DELETE FROM pending_sync'))
  save('Sana')
  shop.source.time += 5000
  const { row, writes } = shop.tx((tx) => nextToSend(tx, 0, {}, [], 'shop'))!
  noteMainDevice(shop, 100_000)
  shop.source.time += 40_000
  shop.tx((tx) => endSending(tx, row, 'SENT', '', { by: 'shop', age: writes[0].age!, isNew: true }))
  expect(editsOf(shop).party[0]).toBe(95_000)
})

test('a bill that goes into the bin while a change of it is sent is not taken for a removed one', () => {
  const shop = testShop()
  const save = (data: object) => shop.do.upsertDoc({ collection: 'ap_ord', uid: 'bill', data: { ...data } })
  save({ party: 'Ali', deleted: true, deletedAt: 1 })
  shop.tx((tx) => tx.query('DELETE FROM pending_sync'))
  noteMainDevice(shop, 1)
  save({ deleted: false, party: 'Sana' })
  const { row } = shop.tx((tx) => nextToSend(tx, 0, {}, [], 'shop'))!
  save({ deleted: true, deletedAt: 2 })
  shop.tx((tx) => endSending(tx, row, 'SENT', '', { by: 'shop', age: 0, isNew: true }))
  expect(Object.keys(editsOf(shop))).toEqual(['deleted', 'party'])
  expect(shop.tx((tx) => tx.query('SELECT * FROM removals'))).toEqual([])
})

test('a document that was sent in case the others lack it has been made, and not entered again', () => {
  const shop = testShop()
  noteMainDevice(shop, 1)
  shop.tx((tx) => upsertDoc(tx, { collection: 'ap_ord', uid: 'bill', data: { party: 'Ali' } }, true))
  const { row } = shop.tx((tx) => nextToSend(tx, 0, {}, [], 'shop'))!
  shop.tx((tx) => endSending(tx, row, 'SENT', '', { by: 'shop', age: 0, isNew: true }))
  expect(shop.tx((tx) => tx.query('SELECT * FROM marks'))).toEqual([])
})

test('a sale that had arrived before, without an answer, is in what this device has sold by the next one', () => {
  const shop = testShop()
  noteMainDevice(shop, 1)
  shop.do.saveProductEntry({ product: { name: 'Rice' } })
  const [rice] = shop.tx((tx) => tx.query<{ id: number }>('SELECT id FROM products'))
  shop.tx((tx) => tx.query('DELETE FROM pending_sync'))
  for (const [pieces, isNew] of [
    [2, false],
    [3, true],
  ] as const) {
    shop.do.adjustStock(rice.id, -pieces, '')
    const { row } = shop.tx((tx) => nextToSend(tx, 0, {}, [], 'shop'))!
    shop.tx((tx) => endSending(tx, row, 'SENT', '', { by: 'shop', age: 0, isNew }))
  }
  const [{ sold }] = shop.tx((tx) =>
    tx.query("SELECT value ->> '$[1].stockQuantity' AS sold FROM marks, json_each(marks, '$.totals')"),
  )
  expect(sold).toBe(-5)
})

test('what waits at each day’s backup is of one series: a record gets no new total every day', () => {
  const shop = testShop()
  shop.do.saveProductEntry({ product: { name: 'Rice' } })
  const [rice] = shop.tx((tx) => tx.query<{ id: number }>('SELECT id FROM products'))
  shop.tx((tx) => tx.query('DELETE FROM pending_sync'))
  const series = [1, 2].map((pieces) => {
    shop.do.adjustStock(rice.id, -pieces, '')
    shop.tx(writeOrigin)
    const { row, writes } = shop.tx((tx) => nextToSend(tx, 0, {}, [], 'shop'))!
    shop.tx((tx) => endSending(tx, row, 'SENT'))
    return writes[0].series
  })
  expect(new Set(series).size).toBe(1)
})

test('who knew of a later edit than his Main device, and takes its place, reads from his own store what he has sent there', () => {
  const shop = testShop()
  const pullFrom = (syncUser: string, party: string, at: number) => {
    const marks = { totals: {}, edits: { party: [at, party, 1] as const } }
    shop.tx((tx) =>
      applyPulled(tx, syncUser, 'ap_ord', [{ id: 'bill', rev: 1, data: { uid: 'bill', party }, marks }], 1),
    )
  }
  const readsFrom = (syncUser: string) => {
    shop.tx((tx) => skipTo(tx, syncUser, 9))
    return shop.tx((tx) => pullCursors(tx, syncUser)).rev
  }
  pullFrom('first', 'Sana', 200)
  expect(readsFrom('second')).toBe(9)
  pullFrom('second', 'Ali', 100)
  expect(readsFrom('own')).toBe(0)
})
