import { expect, test } from 'vitest'
import { testShop } from '../../database/testShop.ts'
import { positionKey } from '../syncKeys.ts'
import { endSending, nextToSend } from './syncPush.ts'

test('a bill that goes into the bin while a change of it is sent is not taken for a removed one', () => {
  const shop = testShop()
  const save = (data: object) => shop.do.upsertDoc({ collection: 'ap_ord', uid: 'bill', data: { ...data } })
  save({ party: 'Ali', deleted: true, deletedAt: 1 })
  shop.tx((tx) => {
    tx.query('DELETE FROM pending_sync')
    tx.setPreference(positionKey('shop'), JSON.stringify({ store: 'main', rev: 1, at: 1, countsAs: 'main' }))
  })
  save({ deleted: false, party: 'Sana' })
  const { row } = shop.tx((tx) => nextToSend(tx, 0, {}, [], 'shop'))!
  save({ deleted: true, deletedAt: 2 })
  shop.tx((tx) => endSending(tx, row, 'SENT', '', 'shop'))
  const marks = shop.tx((tx) => tx.query("SELECT marks ->> 'edits' AS edits FROM marks WHERE uid = 'bill'"))
  expect(Object.keys(JSON.parse(String(marks[0].edits)))).toEqual(['deleted', 'party'])
  expect(shop.tx((tx) => tx.query('SELECT * FROM removals'))).toEqual([])
})
