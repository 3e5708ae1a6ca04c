import fc from 'fast-check'
import { expect, test } from 'vitest'
import type { DatabaseLink } from '../../database/DatabaseLink.ts'
import { applyPulledDoc, deleteDoc, upsertDoc } from '../../database/documents/documents.ts'
import { changeDoc, createDoc, liveDocs, removeDoc, restoreDoc } from '../../database/documents/familyDocs.ts'
import { talliesOf, wrongTallies } from '../../database/documents/tallies.ts'
import { testBills as bills, documentTestData, testNotes, testPhotos } from '../../database/documents/testFamilies.ts'
import { localLink } from '../../database/localLink.ts'
import { refuse } from '../../database/refusal.ts'
import type { Tx } from '../../database/Tx.ts'
import { testShop } from '../../database/testShop.ts'
import { billAddOns } from '../../sales/billAddOns.ts'
import type { Ports } from '../ports.ts'
import { ShopController } from '../ShopController.ts'
import { fetchDoc } from '../useDocs.ts'

function pageOn(link: DatabaseLink) {
  const shop = new ShopController(link, { notice: () => {} } as Partial<Ports> as Ports)
  const calls = shop.calls('') as unknown as { inTransaction(body: (tx: Tx) => unknown): Promise<unknown> }
  return { shop, press: calls.inTransaction }
}

const items = ['oil', 'plug', 'belt']
const anyBill = fc.record({
  date: fc.integer({ min: 1, max: 4 }),
  party: fc.constantFrom('Ali', 'Sana'),
  lines: fc.array(fc.record({ item: fc.constantFrom(...items), qty: fc.constantFrom(0.1, 0.2, -0.3, 1.0005, 7) }), {
    maxLength: 3,
  }),
})
type Bill = typeof anyBill extends fc.Arbitrary<infer B> ? B : never

const steps: Record<string, (tx: Tx, uid: string, bill: Bill) => unknown> = {
  create: (tx, uid, bill) => createDoc(tx, bills, bill, uid),
  change: (tx, uid, { lines, date }) => changeDoc(tx, bills, uid, { lines, date }),
  mark: (tx, uid) => removeDoc(tx, bills, uid),
  restore: (tx, uid) => restoreDoc(tx, bills, uid),
  purge: (tx, uid) => deleteDoc(tx, 'ap_ord', uid),
  pull: (tx, uid, bill) => applyPulledDoc(tx, 'ap_ord', uid, bill),
  pullMark: (tx, uid, bill) => applyPulledDoc(tx, 'ap_ord', uid, { ...bill, deleted: true, deletedAt: 1 }),
}
const anyPress = fc.record({
  work: fc.array(fc.tuple(fc.constantFrom(...Object.values(steps)), fc.nat(9), anyBill), { maxLength: 8 }),
  end: fc.constantFrom('save', 'save', 'save', 'save', 'refuse', 'readAgain', 'empty'),
})

function contentsOf({ docs, tallies }: ShopController) {
  const list = docs.of(bills)
  return {
    rows: list.rows,
    deleted: list.deleted,
    byParty: list.where('party', 'Ali'),
    byItem: items.map((item) => list.where('item', item)),
    sums: ['stock', 'owed'].map((book) => tallies.of(book).sums),
  }
}

test('after any work the patched lists equal a fresh load, and the tallies a recount', async () => {
  const property = fc.asyncProperty(fc.array(anyPress, { maxLength: 12 }), async (presses) => {
    const data = testShop(documentTestData)
    const { shop, press } = pageOn(localLink(data.store))
    await shop.readLists().all
    for (const { work, end } of presses) {
      contentsOf(shop)
      await press((tx) => {
        for (const [step, number, bill] of work) step(tx, bills.keyOf(String(number)), bill)
        if (end === 'refuse') refuse('no')
        if (end === 'readAgain') tx.readAgain('docs/ap_ord')
        if (end === 'empty') tx.clear('docs')
      })
    }
    const fresh = pageOn(localLink(data.store)).shop
    await fresh.readLists().all
    const { rows, byItem, sums } = contentsOf(shop)
    expect(contentsOf(shop)).toEqual(contentsOf(fresh))
    expect(rows).toEqual(data.tx((tx) => liveDocs(tx, bills)))
    expect(byItem[0]).toEqual(rows.filter(({ lines }) => lines.some(({ item }) => item === items[0])))
    expect(sums[0]).toEqual(data.tx((tx) => talliesOf(tx, 'stock')))
    expect(data.tx(wrongTallies)).toEqual([])
    data.store.close()
  })
  await fc.assert(property, { numRuns: 60 })
})

test('history comes newest first after the shop is usable, and misses nothing that is saved meanwhile', async () => {
  const data = testShop(documentTestData)
  const key = (number: number) => bills.keyOf(String(number))
  data.tx((tx) => {
    for (let date = 1; date <= 7_500; date++)
      tx.putDoc({ collection: 'ap_ord', uid: key(date), updatedAt: 1, data: { date } })
    createDoc(tx, bills, { lines: [{ item: 'oil', qty: 2 }] })
    upsertDoc(tx, billAddOns.write({ gst: 5 }))
  })
  const link = localLink(data.store)
  const released = Promise.withResolvers<void>()
  let pieces = 0
  const { shop, press } = pageOn({
    ...link,
    readDocs: async (collection, rowIds) => {
      const piece = await link.readDocs(collection, rowIds)
      if (collection === 'ap_ord' && pieces++ > 0) await released.promise
      return piece
    },
  })
  const { counter, all } = shop.readLists()
  await counter
  expect(shop.tallies.get('stock', 'oil')).toBe(-2)
  await shop.until(() => shop.docs.of(bills).rows.length > 0)
  const notes = shop.docs.of(testNotes)
  await press((tx) => [changeDoc(tx, bills, key(2_000), { date: 9_000 }), deleteDoc(tx, 'ap_ord', key(1_999))])
  const { rows, loaded } = shop.docs.of(bills)
  expect([rows[0].date, rows[1].date, loaded, shop.sales.loaded]).toEqual([9_000, 7_500, false, false])

  released.resolve()
  await all
  expect(shop.docs.of(bills).rows).toEqual(data.tx((tx) => liveDocs(tx, bills)))
  expect(shop.docs.loaded(bills, billAddOns)).toBe(true)
  expect(shop.docs.of(testNotes)).toBe(notes)
})

test('big, Urdu and damaged documents come in bounded pieces; photos stay in the database until asked for', async () => {
  const data = testShop(documentTestData)
  const picture = 'x'.repeat(130_000)
  const photo = data.tx((tx) => {
    for (let no = 0; no < 30; no++) createDoc(tx, testNotes, { no, text: no ? picture : picture.repeat(9) })
    for (let no = 30; no < 300; no++) createDoc(tx, testNotes, { no, text: `\uFEFFچائے "پتی" — ${no} 🍵` })
    tx.query("INSERT INTO docs VALUES ('ap_ord', 'testnote_damaged', '{\"no\":' || char(30), 0)")
    return createDoc(tx, testPhotos, { picture })
  })
  const link = localLink(data.store)
  const sizes: number[] = []
  const { shop, press } = pageOn({
    ...link,
    readDocs: async (collection, rowIds) => {
      const piece = await link.readDocs(collection, rowIds)
      sizes.push(piece.data.length)
      return piece
    },
  })
  await shop.readLists().all
  await press((tx) => createDoc(tx, testPhotos, { picture }))
  expect(Math.max(...sizes)).toBeLessThan(1_200_000)
  expect(shop.docs.of(testNotes).rows).toEqual(data.tx((tx) => liveDocs(tx, testNotes)))
  expect(shop.docs.of(testPhotos).rows).toEqual([])
  expect(await fetchDoc(shop, testPhotos, photo.uid)).toEqual(photo)
})
