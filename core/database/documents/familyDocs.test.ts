import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { nodeFiles } from '../files/nodeFiles.ts'
import { ShopStore } from '../ShopStore.ts'
import type { Tx } from '../Tx.ts'
import { testData, testShop } from '../testShop.ts'
import { type DocFamily, docFamily } from './docFamily.ts'
import { docDate, docNumber, familyRows } from './docQueries.ts'
import { upsertDoc } from './documents.ts'
import { Families } from './Families.ts'
import { changeDoc, createDoc, docsBetween, liveDocs, nextNo, removeDoc, restoreDoc } from './familyDocs.ts'
import { talliesOf, tally, wrongTallies } from './tallies.ts'
import { testBills as bills, billsByRules, documentTestData, testNotes as notes } from './testFamilies.ts'

const inShop = <T>(body: (tx: Tx) => T) => testShop(documentTestData).tx(body)
const lines = [{ item: 'oil', qty: 2 }]

test('a write without a key belongs to its family, and those of one press keep their order', () => {
  inShop((tx) => {
    const uids = Array.from({ length: 40 }, () => upsertDoc(tx, bills.write({})))
    expect(liveDocs(tx, bills).map(({ uid }) => uid)).toEqual(uids.toReversed())
    expect(tx.getDoc('ap_ord', uids[0])?.data.k).toBe('bill')
  })
})

test('a second press makes no second document, and an edit brings back none that was deleted', () => {
  inShop((tx) => {
    const uid = bills.newId()
    for (const no of [1, 2]) expect(createDoc(tx, bills, { no, lines }, uid).no).toBe(1)
    expect(tally(tx, 'stock', 'oil')).toBe(-2)
    removeDoc(tx, bills, uid, { deletedBy: 'Ali' })
    expect(changeDoc(tx, bills, uid, { no: 5 })).toBeUndefined()
    expect([liveDocs(tx, bills), talliesOf(tx, 'stock').size]).toEqual([[], 0])
    expect(restoreDoc(tx, bills, uid)?.no).toBe(1)
    expect(tally(tx, 'owed', 'walk-in')).toBe(2)

    const note = createDoc(tx, notes, {})
    removeDoc(tx, notes, note.uid)
    expect([tx.getDoc('ap_ord', note.uid), restoreDoc(tx, notes, note.uid)]).toEqual([undefined, undefined])
  })
})

test('numbers and periods go by the family alone, whatever else is stored', () => {
  inShop((tx) => {
    expect(nextNo(tx, bills)).toBe(1)
    for (const [no, date] of [
      ['7', 10],
      [900, 20],
      [901, 30],
      [902, 25],
    ])
      upsertDoc(tx, { collection: 'ap_ord', uid: `testbill_${no}`, data: { no, date } })
    upsertDoc(tx, { collection: 'ap_ord', uid: 'testnote_1', data: { no: 5_000, date: 20 } })
    tx.query("INSERT INTO docs VALUES ('ap_ord', 'testbill_damaged', '{\"no\": 9', 0)")
    removeDoc(tx, bills, 'testbill_902')
    expect([nextNo(tx, bills), nextNo(tx, bills, { withDeleted: true })]).toEqual([902, 903])
    expect(docsBetween(tx, bills, 10, 29).map(({ no }) => no)).toEqual([900, 7])
  })
})

test.each([
  ['no', `AND ${docNumber} IS NOT NULL ORDER BY ${docNumber} DESC`],
  ['date', `ORDER BY ${docDate} DESC, rowid DESC`],
] as const)('the index on %s finds a family in order, without a scan or a sort', (index, order) => {
  const [rows, ...values] = familyRows(bills, index)
  const plan = inShop((tx) => tx.query(`EXPLAIN QUERY PLAN SELECT rowid ${rows} ${order}`, ...values))
  expect(plan.map((step) => step.detail)).toEqual([expect.stringMatching(/^SEARCH .*\(col=\? AND <expr>=\?/)])
})

test('families that overlap, or that no edition lists, are found out', () => {
  const listing = (...families: DocFamily[]) => new Families([{ name: '', operations: [], families }])
  expect(() => listing(bills, docFamily('ap_ord', '', {}))).toThrow('overlap')
  expect(listing(bills, bills, docFamily('ap_ord', '', {}, { randomKeys: true })).all).toHaveLength(2)
  expect(() => inShop((tx) => createDoc(tx, docFamily('ap_ord', 'other_', {}), {}))).toThrow('No data.ts lists')
})

test('the tallies are counted again when the rules change, and a backup’s own are never believed', () => {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const open = (family: DocFamily) => new ShopStore(nodeFiles(folder), [{ ...testData, families: [family] }])
  const run = (store: ShopStore, body: (tx: Tx) => unknown) => store.run('inTransaction', [body]).result
  const owed = (tx: Tx) => tally(tx, 'owed', 'Ali')

  const before = open(bills)
  run(before, (tx) => createDoc(tx, bills, { party: 'Ali', lines }))
  before.close()
  const store = open(billsByRules(3))
  expect(run(store, owed)).toBe(6)

  run(store, (tx) => tx.query("UPDATE tallies SET n = 1000 WHERE book = 'owed'"))
  expect(run(store, wrongTallies)).toEqual([['owed', 'Ali', -5000]])
  expect(store.restoreFile(store.exportFile())).toBeUndefined()
  expect([run(store, owed), run(store, wrongTallies)]).toEqual([6, []])
  store.close()
})
