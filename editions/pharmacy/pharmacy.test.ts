import { expect, test, vi } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { parseCsvRows } from '#documents/import/parseCsvRows.ts'
import { sheetRows } from '#documents/import/sheetRows.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import { periodTotals } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { billPaper } from '#editions/shopTemplate/papers/billPaper.ts'
import { customerBalance, supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { sharedValue } from '#kit/sharedValue.ts'
import { linesOf } from './counter/bill.ts'
import { billLayout } from './counter/billLayout.ts'
import { cartFigures, changeUnit, openCart } from './counter/cart.ts'
import { saveCart } from './counter/saveCart.tsx'
import type { Sale } from './counter/sellMedicines.ts'
import { pharmacyData } from './data.ts'
import { pharmacy, pharmacyCalls } from './kind.ts'
import { formInName, stockText } from './medicines/medicine.ts'
import { medicineDraft, medicineOf, withName } from './medicines/medicineDraft.ts'
import { medicineByCode, searchMedicines } from './medicines/medicineSearch.ts'
import { firstInStrips, isOwnList, medicineSheet, medicinesOfSheet } from './medicines/medicinesOfSheet.ts'
import { medicinesReport } from './medicines/medicinesReport.ts'
import { duesTo } from './parties/dues.ts'
import { linesOfSheet, purchaseSheet } from './purchases/linesOfSheet.ts'
import type { PurchaseLine } from './purchases/purchase.ts'
import { addEntry, openDraft, rateChange, saveDraft } from './purchases/purchaseDraft.ts'
import { pharmacyReports } from './reports/pharmacyReports.ts'
import { expiryLoss } from './reports/sales.ts'
import { returnTotal } from './returns/return.ts'
import { pharmacySheets } from './settings/pharmacySheets.ts'
import { daysToExpiry, parseExpiry } from './stock/expiry.ts'
import { batchesOf, reorderQty } from './stock/stock.ts'

vi.mock('#kit/overlays/chooseOption.tsx')
vi.mock('#kit/overlays/confirm.tsx')

const [expired, soon, late] = [200101, 209803, 209906]
const allTime = { start: 0, end: Number.MAX_SAFE_INTEGER, name: 'Ab tak' }

/** A pharmacy with one tablet of 10 × 10 at 5 a piece, and a distributor. */
async function openPharmacy() {
  const { books, tx, source } = await testBooks(pharmacy, pharmacyData)
  const calls = pharmacyCalls(books)
  accepted(
    await calls.addMedicine('med_a', { name: 'Aramol', perPatta: 10, perDabba: 10, rate: 5, tp: 4, minStock: 50 }),
  )
  accepted(await books.db.addSupplier('dist_m', { name: 'Madina' }))
  let count = 0
  const usual = {
    med: 'med_a',
    name: 'Aramol',
    batch: '',
    exp: 0,
    unit: 'goli',
    factor: 1,
    qty: 0,
    bonus: 0,
    tpUnit: 4,
    disc: 0,
    rate: 5,
  }
  return {
    ...{ books, calls, tx, source },
    buy: async (line: Partial<PurchaseLine>, date = ++count) =>
      accepted(await calls.addPurchase(`pur_${++count}`, { dist: 'dist_m', date, lines: [{ ...usual, ...line }] })),
    sell: (uid: string, pieces: number[], sale: Partial<Sale> = {}) =>
      calls.sellMedicines(uid, { lines: pieces.map((qty) => ({ med: 'med_a', unit: 'goli', qty })), ...sale }),
    taken: (uid: string) =>
      linesOf(books.bills.get(uid)!).map(({ alloc }) => alloc.map(({ b, q }) => `${b}:${q}`).join(' ')),
    stock: () =>
      batchesOf(books, 'med_a')
        .map(({ text, stock }) => `${text}:${stock}`)
        .join(' '),
  }
}

test.each([
  ...['03/26', '3/2026', '2026-03', '0326', '032026', '32026', 'Mar-2026', 'MAR 26', 'March 2026'].map(
    (text) => [text, 202603] as const,
  ),
  ...[
    '202603',
    '13/2026',
    '00/26',
    '01/2101',
    '15/03/2026',
    '05/03/2026',
    '05-Mar-2026',
    ' ',
    'abc',
    'abc-2026',
    '5/6',
    '12/5',
  ].map((text) => [text, 0] as const),
])('the expiry "%s" is %i', (text, exp) => expect(parseExpiry(text)).toBe(exp))

test('a medicine is good until the last moment of its month', () => {
  const moments = [new Date(2026, 2, 30, 12), new Date(2026, 2, 31, 23, 59), new Date(2026, 3, 1, 0, 1)]
  expect(moments.map((moment) => daysToExpiry(202603, moment.getTime()))).toEqual([1, 0, -1])
})

test('a batch keeps its first text and expiry; the bonus lowers its cost, but not the trade price', async () => {
  const { books, buy } = await openPharmacy()
  await buy({ batch: 'b1 ', qty: 5 })
  await buy({ batch: 'B1', exp: late, qty: 5 })
  await buy({ batch: 'B1', exp: soon, unit: 'dabba', factor: 100, qty: 10, bonus: 2, tpUnit: 1000, disc: 10, rate: 12 })
  expect(batchesOf(books, 'med_a')).toMatchObject([{ text: 'b1', exp: late, stock: 1210, cost: 7.5, dist: 'dist_m' }])
  const medicine = books.medicines.get('med_a')!
  expect(medicine).toMatchObject({ tp: 9, rate: 12, dist: 'dist_m' })
  expect([stockText(medicine, 1213), reorderQty(books, { ...medicine, minStock: 720 })]).toEqual([
    '12 dabba 1 patta 3 goli',
    300,
  ])
})

test('the batch of a new medicine is known before its pieces are counted', async () => {
  const { books, calls } = await openPharmacy()
  accepted(await calls.addMedicine('med_n', { name: 'Nelin' }, { batch: 'n7', exp: late, qty: 0 }))
  expect(batchesOf(books, 'med_n', true)).toMatchObject([{ key: 'N7', exp: late, stock: 0 }])
})

test('pieces that came for free have cost nothing, and those without a price what the medicine costs', async () => {
  const { books, buy, sell } = await openPharmacy()
  await buy({ batch: 'FREE', exp: soon, qty: 0, bonus: 10 })
  await buy({ batch: 'NONE', exp: late, qty: 10, tpUnit: 0 })
  accepted(await sell('bill_1', [10, 10]))
  expect(linesOf(books.bills.get('bill_1')!).map(({ tp }) => tp)).toEqual([0, 4])
  // one that is free among paid ones of its batch leaves their cost
  await buy({ batch: 'NONE', exp: late, qty: 10, tpUnit: 3 })
  await buy({ batch: 'NONE', exp: late, qty: 0, bonus: 1 })
  expect(batchesOf(books, 'med_a')).toMatchObject([{ cost: 3 }])
})

test.each([
  [{}, ['SOON:10 TWIN:5', 'TWIN:5 LATE:10 NONE:10 :5']],
  [{ fifo: false }, ['NONE:10 LATE:5', 'LATE:5 TWIN:10 SOON:10 :5']],
])('with the settings %o two lines take %o', async (rules, expected) => {
  const { books, buy, sell, taken } = await openPharmacy()
  const batches = { '': soon, NONE: 0, LATE: late, SOON: soon, TWIN: soon, OLD: expired }
  for (const [batch, exp] of Object.entries(batches)) await buy({ batch, exp, qty: 10 })
  await updateSettings(books.shop, pharmacy.families.settings, rules)
  for (const _press of [1, 2]) accepted(await sell('bill_1', [15, 30]))
  expect([taken('bill_1'), books.bills.rows.length]).toEqual([expected, 1])
})

test('nothing expired, missing or without its prescription is sold unless the cashier has agreed', async () => {
  const { books, calls, buy, sell, stock } = await openPharmacy()
  await buy({ batch: 'OLD', exp: expired, qty: 15 })
  await buy({ batch: 'NEW', exp: late, qty: 20 })
  expect(await sell('bill_1', [30])).toEqual({ refused: expect.stringContaining('stock kam') })
  accepted(await sell('bill_1', [30], { agreed: { short: ['med_a'] } }))
  expect(stock()).toBe('OLD:15 :-10')
  await updateSettings(books.shop, pharmacy.families.settings, { blockExpired: false })
  expect(await sell('bill_2', [5])).toEqual({ refused: expect.stringContaining('expire') })
  accepted(await calls.changeMedicine('med_a', { narcotic: true }))
  const agreed = { expired: ['med_a'] }
  expect(await sell('bill_2', [5], { agreed })).toEqual({ refused: expect.stringContaining('parchi') })
  accepted(await sell('bill_2', [5], { agreed, parchi: true }))
  expect(stock()).toBe('OLD:10 :-10')
})

test('a bill is stored under its own keys, and its slip names licence, batch and expiry', async () => {
  const { books, buy, sell, tx } = await openPharmacy()
  await updateSettings(books.shop, pharmacy.families.settings, { dl: '07-123', terms: '' })
  await buy({ batch: 'A', exp: soon, qty: 300 })
  accepted(await sell('bill_1', [202], { discPct: 7.5, given: 1000, date: 5, by: 'a@b.pk' }))
  expect(tx((tx) => tx.getDoc('md_ord', 'bill_1')?.data)).toEqual({
    ...{ uid: 'bill_1', updatedAt: expect.any(Number) },
    ...{ k: 'bill', no: 1, date: 5, createdAt: 5, cust: '', custName: '', doctor: '', note: '', by: 'a@b.pk' },
    ...{ discPct: 7.5, disc: 76, total: 934, method: 'cash', paid: 934, given: 1000, parchi: false, cancelled: false },
    lines: [
      {
        med: 'med_a',
        name: 'Aramol',
        unit: 'goli',
        qty: 202,
        price: 5,
        base: 202,
        tp: 4,
        alloc: [{ b: 'A', e: soon, q: 202 }],
      },
    ],
  })
  const slip = billPaper(books, books.bills.rows[0], billLayout).slip?.('58mm')
  expect(slip).toMatch(/DL # 07-123[\s\S]*B# A {2}Exp 03\/2098[\s\S]*TOTAL +934\nCash +1,000\nWapas +66\n/)
})

test('the picture names no walk-in customer, and the chat text no rate', async () => {
  const { books, buy, sell } = await openPharmacy()
  await buy({ qty: 10 })
  accepted(await sell('bill_1', [2]))
  const paper = (custName: string) => billPaper(books, { ...books.bills.rows[0], custName }, billLayout)
  const named = (custName: string) => new Map(paper(custName).receipt.metaRows).get('Customer')
  expect(['', 'Walk-in', ' Sadiq '].map(named)).toEqual([undefined, undefined, 'Sadiq'])
  expect(paper('Walk-in').text).toContain('Customer: Walk-in\n\n• Aramol — 2 goli = Rs 10\n')
})

test('returns refill the batches from the last one, each only up to what the bill took from it', async () => {
  const { books, calls, buy, sell, stock } = await openPharmacy()
  await buy({ batch: 'A', exp: soon, qty: 12 })
  await buy({ batch: 'B', exp: late, qty: 8 })
  accepted(await sell('bill_1', [20]))
  const takeBack = (uid: string, qty: number) =>
    calls.takeBack(uid, { bill: 'bill_1', refund: 'khata', reason: 'wapsi', quantities: [qty] })
  const first = {
    refund: 'cash',
    lines: [
      { batch: 'B', base: 8, value: 40 },
      { batch: 'A', base: 2, value: 10 },
    ],
  }
  expect(await takeBack('ret_1', 10)).toMatchObject(first)
  expect(await takeBack('ret_2', 11)).toHaveProperty('refused')
  expect(await takeBack('ret_2', 10)).toMatchObject({ lines: [{ batch: 'A', base: 10 }] })
  expect(stock()).toBe('A:12 B:8')
  expect(await books.db.setBillCancelled('bill_1', true)).toHaveProperty('refused')
})

test('what was paid is paid back: less the discount, and all of it with the last piece', async () => {
  const { books, calls, buy, sell } = await openPharmacy()
  await buy({ batch: 'A', exp: soon, qty: 20 })
  accepted(await sell('bill_1', [20], { discPct: 10 }))
  const paidBack: number[] = []
  for (const [at, qty] of [7, 7, 6].entries()) {
    const goods = { bill: 'bill_1', refund: 'cash', reason: 'wapsi', quantities: [qty] }
    paidBack.push(returnTotal(accepted(await calls.takeBack(`ret_${at}`, goods))))
  }
  expect(paidBack).toEqual([31.5, 31.5, 27])
  expect(periodTotals(books, allTime)).toMatchObject({ sale: 0, profit: 0, cash: 0 })
})

test.each([
  ['cash', '80', { paid: 100, given: 80 }, 0],
  ['udhaar', '80', { paid: 80, given: 0 }, 20],
])('a bill of 100, with what is typed as handed over: %s, %s', async (method, typed, money, owed) => {
  const { books, buy } = await openPharmacy()
  accepted(await books.db.addCustomer('cust_s', { name: 'Sadiq' }))
  await buy({ batch: 'A', exp: late, qty: 100 })
  const line = { med: 'med_a', unit: 'patta', qty: 2 }
  const cart = sharedValue({ ...openCart({ cust: 'cust_s', lines: [line] }), given: typed, paidNow: typed })
  await saveCart({ books, cart, opening: {} }, method)
  expect(books.bills.rows).toMatchObject([{ disc: 0, ...money }])
  expect(customerBalance(books, 'cust_s')).toBe(owed)
})

test('what is typed as paid with a distributor’s bill is money of the bill, whatever he has in advance', async () => {
  const { books, buy } = await openPharmacy()
  accepted(await books.db.addPayment('pay_1', { kind: 'dist', party: 'dist_m', amount: 600 }))
  const bill = await buy({ exp: late, qty: 250 })
  vi.mocked(confirm).mockReset().mockResolvedValue(true)
  const stored = books.purchases.get(bill.uid)
  expect(await saveDraft(books, sharedValue({ ...openDraft(books, { stored }), paid: '1000' }))).toBe(true)
  expect([books.purchases.rows[0].paid, supplierBalance(books, 'dist_m')]).toEqual([1000, -600])
})

test('a photo added to an old bill brings no old prices back, and asks about none', async () => {
  const { books, calls, buy } = await openPharmacy()
  const { uid } = await buy({ batch: 'A', exp: late, qty: 100, tpUnit: 4, rate: 5 })
  accepted(await calls.changeMedicine('med_a', { tp: 4.5, rate: 6 }))
  const draft = openDraft(books, { stored: books.purchases.get(uid) })
  expect(rateChange(books, draft.lines[0], draft.before)).toBe('')
  expect(await saveDraft(books, sharedValue(draft))).toBe(true)
  expect(books.medicines.get('med_a')).toMatchObject({ tp: 4.5, rate: 6 })
  const lines = [{ ...draft.lines[0], rate: 7 }]
  expect(rateChange(books, lines[0], draft.before)).toMatch(/6 → .* 7/)
  accepted(await calls.changePurchase(uid, { lines }))
  expect(books.medicines.get('med_a')).toMatchObject({ tp: 4.5, rate: 7 })
})

test('a medicine costs what was typed last for it', async () => {
  const { books, calls, buy } = await openPharmacy()
  const tp = () => books.medicines.get('med_a')!.tp
  const { uid, lines } = await buy({ batch: 'OLD', exp: late, qty: 100, tpUnit: 3 })
  await buy({ batch: 'NEW', exp: late, qty: 100, tpUnit: 4.5 })
  accepted(await calls.changePurchase(uid, { note: 'photo' }))
  expect(tp()).toBe(4.5)
  accepted(await calls.changePurchase(uid, { lines: [{ ...lines[0], tpUnit: 3.5 }] }))
  expect(tp()).toBe(3.5)
})

test('a medicine that is bought again has the price and the discount of its last bill, and not both in its price', async () => {
  const { books, calls, buy } = await openPharmacy()
  const proposed = () => openDraft(books, { med: 'med_a' }).entry
  expect(proposed()).toMatchObject({ unit: 'dabba', tpUnit: '400', disc: '' })
  await buy({ batch: 'A', exp: late, unit: 'patta', factor: 10, qty: 5, tpUnit: 33.33, disc: 12.5 })
  expect(proposed()).toMatchObject({ unit: 'dabba', tpUnit: '333.3', disc: '12.5' })
  // a trade price that the owner has typed since is what he pays
  accepted(await calls.changeMedicine('med_a', { tp: 3 }))
  expect(proposed()).toMatchObject({ tpUnit: '300', disc: '' })
})

test('a month that was over when the bill came is refused, and one that ended since then is not', async () => {
  const { books } = await openPharmacy()
  const add = (expiry: string, date: number) => {
    const { entry, ...draft } = openDraft(books, { med: 'med_a' })
    return addEntry(books, sharedValue({ ...draft, date, entry: { ...entry!, qty: '1', expiry } }))
  }
  expect(add('03/20', 0)).toBe('Expiry 03/2020 guzar chuki, theek karein')
  expect([add('03/20', new Date(2020, 1, 5).getTime()), add('', 0)]).toEqual([undefined, undefined])
})

test('a typed line that waits when its bill is saved is refused if it is wrong, and else asked about', async () => {
  const { books } = await openPharmacy()
  const { entry, ...draft } = openDraft(books, { med: 'med_a', dist: 'dist_m' })
  const save = (expiry: string) => saveDraft(books, sharedValue({ ...draft, entry: { ...entry!, expiry } }))
  vi.mocked(confirm).mockReset().mockResolvedValueOnce(false).mockResolvedValue(true)
  expect(await save('03/20')).toBe('Expiry 03/2020 guzar chuki, theek karein')
  expect(await save('06/98')).toBe('Kam se kam 1 dawai add karein')
  expect(await save('06/98')).toBe(true)
})

test('a packing that is corrected while a bill is typed in counts for its lines', async () => {
  const { books, calls, stock } = await openPharmacy()
  const price = { tpUnit: 1000, disc: 0, rate: 1200 }
  const line = {
    med: 'med_a',
    name: 'Aramol',
    batch: 'A',
    exp: late,
    unit: 'patta',
    factor: 10,
    qty: 5,
    bonus: 0,
    ...price,
  }
  const draft = sharedValue({ ...openDraft(books, { dist: 'dist_m' }), lines: [line] })
  accepted(await calls.changeMedicine('med_a', { form: 'inj', perPatta: 1, rate: 1200 }))
  expect(await saveDraft(books, draft)).toBe(true)
  expect(stock()).toBe('A:5')
  // its form may have stood open for days
  expect(books.purchases.rows[0].date).toBe(books.purchases.rows[0].createdAt)
})

test('expired batches become a claim and a write-off once, and a settled claim is no loss', async () => {
  const { books, calls, buy, stock } = await openPharmacy()
  await buy({ batch: 'OLD', exp: expired, qty: 300 })
  accepted(
    await calls.correctStock('adj_1', {
      med: 'med_a',
      batch: 'own',
      exp: expired,
      mode: 'set',
      qty: 10,
      reason: 'theek',
    }),
  )
  accepted(await calls.changeMedicine('med_a', { dist: '' }))
  const picked = ['old', 'OWN'].map((batch) => ({ med: 'med_a', batch }))
  accepted(await calls.makeExpiryReturns(picked))
  expect(await calls.makeExpiryReturns(picked)).toHaveProperty('refused')
  expect([stock(), supplierBalance(books, 'dist_m'), expiryLoss(books, allTime)]).toEqual(['', 0, 1240])
  accepted(await calls.setClaimSettled(books.returns.rows[0].uid, true))
  expect([supplierBalance(books, 'dist_m'), expiryLoss(books, allTime)]).toEqual([0, 40])
  expect(await calls.deleteDistributor('dist_m')).toHaveProperty('refused')
})

test('a purchase moves the pieces of the batch that it names, whatever was sold before or since', async () => {
  const { books, calls, buy, sell, stock } = await openPharmacy()
  accepted(await sell('bill_1', [40], { agreed: { short: ['med_a'] } }))
  const { uid, lines } = await buy({ batch: 'X1', exp: late, qty: 100 })
  expect(stock()).toBe('X1:100 :-40')
  accepted(await sell('bill_2', [80]))
  accepted(await calls.changePurchase(uid, { lines: [{ ...lines[0], batch: 'Y1' }] }))
  expect(stock()).toBe('Y1:100 :-40 X1:-80')
  accepted(await books.db.deletePurchase(uid))
  expect(stock()).toBe(':-40 X1:-80')
})

test('an old batch is claimed from the usual distributor', async () => {
  const { books, calls, buy } = await openPharmacy()
  await buy({ batch: 'NEW', exp: late, qty: 100 })
  const old = { med: 'med_a', batch: 'own', exp: expired, mode: 'add' as const, qty: 5, reason: 'theek' }
  accepted(await calls.correctStock('adj_1', old))
  accepted(await calls.makeExpiryReturns([{ med: 'med_a', batch: 'own' }]))
  expect(books.returns.rows).toMatchObject([{ party: 'dist_m', lines: [{ base: 5 }] }])
})

test('a medicine has as many pieces as before in whatever packing, and so many come back and leave', async () => {
  const { books, calls, buy, sell, stock } = await openPharmacy()
  const { uid } = await buy({ batch: 'A', exp: late, unit: 'dabba', factor: 100, qty: 1, tpUnit: 400 })
  accepted(await sell('bill_1', [], { lines: [{ med: 'med_a', unit: 'patta', qty: 1 }] }))
  accepted(await calls.changeMedicine('med_a', { perPatta: 14 }))
  expect(stock()).toBe('A:90')
  accepted(await books.db.setBillCancelled('bill_1', true))
  expect(stock()).toBe('A:100')
  accepted(await books.db.deletePurchase(uid))
  expect(stock()).toBe('')
})

test('a wrong expiry of the first stock is corrected, with or without a count', async () => {
  const { books, calls } = await openPharmacy()
  accepted(await calls.addMedicine('med_b', { name: 'Insulin', tp: 900 }, { batch: 'X', exp: expired, qty: 5 }))
  const corrected = async (exp: number, qty: number) => {
    const correction = { med: 'med_b', batch: 'x', exp, mode: 'add' as const, qty, reason: 'theek' }
    accepted(await calls.correctStock(`adj_${exp}`, correction))
    return batchesOf(books, 'med_b')
  }
  expect(await corrected(soon, 0)).toMatchObject([{ text: 'X', exp: soon, stock: 5, cost: 900 }])
  expect(await corrected(late, 1)).toMatchObject([{ text: 'X', exp: late, stock: 6, cost: 900 }])
})

test('payments settle the oldest due first, and a bill is overdue after the terms', async () => {
  const { books, buy } = await openPharmacy()
  const now = 100 * dayLength
  accepted(await books.db.changeSupplier('dist_m', { opening: 1000 }))
  await buy({ qty: 1250 }, now - 45 * dayLength)
  await buy({ qty: 100 }, now - 30 * dayLength)
  accepted(await books.db.addPayment('pay_1', { kind: 'dist', party: 'dist_m', amount: 3000 }))
  expect(duesTo(books, books.suppliers.rows[0], now)).toEqual({
    aging: [400, 3000, 0],
    overdue: 3000,
    nextPayment: now,
  })
})

test('the reports add up to the bills, with each line bearing its share of the discount', async () => {
  const { books, calls, buy, sell } = await openPharmacy()
  accepted(await books.db.addCustomer('cust_s', { name: 'Sadiq' }))
  await buy({ batch: 'A', exp: late, qty: 100 })
  accepted(await sell('bill_1', [10, 10], { discPct: 10 }))
  accepted(await sell('bill_2', [30], { method: 'udhaar', cust: 'cust_s', patient: 'Amna', salesman: 'Naveed' }))
  accepted(await calls.changeMedicine('med_a', { schedule: true }))
  const rows = (title: string) =>
    pharmacyReports.find((one) => one.title.startsWith(title))!.make!(books, allTime).sections[0].rows
  expect(rows('Company')).toEqual([['Doosri', 2, 240, 40, '16.7%', '100.0%']])
  expect(rows('Dawai')).toEqual([['Aramol', '', 2, '5 patta', 240, 40, '16.7%']])
  expect(rows('Staff')).toEqual([
    ['Naveed', 1, 150, 30, '62.5%'],
    ['Owner', 1, 90, 10, '37.5%'],
  ])
  expect(rows('Stock')).toEqual([['Aramol', '', '5 patta', 200, 250, '06/2099']])
  expect(rows('Distributor')).toEqual([['Madina', 400, 0, 400, 400, 0]])
  expect(rows('Udhaar')[0].slice(0, 3)).toEqual(['Sadiq', '', 150])
  expect(rows('Schedule').map((row) => [row[2], row[7]])).toEqual([
    ['Amna', 'Nahi'],
    ['Walk-in customer', 'Nahi'],
    ['Walk-in customer', 'Nahi'],
  ])
})

test.each([
  ['Zincol Syrup', 'syrup'],
  ['ZINCOL SYP. 120ml', 'syrup'],
  ['Inj. Zincol 5ml', 'inj'],
  ['Zincol Eye Drops', 'drops'],
  ['Gelozin 40mg', 'tab'],
  ['Zincol Soft Gel Caps', 'cap'],
  ['Zincol 60ml', 'other'],
])('a bottle is no strip of tablets: %s is %s', (name, form) => {
  expect(formInName(name)).toBe(form)
  const typed = medicineDraft(undefined)
  expect(withName(typed, name)).toMatchObject({ name, form })
  expect(withName({ ...typed, form: 'sachet' }, name)).toEqual({ name })
})

test('twelve bottles of a new syrup are bought as twelve, unless its box was typed', async () => {
  const { books, calls } = await openPharmacy()
  const typed = medicineDraft(undefined)
  for (const [uid, perDabba] of Object.entries({ med_s: typed.perDabba, med_t: '24' })) {
    const syrup = { ...typed, perDabba, ...withName({ ...typed, perDabba }, `Zincol Syrup ${uid}`) }
    accepted(await calls.addMedicine(uid, medicineOf(syrup)))
  }
  const unitOf = (med: string) => openDraft(books, { med }).entry?.unit
  expect(['med_a', 'med_s', 'med_t'].map(unitOf)).toEqual(['dabba', 'goli', 'dabba'])
  // an imported list seldom tells how many strips a box has
  accepted(await calls.addMedicine('med_i', { name: 'Zincol', perPatta: 10 }))
  expect(unitOf('med_i')).toBe('patta')
})

test('a list of batches brings its stock along, which is owed to nobody', async () => {
  const { books, calls } = await openPharmacy()
  const list =
    'Name,Packing,Batch,Expiry,Qty,TP,MRP\nCofmol,10x14,A2,09/2029,1,42,56\nCofmol,10x14,A1,Aug-2028,5,28,42\nCofmol,,,,,1,1'
  const rows = medicinesOfSheet(sheetRows(parseCsvRows(list), medicineSheet)!, [], 'patta')
  expect(rows.map(({ problem }) => problem)).toEqual([undefined, undefined, 'row 2 mein bhi hai'])
  // one medicine has one price, and the preview shows it
  expect(rows.slice(0, 2).map(({ medicine }) => medicine.rate)).toEqual([4, 4])
  const openings = rows.slice(0, 2).map(({ opening }) => opening)
  accepted(await calls.addMedicines([{ ...rows[0].medicine, openings }]))
  const { uid } = rows[0].medicine
  expect(books.medicines.get(uid)).toMatchObject({ perPatta: 14, perDabba: 10, tp: 3, rate: 4 })
  expect(batchesOf(books, uid)).toMatchObject([
    { text: 'A1', exp: 202808, stock: 70, cost: 2 },
    { text: 'A2', exp: 202909, stock: 14, cost: 3 },
  ])
  expect(books.purchases.rows).toEqual([])
})

test.each([
  ['3', 30],
  ['3 strips', 30],
  ['2 Box + 1 Patta', 210],
  ['5 tab', 5],
])('a stock of "%s" in a list that counts strips is %d tablets', (stock, pieces) => {
  const rows = sheetRows(parseCsvRows(`Name,Packing,Stock\nCofmol,10x10,${stock}`), medicineSheet)!
  expect(medicinesOfSheet(rows, [], 'patta')[0].opening.qty).toBe(pieces)
})

test.each([
  ['1 Dabba = 10 Patte = 140 Goli', 10, 14],
  ['1 Dabba = 10 Goli', 10, 1],
  ['1 Goli', 1, 1],
  ['10 X 14', 10, 14],
  ['1x10x14', 10, 14],
  ["3 x 10's", 3, 10],
  ["20's", 1, 20],
  ['30 Tab', 1, 30],
  ['Pack of 6', 1, 6],
  ['', 1, 10],
])('the packing "%s" is %d strips of %d', (packing, perDabba, perPatta) => {
  const rows = sheetRows(parseCsvRows(`Item,Pack\nCofmol,${packing}`), medicineSheet)!
  expect(medicinesOfSheet(rows, [])[0].medicine).toMatchObject({ perDabba, perPatta })
})

test('a packing that says nothing is named, and the count of packs is none', () => {
  const rows = sheetRows(parseCsvRows('Item,Packing\nCofmol,Strip\nCofmol Syrup,120 ml'), medicineSheet)!
  const warnings = medicinesOfSheet(rows, []).map(({ warning }) => warning)
  expect(warnings).toEqual([expect.stringContaining('Packing "Strip"'), undefined])
  const packs = sheetRows(parseCsvRows('Item,Pack Rate,Qty (Packs)\nCofmol,90,6'), medicineSheet)!
  expect(medicinesOfSheet(packs, [])).toMatchObject([{ medicine: { perPatta: 10, rate: 9 }, opening: { qty: 60 } }])
})

test.each([
  'Pack Size,TP,MRP,Box Stock',
  'Pack,TP/Box,Box MRP,Stock in Box',
  'Packing,Dabba Khareed,Price Per Box,Qty',
  'Pack,TP,MRP,Boxes',
])('the box in the headings "%s" is not its size', (headings) => {
  const rows = sheetRows(parseCsvRows(`Name,${headings}\nCofmol,10x10,300,350,5`), medicineSheet, { stock: 4 })!
  expect(medicinesOfSheet(rows, [], 'dabba')).toMatchObject([{ medicine: { tp: 3, rate: 3.5 }, opening: { qty: 500 } }])
  const unpacked = sheetRows(parseCsvRows(`Name,${headings}\nCofmol,,300,350,5`), medicineSheet, { stock: 4 })!
  expect(medicinesOfSheet(unpacked, [])).toMatchObject([{ medicine: { perDabba: 1, rate: 35 } }])
})

test('the price of a list is asked about with a medicine that comes in boxes', () => {
  const rows = sheetRows(parseCsvRows('Item,Pack,MRP\nCofmol,1x10,90\nZincol,3x10,270'), medicineSheet)!
  expect(firstInStrips(rows)).toMatchObject({ medicine: { name: 'Zincol' }, price: 270 })
})

test('a first stock below 0 is none, also where its batch is named', async () => {
  const { books, calls } = await openPharmacy()
  accepted(await calls.addMedicine('med_n', { name: 'Zincol', tp: 4 }, { batch: 'A1', exp: late, qty: -50 }))
  expect(batchesOf(books, 'med_n').filter(({ stock }) => stock !== 0)).toEqual([])
})

test('the program reads its own lists of medicines again', async () => {
  const { books, buy } = await openPharmacy()
  await buy({ batch: 'A1', exp: late, unit: 'dabba', factor: 100, qty: 2, tpUnit: 400 })
  await buy({ batch: 'B2', exp: late + 100, qty: 30 })
  const [workbook] = pharmacySheets(books)
  const [list] = medicinesReport(books, books.medicines.rows).sections
  const { form, perPatta, perDabba, tp, rate } = books.medicines.rows[0]
  for (const { header, rows } of [workbook, { ...list, header: list.headers }]) {
    const cells = [header, ...rows].map((cells, at) => ({ line: at + 1, cells: cells.map(String) }))
    const sheet = sheetRows(cells, medicineSheet)!
    expect(isOwnList(sheet)).toBe(true)
    expect(medicinesOfSheet(sheet, [], 'goli')).toMatchObject([
      { medicine: { form, perPatta, perDabba, tp, rate }, opening: { qty: 230 } },
    ])
  }
})

test('imports tell the trade rate from the retail rate, whichever stands first', async () => {
  const { books } = await openPharmacy()
  const list =
    'Item Name,Trade Rate,Retail Rate,Goli per strip\nSyrup Cof,80,100,\nCofmol,2,3,14\nInsulin,900,1080,\nARAMOL,1,1,'
  const read = (unit: string) =>
    medicinesOfSheet(sheetRows(parseCsvRows(list), medicineSheet)!, books.medicines.rows, unit)
  expect(read('goli')).toMatchObject([
    { medicine: { form: 'syrup', perPatta: 1, tp: 80, rate: 100 }, problem: undefined },
    { medicine: { form: 'tab', perPatta: 14, tp: 2, rate: 3 }, problem: undefined },
    { medicine: { perPatta: 10, tp: 900, rate: 1080 } },
    { problem: 'Pehle se list mein hai' },
  ])
  expect(read('patta')).toMatchObject([
    { medicine: { tp: 80, rate: 100 } },
    { medicine: { tp: 0.143, rate: 0.214 } },
    { medicine: { tp: 90, rate: 108 } },
    {},
  ])
  const strips = sheetRows(parseCsvRows('Name,TP,MRP\nRavimol,36,45\nSyrup X,80,100'), medicineSheet)!
  expect(medicinesOfSheet(strips, [])).toMatchObject([
    { medicine: { perPatta: 10, tp: 3.6, rate: 4.5 } },
    { medicine: { perPatta: 1, tp: 80, rate: 100 } },
  ])
  const bill =
    'Product,Retail Rate,Trade Rate,Expiry,Qty,Disc\nara-mol,6,400,032026,2,5%\nAramol,,400,46112,1,\nOther,1,1,,1,'
  expect(linesOfSheet(sheetRows(parseCsvRows(bill), purchaseSheet)!, books.medicines.rows)).toMatchObject([
    { goods: { rate: 6, tpUnit: 400, exp: 202603, factor: 100, disc: 5 } },
    { goods: { rate: 5, exp: 202603 } },
    { problem: 'Dawai list mein nahi' },
  ])
})

test.each([
  ['of a box', 5, 600, 6],
  ['of a strip', 5, 60, 6],
  ['of a tablet', 5, 6, 6],
  ['of a box, for a medicine without one', 0, 480, 4.8],
  ['of a box, for one without a price that costs a little more', 0, 390, 3.9],
  ['of a tablet, for one without a price that brings much', 0, 15, 15],
  ['none', 5, 0, 5],
])("a distributor's sheet states the retail price %s", async (_, known, stated, rate) => {
  const { books, calls } = await openPharmacy()
  accepted(await calls.changeMedicine('med_a', { rate: known }))
  const rows = sheetRows(parseCsvRows(`Name,Qty,Trade,MRP\nAramol,2,400,${stated}`), purchaseSheet)!
  expect(linesOfSheet(rows, books.medicines.rows)).toMatchObject([{ goods: { rate, tpUnit: 400, factor: 100 } }])
})

test.each([
  ['goli', 1, 5],
  ['dabba', 0.5, 250],
])('half a strip changed to %s is %d, so that what is paid is what leaves the stock', async (unit, qty, total) => {
  const { books } = await openPharmacy()
  const cart = sharedValue(openCart({ lines: [{ med: 'med_a', unit: 'patta', qty: 0.5 }] }))
  changeUnit({ books, cart, opening: {} }, 0, unit)
  expect(cartFigures(books, cart.get())).toMatchObject({ lines: [{ qty }], total })
})

test('the search puts the very barcode first, then names that begin with the text, and finds a batch', async () => {
  const { books, calls, buy } = await openPharmacy()
  const more = [
    { name: 'Aab', formula: 'Tramadol' },
    { name: 'Ramex', barcode: '036000291452' },
    { name: 'Zinc', barcode: 'RAM' },
  ]
  accepted(await calls.addMedicines(more.map((values) => ({ uid: `med_${values.name}`, ...values }))))
  await buy({ batch: 'K7', qty: 5 })
  const found = (...asked: [string, number, 'barcode'?]) => searchMedicines(books, ...asked).map(({ name }) => name)
  expect(found('ram', 9)).toEqual(['Zinc', 'Ramex', 'Aab', 'Aramol'])
  expect(found('ram', 2)).toEqual(['Zinc', 'Ramex'])
  expect([found('dol aab', 9), found('dol-aab', 9)]).toEqual([['Aab'], ['Aab']])
  expect(found('k7', 9, 'barcode')).toEqual(['Aramol'])
  expect(found('0036000291452', 9)).toEqual(['Ramex'])
  // typed after a medicine, 12 is its quantity
  await buy({ batch: '12', qty: 5 })
  const codes = ['k7', '12', '0036000291452']
  expect(codes.map((code) => medicineByCode(books, code)?.name)).toEqual(['Aramol', undefined, 'Ramex'])
})
