/*
 * Feeds plain data to the readers of stored settings, bills, closings and estimates, and to the
 * sums built on them, then compares the results with worked values. Damaged or missing parts must
 * end as defaults, limits or gaps, not as errors. The tests share no state, so their order does
 * not matter.
 */
import { expect, test } from 'vitest'
import { type DayClosing, dayClosings, openingCash } from '../closing/dayClosing.ts'
import { readStickerSettings } from '../products/stickerSettings.ts'
import { estimates } from '../sales/estimates/estimate.ts'
import { readHeldBills } from '../sales/held/heldBill.ts'
import { offerUsage } from '../sales/offers/offerUsage.ts'
import { creditNoteCode, readCreditNoteCode } from '../sales/returns/creditNote.ts'
import { policyLines, policyViolations, readReturnPolicy } from '../sales/returns/returnPolicy.ts'
import { readShopSettings } from './shopSettings.ts'

test('shop settings take their defaults for what is missing or no sense', () => {
  // Each field is judged alone, so one bad value does not cost the others. Sizes out of range end
  // at a limit, not at the default: a width of 200 gives 120, while unreadable settings give 38.
  const settings = readShopSettings({
    infoPatti: false,
    reminderText: '  ',
    comm: { ali: '5', bilal: 'x' },
    accounts: [' HBL ', '', 7],
    stk: { w: 200, h: 5, cols: 9, design: 'round', font: 30 },
  })
  expect(settings).toMatchObject({
    infoPatti: false,
    extras: true,
    split: true,
    discLock: false,
    remindDays: 15,
    comm: { ali: 5, bilal: 0 },
    accounts: ['HBL'],
    stk: { w: 120, h: 10, cols: 4, design: 'classic', font: 14, shop: true, mrp: false },
  })
  expect(settings.reminderText).toContain('{amount}')
  expect(readStickerSettings('x').w).toBe(38)
})

test('the return policy speaks against late and discounted bills', () => {
  const policy = readReturnPolicy({ returnDays: 15.9, noReturnOnSale: true, needTag: false, categories: [' ', 'Kids'] })
  expect(policyLines(policy)).toEqual([
    'Exchange sirf 15 din ke andar',
    'Sale / offer wale maal par exchange nahi',
    'Cash refund nahi - Credit Note milega',
  ])
  expect(policy.categories).toEqual(['Kids'])
  const days = 86_400_000
  const objections = (age: number, discountAmount: number) =>
    policyViolations(policy, { timestamp: 0, discountAmount }, age).length
  // Day 15 counts to its last millisecond, and one more makes the bill late. At 16 days with a
  // discount both rules object, hence 2.
  expect([objections(15 * days, 0), objections(15 * days + 1, 0), objections(16 * days, 5)]).toEqual([0, 1, 2])
})

test.each(['CN-004217', 'cn004217', ' 4217 ', 'CN 4217'])('%s names the credit note', (typed) => {
  expect(readCreditNoteCode(typed)).toBe(creditNoteCode(4217))
})

test('a day begins with what was counted last, a closed one with what it was closed with', () => {
  const closing = (day: string, opening: number, counted: number, closed = true): DayClosing =>
    dayClosings.read({ collection: 'offers', uid: `dc_${day}`, updatedAt: 0, data: { opening, counted, closed } })
  const closings = [closing('2026-01-09', 5, 70), closing('2026-01-02', 1, 50), closing('2026-01-10', 9, 99, false)]
  // The first day has nothing before it, so 0. The 2nd is closed itself and keeps its opening of
  // 1. The 5th takes the 50 counted on the 2nd. The 12th takes 70 from the 9th, because the 10th
  // was never closed. The list is unsorted on purpose: position must not matter.
  const opening = ['2026-01-01', '2026-01-02', '2026-01-05', '2026-01-12'].map((day) => openingCash(closings, day))
  expect(opening).toEqual([0, 1, 50, 70])
})

test('damaged held bills and loosely stored estimates are read as far as they make sense', () => {
  // Entries that are no records, the 5 and the 7, drop out without taking their neighbours along.
  // The text '9' is not accepted as a number here, whereas the estimate below does turn '2' into
  // 2.
  expect(readHeldBills('[{"id":"1","lines":[{"q":2,"o":"9"},5]},7]')).toMatchObject([
    { id: '1', label: '', discount: 0, lines: [{ q: 2, o: undefined }] },
  ])
  expect([readHeldBills('{oops'), readHeldBills(undefined)]).toEqual([[], []])
  const data = { no: '7', lines: [{ q: '2', r: 5, i: '3.9', w: 1 }, 'x'] }
  expect(estimates.read({ collection: 'offers', uid: 'es_1', updatedAt: 0, data })).toMatchObject({
    no: 7,
    lines: [{ q: 2, r: 5, i: 3, w: false }],
  })
})

test('a title with a comma counts as one offer', () => {
  const bills = [
    { offer: 'Eid, big sale, 2+1', offerAmt: 100 },
    { offer: '2+1', offerAmt: 50 },
    { offer: '', offerAmt: 0 },
  ]
  // Splitting at every comma would count 'Eid' and 'big sale' apart. A bill with two offers adds
  // its whole discount to both, so 2+1 gets 100 + 50.
  expect([...offerUsage(bills, ['Eid', 'Eid, big sale'])]).toEqual([
    ['Eid, big sale', { bills: 1, discount: 100 }],
    ['2+1', { bills: 2, discount: 150 }],
  ])
})
