/*
 * Tests the items of the hardware shop through its store: what the form saves, barcodes, last
 * rates, stock by place and the ledger. Each test starts from a fresh shop with one cement item,
 * writes through the database calls and reads the outcome back from the same books. The writes are
 * awaited in order, since later expectations build on the stock and rates that they leave.
 */
import { expect, test } from 'vitest'
import { savedMeanwhile, withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { draftOf, type ItemDraft, valuesOfDraft, withRetail } from '#editions/shopTemplate/items/itemDraft.ts'
import { itemsReport } from '#editions/shopTemplate/items/itemsReport.ts'
import { lastPurchaseRate, supplierRate } from '#editions/shopTemplate/purchases/lastPurchaseRate.ts'
import { godamQty, shopFloorQty } from '#editions/shopTemplate/stock/stock.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { cellText } from '#kit/data/report.ts'
import { hardwareData } from '../data.ts'
import { goodsPages } from '../goodsPages.tsx'
import { hardware } from '../kind.ts'
import { buildItemLedger, ledgerFigures } from './itemLedger.ts'

/**
 * The cement is counted in kg and sold by the bori of 50 kg. It opens with 6 kg in the godam and 4
 * on the shop floor, and is created at 1,000, before the dated purchases of the tests.
 */
async function shopWithCement() {
  const { books } = await testBooks(hardware, hardwareData)
  const units = [{ n: 'bori', f: 50, r: 1_400, t: 1_350 }]
  const values = { name: 'Cement', base: 'kg', units, cost: 25.125, retail: 30, openG: 6, openD: 4, createdAt: 1_000 }
  const item = accepted(await books.db.addItem('item_c', values))
  for (const id of ['a', 'b']) await books.db.addSupplier(`sup_${id}`, { name: id })
  const line = { item: item.uid, name: 'Cement', unit: 'bori', f: 50, qty: 2 }
  // Buys two bori, which is 100 kg; the rate is that of one bori.
  const buy = (uid: string, date: number, sup: string, rate: number) =>
    books.db.addPurchase(uid, { date, sup, lines: [{ ...line, rate }] })
  return { books, item, line, buy }
}

test('the form stores only what was changed, and a unit keeps the rates that the form does not show', async () => {
  const { item } = await shopWithCement()
  const start = draftOf(hardware, item)
  const stored = (change: Partial<ItemDraft>) => valuesOfDraft(hardware, { ...start, ...change }, { item, start })
  const bori = { name: 'bori', factor: '50', rate: '1450' }
  // Text is trimmed, an emptied rate becomes 0, and an opening stock may be negative.
  expect(stored({ rack: ' A1 ', retail: '', openD: '-2' })).toEqual({ rack: 'A1', retail: 0, openD: -2 })
  expect(stored({ units: [bori] })).toEqual({ units: [{ n: 'bori', f: 50, r: 1_450, t: 1_350 }] })
  // The hidden rate of 1,350 was for 50 kg, so it goes when the bori becomes 40 kg.
  expect(stored({ units: [{ ...bori, factor: '40' }] })).toEqual({ units: [{ n: 'bori', f: 40, r: 1_450 }] })
  // The blank base falls back to 'piece', so the first unit only repeats the base; the second has
  // no factor and the third no name. None of them is stored.
  const useless = [
    { ...bori, name: 'piece' },
    { ...bori, factor: '' },
    { ...bori, name: ' ' },
  ]
  expect(stored({ base: ' ', units: useless })).toEqual({ base: 'piece', units: [] })
})

test('a unit’s own rate follows the retail rate as it is typed into the form, until it is typed itself', async () => {
  const { item } = await shopWithCement()
  let draft = draftOf(hardware, item)
  // Changes `draft` in place, so each typed text starts from the result of the one before, as in
  // the form.
  const type = (retail: string) => Object.assign(draft, withRetail(hardware, item, draft, retail)).units[0].rate
  // The bori keeps its ratio to the saved retail rate of 30: 1,400 × 36 / 30 = 1,680. An emptied
  // field brings back the saved 1,400.
  expect(['3', '36', '', '45'].map(type)).toEqual(['140', '1680', '1400', '2100'])
  draft = { ...draft, units: [{ ...draft.units[0], rate: '2000' }] }
  expect(type('48')).toBe('2000')
})

test('a form that was open while somebody else changed the units shows theirs, and keeps what was typed', async () => {
  const { books, item } = await shopWithCement()
  const start = draftOf(hardware, item)
  const ton = { name: 'ton', factor: '1000', rate: '' }
  // `seen` is the item as the form knew it; it serves both to find what was changed and to notice
  // a newer save.
  const save = (draft: ItemDraft, seen: typeof item) => {
    const values = valuesOfDraft(hardware, draft, { item: seen, start: draftOf(hardware, seen) })
    return books.db.changeItem(item.uid, values, seen)
  }
  const [bori] = start.units
  const newer = accepted(await save({ ...start, units: [{ ...bori, rate: '1500' }] }, item))
  const typed = { ...start, rack: 'A1', units: [bori, ton] }
  // The typed units were based on the old ones, so saving them would undo the rate of 1,500.
  expect(refusalOf(await save(typed, item))).toBe(savedMeanwhile)
  // Only the rack differs from the old item here, so this passes and leaves the newer units alone.
  expect(accepted(await save({ ...start, rack: 'A2' }, item)).units).toEqual(newer.units)
  // The untouched bori takes the newer rate, while the typed rack and the added ton stay.
  const shown = withNewer(typed, start, draftOf(hardware, newer))
  expect(accepted(await save(shown, newer))).toMatchObject({
    rack: 'A1',
    units: [{ n: 'bori', r: 1_500 }, { n: 'ton' }],
  })
})

test('no two items have one barcode, until the first is deleted', async () => {
  const { books, item } = await shopWithCement()
  const taken = { refused: 'Yeh barcode pehle se "Cement" par laga hai' }
  accepted(await books.db.changeItem(item.uid, { barcode: '8964' }))
  // An item does not clash with its own barcode when it is saved again.
  accepted(await books.db.changeItem(item.uid, { barcode: '8964', rack: 'B2' }))
  expect(await books.db.addItem('item_sand', { name: 'Sand', barcode: ' 8964 ' })).toEqual(taken)
  accepted(await books.db.addItem('item_sand', { name: 'Sand' }))
  expect(await books.db.changeItem('item_sand', { barcode: '8964' })).toEqual(taken)
  // another scanner's reading of the same packet
  expect(await books.db.changeItem('item_sand', { barcode: '0000000008964' })).toEqual(taken)
  await books.db.deleteItem(item.uid)
  accepted(await books.db.changeItem('item_sand', { barcode: '8964' }))
})

test('the last rate is that of the same supplier, else of anyone, and never the purchase’s own', async () => {
  const { books, item, buy } = await shopWithCement()
  // An empty `uid` stands for a purchase that is not saved yet.
  const last = (uid: string, sup: string, factor = 50) => lastPurchaseRate(books, item.uid, factor, { uid, sup })
  expect(last('', 'sup_a')).toBeUndefined()
  await buy('pur_1', 2_000, 'sup_a', 1_200)
  await buy('pur_2', 3_000, 'sup_b', 1_300)
  expect(last('', 'sup_a')).toMatchObject({ rate: 1_200, isSameSupplier: true })
  // Without a supplier the latest purchase counts: 1,300 for 50 kg is 26 for one.
  expect(last('', '', 1)).toMatchObject({ rate: 26, isSameSupplier: false })
  // Leaving out the purchase itself leaves none from its supplier, so the other supplier's rate is
  // used.
  expect(last('pur_2', 'sup_b')).toMatchObject({ rate: 1_200, sup: 'sup_a', isSameSupplier: false })
})

test('a supplier asks for his goods, and not for the freight that is in their cost', async () => {
  const { books, item, line } = await shopWithCement()
  const rate = (sup: string) => supplierRate(books, books.items.get(item.uid)!, 50, { sup })
  // Nothing has been bought yet, so the rate comes from the item's cost: 25.125 × 50.
  expect(rate('sup_a')).toBe(1_256.25)
  const freight = { kiraya: 300, paid: 300 }
  accepted(await books.db.addPurchase('pur_1', { sup: 'sup_a', lines: [{ ...line, rate: 1_300 }], ...freight }))
  // Two bori at 1,300 and 300 of freight make 2,900 for 100 kg. Asking by cost would give 1,450
  // for a bori.
  expect(books.items.get(item.uid)?.cost).toBe(29)
  expect(rate('sup_a')).toBe(1_300)
})

test('a count without a place is of the whole stock, also of what lies in the godam', async () => {
  const { books, item } = await shopWithCement()
  await books.db.countStock('adj_1', { item: item.uid, qty: 9 })
  // One kg less than the 10 in the books is taken from the shop floor, and the godam keeps its 6.
  expect([godamQty(books, item.uid), shopFloorQty(books, item.uid)]).toEqual([6, 3])
})

test('goods move in the place that their paper names, also below 0', async () => {
  const { books, item, line, buy } = await shopWithCement()
  const stock = () => [godamQty(books, item.uid), shopFloorQty(books, item.uid)]
  const goods = { ...line, unit: 'kg', f: 1, rate: 25 }
  accepted(await books.db.addReturn('ret_1', { kind: 'sup', loc: 'godam', lines: [{ ...goods, qty: 8 }] }))
  expect(stock()).toEqual([-2, 4])
  accepted(await buy('pur_1', 2_000, 'sup_a', 1_200))
  expect(stock()).toEqual([98, 4])
  accepted(await books.db.deletePurchase('pur_1'))
  accepted(await books.db.deleteReturn('ret_1'))
  expect(stock()).toEqual([6, 4])
})

test('the ledger runs from the opening stock to the stock of now', async () => {
  const { books, item, line, buy } = await shopWithCement()
  await buy('pur_1', 2_000, 'sup_a', 1_200)
  await books.db.shiftStock('adj_1', { date: 3_000, item: item.uid, loc: 'godam', qty: 50 })
  const sold = { ...line, qty: 1, price: 1_400, cost: 0 }
  await books.db.saveBill('bill_1', { date: 4_000, custName: 'Akram', site: 'Plot 4', lines: [sold], paid: 1_400 })
  await books.db.saveBill('bill_2', { date: 4_500, lines: [sold], paid: 1_400 })
  // The cancelled bill must leave no line in the ledger.
  await books.shop.db.upsertDoc(hardware.families.bills.write({ cancelled: true }, 'bill_2'))
  await books.db.addReturn('ret_1', {
    date: 5_000,
    kind: 'sup',
    loc: 'godam',
    lines: [{ ...line, qty: 0.5, rate: 1_200 }],
  })
  // The godam held 6 + 100 - 50 - 25 = 31, so counting 30 gives a correction of -1.
  await books.db.countStock('adj_2', { date: 6_000, item: item.uid, loc: 'godam', qty: 30 })
  const ledger = buildItemLedger(books, item)
  expect(ledger.map(({ kind, after }) => `${kind} ${after}`).join()).toBe(
    'open 10,pur 110,shift 110,sale 60,sret 35,adj 34',
  )
  // Amounts use the rate of one kg: the bori at 1,400 is 28 a kg, and 50 × 28 is 1,400 again.
  expect(ledgerFigures(ledger)).toMatchObject({
    bought: 100,
    sold: 50,
    wentBack: 25,
    corrected: -1,
    customers: [{ party: 'Akram', qty: 50, amount: 1_400 }],
    suppliers: [{ party: 'a', qty: 100, amount: 2_400 }],
  })
})

test('the printed list has rates with their paisa, and 0 where the thekedar has no rate of his own', async () => {
  const { books } = await shopWithCement()
  await books.db.addItem('item_s', { name: 'Screw', cost: 0.25, retail: 0.4, openD: 10 })
  const { headers, ...table } = itemsReport(books, goodsPages.list, [books.items.get('item_s')!]).sections[0]
  // Pairs each header with its cell's text, so the test does not depend on the order of columns.
  const shown = headers.map((header, at) => [header, cellText({ headers, ...table }, table.rows[0], at)])
  // Ten screws at 0.25 make 2.5, which Maal shows as 3, while the rates keep their paisa.
  expect(Object.fromEntries(shown)).toMatchObject({ Laagat: '0.25', Retail: '0.4', Thekedar: '0', Maal: '3' })
})
