import { expect, test, vi } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { parseCsvRows } from '#documents/import/parseCsvRows.ts'
import { sheetRows } from '#documents/import/sheetRows.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import { periodTotals } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { billPaper } from '#editions/shopTemplate/papers/billPaper.ts'
import { purchasePaid } from '#editions/shopTemplate/parties/aging.ts'
import { customerBalance, supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { sharedValue } from '#kit/sharedValue.ts'
import { linesOf, type PharmacyBill } from './counter/bill.ts'
import { billLayout } from './counter/billLayout.ts'
import { cartFigures, changeUnit, openCart } from './counter/cart.ts'
import { saveCart } from './counter/saveCart.tsx'
import type { Sale } from './counter/sellMedicines.ts'
import { pharmacyData } from './data.ts'
import { pharmacy, pharmacyCalls } from './kind.ts'
import { stockText } from './medicines/medicine.ts'
import { medicineByCode, searchMedicines } from './medicines/medicineSearch.ts'
import { medicineSheet, medicinesOfSheet } from './medicines/medicinesOfSheet.ts'
import { duesTo } from './parties/dues.ts'
import { linesOfSheet, purchaseSheet } from './purchases/linesOfSheet.ts'
import type { PurchaseLine } from './purchases/purchase.ts'
import { openDraft, rateChange, saveDraft } from './purchases/purchaseDraft.ts'
import { pharmacyReports } from './reports/pharmacyReports.ts'
import { expiryLoss } from './reports/sales.ts'
import { refundsOf, returnTotal } from './returns/return.ts'
import { daysToExpiry, parseExpiry } from './stock/expiry.ts'
import { batchesInStock, batchesOf, expiryWatchList, reorderQty, sellableStock } from './stock/stock.ts'
import { stockMoves } from './stock/stockMove.ts'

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

test('pieces without a number have the expiry of those that are left, however they came', async () => {
  const { books, calls, buy, sell } = await openPharmacy()
  const expiries = () => batchesOf(books, 'med_a').map(({ exp }) => exp)
  const count = async (uid: string, qty: number) =>
    accepted(await calls.correctStock(uid, { med: 'med_a', batch: '', exp: soon, mode: 'set', qty, reason: 'theek' }))
  await buy({ exp: soon, qty: 10 })
  accepted(await sell('bill_1', [8]))
  await buy({ exp: late, qty: 10 })
  expect(expiries()).toEqual([soon])
  await count('adj_1', 13)
  accepted(await sell('bill_2', [3]))
  expect(expiries()).toEqual([late])
  await buy({ exp: soon, qty: 5 })
  expect(expiries()).toEqual([soon])
  accepted(await sell('bill_3', [5]))
  expect(expiries()).toEqual([late])
  accepted(await sell('bill_4', [10]))
  await count('adj_2', 5)
  expect(expiries()).toEqual([soon])
})

test.each([
  ['first stock without an expiry', 50, 100],
  ['pieces that were sold before they were counted', 0, 102],
])('what is left without a number keeps the expiry of the newest purchase: %s', async (_, first, sold) => {
  const { books, calls, buy, sell } = await openPharmacy()
  const count = async (uid: string, qty: number) =>
    accepted(await calls.correctStock(uid, { med: 'med_a', batch: '', exp: 0, mode: 'set', qty, reason: 'theek' }))
  await count('adj_1', first)
  await buy({ exp: soon, qty: 100 })
  accepted(await sell('bill_1', [sold]))
  await count('adj_2', 50)
  expect(batchesOf(books, 'med_a')).toMatchObject([{ exp: soon, stock: 50 }])
})

test('pieces without a number are sold, and go back to who brought them, by their expiry', async () => {
  const { books, calls, buy, sell, stock } = await openPharmacy()
  accepted(await books.db.addSupplier('dist_s', { name: 'Sehat' }))
  await buy({ exp: expired, qty: 3 })
  accepted(await calls.changePurchase((await buy({ exp: late, qty: 100 })).uid, { dist: 'dist_s' }))
  for (const mode of ['sub', 'add'] as const)
    accepted(
      await calls.correctStock(`adj_${mode}`, { med: 'med_a', batch: '', exp: 0, mode, qty: 5, reason: 'theek' }),
    )
  accepted(await sell('bill_1', [40]))
  expect([stock(), sellableStock(books, 'med_a')]).toEqual([':63', 60])
  const picked = expiryWatchList(books).map(({ batch }) => ({ med: 'med_a', batch: batch.key }))
  accepted(await calls.makeExpiryReturns(picked))
  expect([stock(), supplierBalance(books, 'dist_m'), supplierBalance(books, 'dist_s')]).toEqual([':60', 0, 400])
})

test('a purchase without a number has all its pieces, whatever was sold before an earlier one was typed', async () => {
  const { books, buy, sell, stock } = await openPharmacy()
  accepted(await sell('bill_1', [20], { date: 5 }))
  await buy({ exp: expired, qty: 100 })
  accepted(await sell('bill_2', [77], { date: 5 }))
  await buy({ exp: late, qty: 100 })
  expect([stock(), sellableStock(books, 'med_a')]).toEqual([':103', 100])
})

test('pieces that a count found, and that were sold, hide no expired ones', async () => {
  const { books, calls, buy, sell, stock } = await openPharmacy()
  await buy({ exp: expired, qty: 3 })
  await buy({ exp: soon, qty: 10 })
  const found = { med: 'med_a', batch: '', exp: 0, mode: 'add', qty: 5, reason: 'theek' } as const
  accepted(await calls.correctStock('adj_1', found))
  accepted(await sell('bill_1', [15]))
  await buy({ exp: late, qty: 100 })
  expect([stock(), sellableStock(books, 'med_a')]).toEqual([':103', 100])
})

test('pieces that a count found are sold, also where some came back that were sold before their purchase was typed', async () => {
  const { books, calls, buy, sell, stock } = await openPharmacy()
  accepted(await sell('bill_1', [5]))
  accepted(await calls.takeBack('ret_1', { bill: 'bill_1', refund: 'cash', reason: 'wapsi', quantities: [5] }))
  await buy({ exp: late, qty: 10 })
  const found = { med: 'med_a', batch: '', exp: 0, mode: 'add', qty: 5, reason: 'theek' } as const
  accepted(await calls.correctStock('adj_1', found))
  expect([stock(), sellableStock(books, 'med_a')]).toEqual([':15', 15])
})

test('what comes back after a count had made up for it is there to be sold', async () => {
  const { books, calls, buy, sell, stock } = await openPharmacy()
  accepted(await sell('bill_1', [4]))
  await buy({ batch: 'B', exp: late, qty: 12 })
  const counted = { med: 'med_a', batch: 'B', exp: late, mode: 'set', qty: 8, reason: 'theek' } as const
  accepted(await calls.correctStock('adj_1', counted))
  accepted(await calls.takeBack('ret_1', { bill: 'bill_1', refund: 'cash', reason: 'wapsi', quantities: [4] }))
  expect([stock(), sellableStock(books, 'med_a')]).toEqual(['B:8 :4', 12])
})

test('a count that makes up for what was sold too early hides none that are bought later', async () => {
  const { books, calls, buy, sell } = await openPharmacy()
  accepted(await sell('bill_1', [10]))
  const counted = { med: 'med_a', batch: '', exp: 0, mode: 'set', qty: 0, reason: 'theek' } as const
  accepted(await calls.correctStock('adj_1', counted))
  await buy({ exp: soon, qty: 10 })
  await buy({ exp: late, qty: 100 })
  expect(batchesInStock(books, 'med_a')).toMatchObject([
    { exp: soon, stock: 10 },
    { exp: late, stock: 100 },
  ])
})

test('pieces without a number keep their expiry, whatever others are sold, missing or found', async () => {
  const { books, calls, buy, sell } = await openPharmacy()
  const correct = async (mode: 'set' | 'add', qty: number, exp = 0) => {
    const counted = { med: 'med_a', batch: '', exp, mode, qty, reason: 'theek' }
    accepted(await calls.correctStock(stockMoves.newId(), counted))
  }
  const shown = () => batchesInStock(books, 'med_a').map(({ exp, stock }) => `${exp}:${stock}`)
  await correct('set', 50)
  await buy({ exp: expired, qty: 3 })
  await buy({ exp: soon, qty: 20 })
  accepted(await sell('bill_1', [70]))
  await buy({ exp: soon, qty: 20 })
  await buy({ exp: late, qty: 95 })
  expect(shown()).toEqual([`${expired}:3`, `${soon}:20`, `${late}:95`])
  await correct('set', 88)
  await correct('add', 5, soon)
  expect(shown()).toEqual([`${expired}:3`, `${soon}:5`, `${late}:85`])
})

test('good pieces without an expiry never stand as expired, though some were sold before their purchase was typed', async () => {
  const { books, calls, buy, sell } = await openPharmacy()
  await buy({ exp: expired, qty: 30 })
  accepted(await sell('bill_1', [10]))
  accepted(
    await calls.makeExpiryReturns(expiryWatchList(books).map(({ batch }) => ({ med: 'med_a', batch: batch.key }))),
  )
  await buy({ qty: 50 })
  expect(sellableStock(books, 'med_a')).toBe(50)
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

test('what no batch may give is sold beyond the stock, at what the medicine costs', async () => {
  const { books, buy, sell, stock } = await openPharmacy()
  await buy({ batch: 'OLD', exp: expired, qty: 15 })
  await buy({ batch: 'NEW', exp: late, qty: 20, bonus: 20 })
  accepted(await sell('bill_1', [50]))
  expect(stock()).toBe('OLD:15 :-10')
  expect(linesOf(books.bills.get('bill_1')!)).toMatchObject([{ tp: 4 }])
  await updateSettings(books.shop, pharmacy.families.settings, { blockExpired: false })
  accepted(await sell('bill_2', [5]))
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

test('pieces without a number come back to the expiries that they were sold from, also in parts', async () => {
  const { books, calls, buy, sell } = await openPharmacy()
  await buy({ exp: soon, qty: 10 })
  await buy({ exp: late, qty: 20 })
  accepted(await sell('bill_1', [30]))
  for (const uid of ['ret_1', 'ret_2'])
    accepted(await calls.takeBack(uid, { bill: 'bill_1', refund: 'cash', reason: 'wapsi', quantities: [15] }))
  expect(batchesInStock(books, 'med_a')).toMatchObject([
    { exp: soon, stock: 10 },
    { exp: late, stock: 20 },
  ])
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
  expect(paidBack).toEqual([32, 32, 26])
  expect(periodTotals(books, allTime)).toMatchObject({ sale: 0, profit: 0, cash: 0 })
})

test('what the screen promises for a medicine is paid back, also when it came out of two batches', () => {
  const goods = (qty: number) => ({ item: 'a', unit: 'goli', f: 1, qty, price: 82.25 })
  const bill = {
    lines: [goods(51), { ...goods(1), item: 'b', price: 432 }],
    disc: 347,
    delivery: 0,
  } as unknown as PharmacyBill
  const paidBack = (...pieces: number[]) =>
    refundsOf(bill, pieces.map(goods), { goods: [], paid: 0 }).reduce((sum, refund) => sum + refund)
  expect([paidBack(6), paidBack(3, 3)]).toEqual([456, 456])
})

test.each([
  ['cash', { paid: 100, given: 80 }, 0],
  ['udhaar', { paid: 0, given: 0 }, 100],
])('a bill of 100 that is saved as %s, with 80 typed as handed over', async (method, money, owed) => {
  const { books, buy } = await openPharmacy()
  accepted(await books.db.addCustomer('cust_s', { name: 'Sadiq' }))
  await buy({ batch: 'A', exp: late, qty: 100 })
  const line = { med: 'med_a', unit: 'patta', qty: 2 }
  const cart = sharedValue({ ...openCart({ cust: 'cust_s', lines: [line] }), given: '80' })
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
  expect(await saveDraft(books, sharedValue({ ...openDraft(books, { stored }), paid: '1200' }))).toBe(true)
  const [purchase] = books.purchases.rows
  expect([purchase.paid, purchasePaid(books, purchase), supplierBalance(books, 'dist_m')]).toEqual([1200, 1000, -800])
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

test('a typed line that waits when its bill is saved is refused if it is wrong, and else asked about', async () => {
  const { books } = await openPharmacy()
  const { entry, ...draft } = openDraft(books, { med: 'med_a', dist: 'dist_m' })
  const save = (expiry: string) => saveDraft(books, sharedValue({ ...draft, entry: { ...entry!, expiry } }))
  vi.mocked(confirm).mockReset().mockResolvedValueOnce(false).mockResolvedValue(true)
  expect(await save('13/98')).toBe('Expiry is tarah likhein: 09/2028')
  expect(await save('06/98')).toBe('Kam se kam 1 dawai add karein')
  expect(await save('06/98')).toBe(true)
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
  accepted(await sell('bill_1', [40]))
  const { uid, lines } = await buy({ batch: 'X1', exp: late, qty: 100 })
  expect(stock()).toBe('X1:100 :-40')
  accepted(await sell('bill_2', [80]))
  accepted(await calls.changePurchase(uid, { lines: [{ ...lines[0], batch: 'Y1' }] }))
  expect(stock()).toBe('Y1:100 :-40 X1:-80')
  accepted(await books.db.deletePurchase(uid))
  expect(stock()).toBe(':-40 X1:-80')
})

test('what a count misses is what was sold before its purchase was typed', async () => {
  const { calls, buy, sell, stock } = await openPharmacy()
  accepted(await sell('bill_1', [40]))
  await buy({ batch: 'X1', exp: late, qty: 100 })
  const count = async (uid: string, qty: number, reason: string) =>
    accepted(await calls.correctStock(uid, { med: 'med_a', batch: 'X1', exp: late, mode: 'set', qty, reason }))
  await count('adj_1', 70, 'theek')
  expect(stock()).toBe('X1:70 :-10')
  await count('adj_2', 50, 'lost')
  expect(stock()).toBe('X1:50')
})

test('what is thrown away is a loss, and none of what was sold before its purchase was typed', async () => {
  const { books, calls, buy, sell, stock } = await openPharmacy()
  accepted(await sell('bill_1', [40]))
  await buy({ batch: 'OLD', exp: expired, qty: 15 })
  const thrownAway = { med: 'med_a', batch: 'OLD', exp: expired, mode: 'set', qty: 0, reason: 'expired' } as const
  accepted(await calls.correctStock('adj_1', thrownAway))
  expect([stock(), expiryLoss(books, allTime)]).toEqual([':-40', 60])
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
  accepted(await sell('bill_2', [30], { method: 'udhaar', cust: 'cust_s', by: 'naveed@a.pk' }))
  accepted(await calls.changeMedicine('med_a', { schedule: true }))
  const rows = (title: string) =>
    pharmacyReports.find((one) => one.title.startsWith(title))!.make!(books, allTime).sections[0].rows
  expect(rows('Company')).toEqual([['Doosri', 2, 240, 40, '16.7%', '100.0%']])
  expect(rows('Dawai')).toEqual([['Aramol', '', 2, '5 patta', 240, 40, '16.7%']])
  expect(rows('Staff')).toEqual([
    ['naveed@a.pk', 1, 150, 30, '62.5%'],
    ['Owner', 1, 90, 10, '37.5%'],
  ])
  expect(rows('Stock')).toEqual([['Aramol', '', '5 patta', 200, 250, '06/2099']])
  expect(rows('Distributor')).toEqual([['Madina', 400, 0, 400, 400, 0]])
  expect(rows('Udhaar')[0].slice(0, 3)).toEqual(['Sadiq', '', 150])
  expect(rows('Schedule').map((row) => [row[2], row[7]])).toEqual([
    ['Sadiq', 'Nahi'],
    ['Walk-in customer', 'Nahi'],
    ['Walk-in customer', 'Nahi'],
  ])
})

test('a list of medicines has the prices of a piece, and that of a distributor those of a box', async () => {
  const { books } = await openPharmacy()
  const list =
    'Item Name,Goli per strip,Trade,MRP\nSyrup Cof,,80,100\nCough Syrup,14,2,3\nInsulin,,900,1080\nARAMOL,,1,1'
  expect(medicinesOfSheet(sheetRows(parseCsvRows(list), medicineSheet)!, books.medicines.rows)).toMatchObject([
    { medicine: { form: 'syrup', perPatta: 1, tp: 80, rate: 100 } },
    { medicine: { form: 'tab', perPatta: 14, tp: 2, rate: 3 } },
    { medicine: { form: 'tab', perPatta: 10, tp: 900, rate: 1080 } },
    { problem: 'Pehle se list mein hai' },
  ])
  const bill =
    'Product,Retail Rate,Trade Rate,Expiry,Qty,Disc\nara-mol,6,400,032026,2,5%\nAramol,,400,46112,1,\nOther,1,1,,1,'
  expect(linesOfSheet(sheetRows(parseCsvRows(bill), purchaseSheet)!, books.medicines.rows)).toMatchObject([
    { line: { rate: 6, tpUnit: 400, exp: 202603, factor: 100, qty: 2, disc: 5 } },
    { line: { rate: 5, exp: 202603 } },
    { name: 'Other' },
  ])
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
  const codes = ['k7', '0036000291452']
  expect(codes.map((code) => medicineByCode(books, code)?.name)).toEqual(['Aramol', 'Ramex'])
})
