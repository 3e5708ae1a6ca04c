/*
 * Sells, returns and pulls units in a test shop with a database of its own, and reads back what
 * was stored. The first test follows a unit from stock to its bill and back. The others feed
 * documents through `applyPulled`, as if from other counters, and count the notes in `undoneDeeds`
 * about a number that is in stock twice.
 */
import { expect, it } from 'vitest'
import { upsertDoc } from '../database/documents/documents.ts'
import { liveDocs } from '../database/documents/familyDocs.ts'
import { testShop } from '../database/testShop.ts'
import { applyPulled } from '../sync/pull/syncPull.ts'
import { undoneDeeds } from '../sync/undoneDeeds.ts'
import { imeiUnits } from './imeiRecord.ts'
import { getUnit, markImeiUnitsSold, returnImeiUnits, unitsOfSale } from './imeiUnits.ts'

/**
 * Days go before months: with 7 days given, the 12 months are stored as 0.
 */
const bill = { saleUid: 's1', customerName: ' Ali ', phone: '0300', warrantyDays: 7, warrantyMonths: 12 }

it('sells each unit once and takes it back with its bill', () => {
  const shop = testShop()
  shop.tx((tx) => ['a', 'b'].map((uid) => upsertDoc(tx, imeiUnits.write({ imei: uid, model: 'Nova 5' }, uid))))
  shop.tx((tx) => markImeiUnitsSold(tx, { ...bill, units: [{ uid: 'a', price: 900 }] }))
  expect(shop.tx((tx) => unitsOfSale(tx, 's1'))).toMatchObject([
    { uid: 'a', status: 'sold', customerName: 'Ali', soldPrice: 900, warrantyDays: 7, warrantyMonths: 0 },
  ])

  // `b` could be sold, but stands before `a`, which is gone. All units are checked before the
  // first write, so `b` must stay in stock.
  const again = shop.tx((tx) =>
    markImeiUnitsSold(tx, { ...bill, saleUid: 's2', units: ['b', 'a'].map((uid) => ({ uid, price: 1 })) }),
  )
  expect(again).toEqual({ refused: 'Nova 5 (a) ab stock mein nahi hai.' })
  expect(shop.tx((tx) => getUnit(tx, 'b'))).toMatchObject({ status: 'stock' })

  shop.tx((tx) => returnImeiUnits(tx, unitsOfSale(tx, 's1'), []))
  expect(shop.tx((tx) => getUnit(tx, 'a'))).toMatchObject({ status: 'stock', saleUid: '', warrantyDays: 0 })
})

it.each([
  ['bought back after its sale', 'sold', 0],
  ['taken in at another counter, too', 'stock', 1],
])('a unit that is %s, and comes before the news of the old one', (_how, status, told) => {
  const shop = testShop()
  const unit = { imei: '1', model: 'Nova 5', status: 'stock' }
  const docs = [
    { id: 'new', rev: 3, data: { ...unit, uid: 'new' } },
    { id: 'old', rev: 4, data: { ...unit, uid: 'old', status } },
  ]
  // The old unit is in stock first. The next pull brings the new one ahead of the old one's news,
  // so a check between the two would count number 1 twice even where the old one is sold.
  shop.tx((tx) => applyPulled(tx, 'shop', 'imei', [{ id: 'old', rev: 1, data: unit }], 1))
  shop.tx((tx) => applyPulled(tx, 'shop', 'imei', docs, 4))
  expect(shop.tx((tx) => liveDocs(tx, undoneDeeds))).toHaveLength(told)
})

it('a phone that two counters take in again, long after the first time, is told of again', () => {
  const shop = testShop()
  const unit = { imei: '1', model: 'Nova 5', status: 'stock' }
  const told = () => shop.tx((tx) => liveDocs(tx, undoneDeeds))
  for (const [round, uids] of [
    ['a', 'b'],
    ['c', 'd'],
  ].entries()) {
    const rev = round * 10
    const docs = uids.map((id, at) => ({ id, rev: rev + at + 1, data: unit }))
    shop.tx((tx) => applyPulled(tx, 'shop', 'imei', docs, rev + 2))
    expect(told()).toHaveLength(1)
    shop.do.deleteDoc(undoneDeeds.collection, told()[0].uid)
    // Both units leave stock, so the next round starts with none under this number. Its note is
    // keyed by `c` and `d`, not by `a` and `b`, so the deleted one does not stand in its way.
    const sold = docs.map((doc) => ({ ...doc, rev: doc.rev + 2, data: { ...unit, status: 'sold' } }))
    shop.tx((tx) => applyPulled(tx, 'shop', 'imei', sold, rev + 4))
  }
})
