/*
 * Puts the auto parts counter through its rules on test books: rates, cart totals, stock, part
 * search, quotations turned into bills, and printed papers. A test opens its own shop with
 * partsShop, shapes a cart with cartOf, and lets cartFigures turn lines and terms into priced
 * lines and totals. Where a cart is saved, those priced lines are what goes to saveBill or
 * addQuotation. The expected numbers rest on the parts seeded in partsShop, so a changed rate or
 * opening stock there shifts results in several tests.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { receiptWidgetFor } from '#documents/receipt/receiptWidgetFor.tsx'
import { updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import {
  type Cart,
  cartFigures,
  nextCart,
  openCart,
  shortItems,
  withLine,
  withParty,
} from '#editions/shopTemplate/counter/cart.ts'
import { itemsByCode, searchItems } from '#editions/shopTemplate/items/itemSearch.ts'
import { rateFor } from '#editions/shopTemplate/items/rates.ts'
import { billPaper } from '#editions/shopTemplate/papers/billPaper.ts'
import { billPartyName } from '#editions/shopTemplate/parties/balances.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { billLayout } from './billLayout.ts'
import { autoPartsData } from './data.ts'
import { autoParts } from './kind.ts'

/**
 * The dozen has a rate of its own, 1100 instead of 12 × 100, while the box has none and the filter
 * has no wholesale rate. The pad turns wholesale from 10 pieces. GST is on without a percent, so
 * the default of 18 applies. Akram's opening of -800 is an advance he has paid.
 */
async function partsShop() {
  const { books, tx } = await testBooks(autoParts, autoPartsData)
  const units = [
    { n: 'dzn', f: 12, r: 1100 },
    { n: 'box', f: 6 },
  ]
  const filter = { name: 'Oil Filter', partNo: '90915-YZZE1', retail: 100, mechanic: 90, dealer: 80, cost: 60, units }
  const pad = { name: 'Brake Pad', size: 'Front', oem: '04465-02220 / X1', fits: [{ mk: 'Toyota', md: 'Corolla' }] }
  await books.db.addItem('item_filter', { ...filter, openD: 2, openG: 4 })
  await books.db.addItem('item_pad', { ...pad, cat: 'brake', retail: 1005, wholesale: 900, wsMin: 10 })
  await books.db.addItem('item_kit', { name: '90915 service kit' })
  const akram = { name: 'Akram', phone: '0300-1234567', kind: 'mechanic', opening: -800, sites: ['Corolla'] }
  await books.db.addCustomer('cust_akram', akram)
  await updateSettings(books.shop, autoParts.families.settings, {
    shop: 'Madina Autos',
    gst: true,
    ntn: '77',
    prefix: 'XY-',
  })
  // The terms are spread last and replace fields of the opened cart as they stand. A customer's
  // rate and place come through withParty instead.
  const cartOf = (item: string, qty: number, terms: Partial<Cart> = {}) => ({
    ...openCart(books, { lines: [{ item, unit: 'pc', qty }] }),
    ...terms,
  })
  return { books, tx, cartOf }
}

const scanned = (books: Parameters<typeof itemsByCode>[0], code: string) =>
  itemsByCode(books, code).map(({ uid }) => uid)

// A dealer's share carries over to a unit with its own rate: 1100 × 80 / 100 = 880, not 12 × 80 =
// 960. The box has no rate, so it costs 6 × 80 = 480. The missing wholesale rate comes out at the
// mechanic's 90, and an unknown unit and kind at one piece retail.
test.each([
  ['dzn', 'retail', 1100],
  ['dzn', 'dealer', 880],
  ['box', 'dealer', 480],
  ['pc', 'wholesale', 90],
  ['unknown', 'unknown', 100],
])('a %s costs a %s customer %d', async (unit, partyKind, rate) => {
  const { books } = await partsShop()
  expect(rateFor(autoParts, books.items.get('item_filter')!, unit, partyKind)).toBe(rate)
})

// Ten percent of 1005 is 100.5, rounded to 101; 18% of the remaining 904 is 162.72, rounded to
// 163; together 1067. A discount of 1200 brings the goods to -195, which bears no GST but still
// lowers the delivery of 300 to 105.
test.each<[string, number, Partial<Cart>, object]>([
  ['a percent and GST are rounded to rupees', 1, { discPct: 10 }, { disc: 101, tax: 163, total: 1067 }],
  [
    'a discount above the subtotal gives no negative GST',
    1,
    { disc: 1200, delivery: 300 },
    { tax: 0, total: 105, paid: 105 },
  ],
  ['nine pieces are retail', 9, { withGst: false }, { total: 9045 }],
  ['ten pieces are wholesale', 10, { withGst: false }, { total: 9000 }],
  [
    'no more than the total is paid now',
    1,
    { withGst: false, method: 'udhaar', paidNow: '2000' },
    { paid: 1005, unpaid: 0 },
  ],
  ['a quotation has no GST', 1, { makes: 'quotation' }, { tax: 0, total: 1005 }],
])('%s', async (_, qty, terms, figures) => {
  const { books, cartOf } = await partsShop()
  expect(cartFigures(books, cartOf('item_pad', qty, terms))).toMatchObject(figures)
})

test('the dukaan sells from both places, the godam only its own', async () => {
  const { books, cartOf } = await partsShop()
  const figures = cartFigures(books, cartOf('item_filter', 5))
  // Five pieces fit into the 2 + 4 of both places together, but not into the 4 of the godam alone.
  expect(shortItems(books, figures, 'vodevu')).toEqual([])
  expect(shortItems(books, figures, 'godam')).toMatchObject([{ available: 4 }])
})

test('a part is found by its number before others by their name, and by words in any order', async () => {
  const { books } = await partsShop()
  const found = (text: string) => searchItems(books, text).map(({ uid }) => uid)
  // The filter has 90915 in its part number, the kit only in its name, hence this order.
  expect(found('90915')).toEqual(['item_filter', 'item_kit'])
  expect(found('90915yzze1')).toEqual(['item_filter'])
  expect(found('corolla pad')).toEqual(['item_pad'])
  // The pad's oem holds two numbers split by a slash. A scan has to match one of them whole,
  // hyphens aside, so the bare beginning 04465 finds nothing.
  expect(scanned(books, '0446502220')).toEqual(['item_pad'])
  expect(scanned(books, '04465')).toEqual([])
})

test('a quotation becomes one bill at its own rates, and the next sale has nothing to do with it', async () => {
  const { books, cartOf } = await partsShop()
  const { lines } = cartFigures(books, withParty(books, cartOf('item_filter', 2), 'cust_akram'))
  const quotation = accepted(await books.db.addQuotation('quo_1', { cust: 'cust_akram', rate: 'mechanic', lines }))
  // Both rates change after the quotation was made: the bill keeps the quoted price of 90, but
  // takes the cost of 70 that holds when it is saved.
  await books.db.changeItem('item_filter', { mechanic: 95, cost: 70 })
  const opening = { from: { quotation, to: 'convert' as const } }
  const cart = openCart(books, opening)
  expect(cart).toMatchObject({ method: 'udhaar', quote: 'quo_1' })
  const bill = { cust: cart.cust, quote: cart.quote, lines: cartFigures(books, cart).lines }
  expect(await books.db.saveBill(cart.uid, bill)).toMatchObject({ no: 1, lines: [{ price: 90, cost: 70 }] })
  expect(books.quotations.get('quo_1')?.bill).toBe(cart.uid)
  // Cancelling the bill does not free its quotation, so a second bill under another uid is still
  // refused.
  accepted(await books.db.setBillCancelled(cart.uid, true))
  expect(await books.db.saveBill('bill_again', bill)).toEqual({ refused: 'Is quotation ka bill ban chuka hai.' })
  expect(nextCart(books, cart)).toMatchObject({ quote: '', lines: [], cust: '', method: 'cash' })

  const edited = openCart(books, { from: { quotation, to: 'edit' } })
  // After an edited quotation the counter goes on making quotations, but under a fresh uid; with
  // the old one the next save would aim at quo_1 again.
  expect(nextCart(books, edited)).toMatchObject({ makes: 'quotation', uid: expect.not.stringMatching('quo_1$') })
})

test("a customer's quotation becomes udhaar, and what was free in it stays free", async () => {
  const { books, cartOf } = await partsShop()
  await books.db.addCustomer('cust_naveed', { name: 'Naveed' })
  // A price of 0 is a price, not a missing one. Were it taken for empty, the line would come back
  // at the retail 100.
  const gift = withLine(cartOf('item_filter', 1), 0, { price: 0 })
  const { lines } = cartFigures(books, openCart(books, { lines: gift.lines, asQuotation: true }))
  const quotation = accepted(await books.db.addQuotation('quo_1', { cust: 'cust_naveed', lines }))
  const cart = openCart(books, { from: { quotation, to: 'convert' } })
  expect(cart.method).toBe('udhaar')
  expect(cartFigures(books, cart).total).toBe(0)
  // The quotation must still show its customer's name when the customer's own record is gone.
  await books.db.deleteCustomer('cust_naveed')
  expect(billPartyName(books, quotation)).toBe('Naveed')
})

test('a number means the part whose own it is, then those that replace it, then those whose number contains it', async () => {
  const { books } = await partsShop()
  const plugs = { 'BKR5E-11': 'Spark Plug', K16: 'Plug', BKR5E: 'Spark Plug' }
  // The exact number is added last and the longer one first, so the order expected below cannot
  // come from the order of adding.
  for (const [partNo, name] of Object.entries(plugs)) {
    const plug = { name, partNo, oem: partNo === 'K16' ? 'W16, BKR5E' : '' }
    await books.db.addItem(`item_${partNo}`, plug)
  }
  expect(searchItems(books, 'bkr-5e').map(({ uid }) => uid)).toEqual(['item_BKR5E', 'item_K16', 'item_BKR5E-11'])
  // A scan stops at the best sort of match: BKR5E gives only the part whose own number it is,
  // though K16 lists it too. W16 is no part's own number, so it leads to K16 through oem.
  expect(['BKR5E', 'W16'].map((code) => scanned(books, code))).toEqual([['item_BKR5E'], ['item_K16']])
})

test('one number on two brands is either of them, until one has a barcode of its own', async () => {
  const { books } = await partsShop()
  const pad = { name: 'Disc Pad', partNo: '0446-33471', oem: '04465-33471' }
  for (const brand of ['Genuine', 'Local']) await books.db.addItem(`item_${brand}`, { ...pad, brand })
  expect(scanned(books, '0446-33471')).toEqual(['item_Genuine', 'item_Local'])
  expect(scanned(books, '04465-33471')).toHaveLength(2)
  // This barcode equals the shared part number without its hyphen. A barcode outranks a part
  // number, so the Genuine pad drops out of the result.
  await books.db.changeItem('item_Local', { barcode: '044633471' })
  expect(scanned(books, '0446-33471')).toEqual(['item_Local'])
  await books.db.changeItem('item_Local', { barcode: '036000291452' })
  // A 12-digit UPC-A code and the 13-digit EAN-13 code with a zero in front are the same code, so
  // either form has to find the part.
  expect(scanned(books, '0036000291452')).toEqual(['item_Local'])
  expect(searchItems(books, '0036000291452')).toHaveLength(1)
})

// Each step is a purchase: with a retail rate it is added, or changed if its uid exists; without
// one it is deleted. The dozen follows the piece once, 1100 × 150 / 100 = 1650. In the last case
// the correction alters only the quantity, so the 200 of pur_2 stands and the dozen costs 2200.
test.each<[string, [uid: string, retail?: number, qty?: number][], number]>([
  ['deleted and typed again', [['pur_1', 150], ['pur_1'], ['pur_2', 150]], 1_650],
  [
    'corrected',
    [
      ['pur_1', 1_500],
      ['pur_1', 150],
    ],
    1_650,
  ],
  [
    'corrected after a newer one, but for its rate',
    [
      ['pur_1', 150],
      ['pur_2', 200],
      ['pur_1', 150, 2],
    ],
    2_200,
  ],
])('a dozen gets dearer with a purchase’s retail rate, and cheaper for no mechanic: %s', async (_, steps, dozen) => {
  const { books } = await partsShop()
  for (const [uid, retail, qty = 1] of steps) {
    const line = { item: 'item_filter', name: 'Oil Filter', unit: 'pc', f: 1, qty, rate: 60, retail }
    // The method is picked anew at each step, as an earlier step may have added or deleted the
    // uid. It is called detached from books.db, so neither method may depend on `this`.
    const save = books.purchases.get(uid) ? books.db.changePurchase : books.db.addPurchase
    accepted(await (retail ? save(uid, { lines: [line], paid: 60 * qty }) : books.db.deletePurchase(uid)))
  }
  const pays = (partyKind: string) => rateFor(autoParts, books.items.get('item_filter')!, 'dzn', partyKind)
  // The mechanic's piece rate stays 90, so his dozen does not move: 1650 × 90 / 150 and 2200 × 90
  // / 200 are both 990.
  expect([pays('retail'), pays('mechanic')]).toEqual([dozen, 990])
})

test('a dozen of a quotation or a held bill stays a dozen when the unit gets another name or size', async () => {
  const { books, cartOf } = await partsShop()
  // The held line remembers the unit's name and its size of 12. Each call of billed prices that
  // same line against the item as it is then.
  const held = { ...cartOf('item_filter', 2), lines: [{ key: 0, item: 'item_filter', unit: 'dzn', f: 12, qty: 2 }] }
  const billed = () => cartFigures(books, held).lines.map(({ unit, f, price }) => [unit, f, price])
  expect(billed()).toEqual([['dzn', 12, 1_100]])
  accepted(await books.db.changeItem('item_filter', { units: [{ n: 'darjan', f: 12, r: 1_100 }] }))
  // The size still fits, so the line takes over the unit's new name along with its rate.
  expect(billed()).toEqual([['darjan', 12, 1_100]])
  accepted(await books.db.changeItem('item_filter', { units: [{ n: 'dzn', f: 10, r: 900 }] }))
  // Now the name fits but the size is 10. The line keeps its 12 pieces and, with no set rate for
  // them, costs 12 × 100.
  expect(billed()).toEqual([['dzn', 12, 1_200]])
})

test('an advance pays for a bill on udhaar, and the sale after it is for nobody', async () => {
  const { books, cartOf } = await partsShop()
  await books.db.addCustomer('cust_bilal', { name: 'Bilal', opening: -5_000, sites: ['LEA-1', 'LEA-2'] })
  const cart = withParty(books, cartOf('item_pad', 1, { withGst: false, method: 'udhaar' }), 'cust_bilal')
  expect(cart.site).toBe('LEA-1')
  // A balance below zero is an advance: nothing is paid now, and -5000 + 1005 leaves -3995.
  expect(cartFigures(books, cart)).toMatchObject({ paid: 0, balance: -5_000, balanceAfter: -3_995 })
  expect(nextCart(books, cart)).toMatchObject({ cust: '', site: '', method: 'cash' })
})

test('a bill of a part that was deleted meanwhile is refused', async () => {
  const { books, cartOf } = await partsShop()
  const { lines } = cartFigures(books, cartOf('item_pad', 1))
  // The lines were priced while the part existed, so it is saveBill that has to notice the
  // deletion and store nothing.
  await books.db.deleteItem('item_pad')
  expect(await books.db.saveBill('bill_1', { lines, paid: 1005 })).toEqual({
    refused: 'Brake Pad (Front) ab list mein nahi',
  })
  expect(books.bills.rows).toEqual([])
})

test('a cancelled udhaar bill does not come back once its customer is deleted', async () => {
  const { books, cartOf } = await partsShop()
  await books.db.addCustomer('cust_bilal', { name: 'Bilal' })
  const { lines } = cartFigures(books, cartOf('item_filter', 1))
  accepted(await books.db.saveBill('bill_1', { lines, cust: 'cust_bilal', method: 'udhaar' }))
  accepted(await books.db.setBillCancelled('bill_1', true))
  await books.db.deleteCustomer('cust_bilal')
  // Bringing the bill back would put a debt on a customer who is no longer in the list.
  expect(await books.db.setBillCancelled('bill_1', false)).toEqual({ refused: 'Bilal ab list mein nahi' })
})

test('the papers of an udhaar bill of a customer who had paid in advance', async () => {
  const { books, tx } = await partsShop()
  // Two boxes at 540.5 are 1081; less 81, plus 20 and 180, that makes 1200. After the 700 paid,
  // 500 comes off Akram's advance of 800 and 300 is left, so there is no due row and the stamp
  // says PAID.
  const lines = [
    { item: 'item_filter', name: 'Oil Filter — asli', unit: 'box', f: 6, qty: 2, price: 540.5, cost: 60, pno: '90915' },
  ]
  const terms = {
    cust: 'cust_akram',
    site: 'Corolla',
    rate: 'mechanic',
    method: 'udhaar',
    paid: 700,
    disc: 81,
    tax: 180,
  }
  // Months count from 0, so 2 is March, as in the 20260305 of the QR text.
  const date = new Date(2026, 2, 5, 14, 30).getTime()
  const bill = accepted(await books.db.saveBill('bill_1', { ...terms, lines, delivery: 20, date }))
  // This looks at the stored document itself: a salesman that was not given must leave no key
  // behind.
  const { data } = tx((tx) => tx.getDoc('ap_ord', 'bill_1'))!
  expect(data).toMatchObject({ k: 'bill', total: 1200, tax: 180, cancelled: false, loc: 'vodevu' })
  expect(Object.keys(data)).not.toContain('salesman')

  const { receipt, slip, text, phone } = billPaper(books, bill, billLayout)
  expect(phone).toBe('0300-1234567')
  expect(receipt).toMatchObject({
    customerPhone: '0300-1234567\nGari: Corolla',
    subtitle: 'Mechanic Bill',
    metaRows: expect.arrayContaining([
      ['Gari', 'Corolla'],
      ['NTN', '77'],
    ]),
    items: [{ rateText: '540.5', amountText: '1,081', subText: 'Part # 90915 • = 12 pc' }],
    paidRows: [
      ['Diya', 'Rs 700'],
      ['Khate se wusool', 'Rs 500'],
      ['Advance baqi', 'Rs 300'],
    ],
    dueRow: undefined,
    qrData: 'TALLIVO|AP|XY-0001|1200|20260305',
    stamp: 'PAID',
  })
  expect(renderToStaticMarkup(receiptWidgetFor(receipt, 'a4'))).toContain('NTN: 77')
  // A 58mm line holds 32 characters. The long dash in the name becomes a plain hyphen here, while
  // the chat text keeps it.
  expect(slip?.('58mm')).toContain(
    [
      'Oil Filter - asli',
      '  2 box x 540.5            1,081',
      '  Part # 90915',
      '--------------------------------',
      'Subtotal                   1,081',
      'Discount                     -81',
      'Bilty/kiraya                  20',
      'GST                          180',
      'TOTAL                      1,200',
      'Diya                         700',
      'Khate se wusool              500',
      'Advance baqi                 300',
    ].join('\n'),
  )
  expect(text).toContain('• Oil Filter — asli [90915] — 2 box x 540.5 = Rs 1,081')
  expect(text).not.toContain('Kul baqi')
  expect(receipt.summaryRows).toContainEqual(['GST 18%', 'Rs 180'])
  // The tax of 180 is 18% of 1081 - 81 = 1000. At 17 it no longer fits the setting, so the label
  // drops the percent while the amount stays as billed.
  await updateSettings(books.shop, autoParts.families.settings, { gstPct: 17 })
  expect(billPaper(books, bill, billLayout).receipt.summaryRows).toContainEqual(['GST', 'Rs 180'])
})
