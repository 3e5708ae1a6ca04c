/*
 * Runs the intake rules for unit numbers, then the check digit, the test that tells a unit's key
 * from others, and the end of a warranty. The intake cases share one list of four units, so
 * changing a unit there can change the answer of several cases. No database is involved:
 * `imeiUnits.read` fills in the fields that a case leaves out.
 */
import { describe, expect, it } from 'vitest'
import { hasWarranty, imeiUnits, warrantyEnd } from './imeiRecord.ts'
import { checkImeiRules, imeiCheckDigitValid } from './imeiRules.ts'

const a = '490154203237518'
const b = '356938035643809'
const unit = (uid: string, data: object) =>
  imeiUnits.read({ collection: 'imei', uid, updatedAt: 77, data: { model: 'Nova 5', ...data } })
/**
 * The first unit names no status and so gets `stock`. It carries `a` as its second number, which
 * lets a case clash on IMEI 2.
 */
const units = [
  unit('stocked', { imei: '1'.repeat(15), imei2: a }),
  unit('gone', { imei: b, status: 'sold' }),
  unit('sent', { imei: '2'.repeat(15), status: 'supret' }),
  unit('laptop', { imei: 'ab-12x', status: 'stock' }),
]

describe('a unit that comes in', () => {
  it.each([
    ['a new one typed with dashes', { imei: '35-209900-176148-1' }, ''],
    ['a short IMEI', { imei: '35-209900-176148' }, /15 hindson ka hota hai \(abhi 14\)/],
    ['a short second IMEI', { imei: '352099001761481', imei2: '12' }, /IMEI 2 bhi .*abhi 2/],
    ['twice the same', { imei: a, imei2: a }, 'IMEI 1 aur IMEI 2 ek jaise hain.'],
    ['the second IMEI of one in stock', { imei: a }, `IMEI ${a} pehle se stock mein hai (Nova 5).`],
    ['itself, edited', { imei: a, editedUid: 'stocked' }, ''],
    ['one that was sold', { imei: b }, /pehle bik chuka hai/],
    ['one that was sold, bought back', { imei: b, buyBack: true }, ''],
    ['a bought-back one whose other number is in stock', { imei: b, imei2: a, buyBack: true }, /stock mein hai/],
    ['one that went back to its supplier', { imei: '2'.repeat(15) }, /bik chuka/],
    ['a serial in other letters', { imei: 'AB12X', serials: true }, 'Serial # AB12X pehle se stock mein hai (Nova 5).'],
    ['a short serial', { imei: 'a-b1', serials: true }, /kam se kam 4 harf/],
  ])('%s', (_case, check, answer) => {
    const given = checkImeiRules({ serials: false, ...check }, units)
    // An empty text means that the unit may come in, so it has to match exactly.
    if (typeof answer === 'string') expect(given).toBe(answer)
    else expect(given).toMatch(answer)
  })
})

// With every second digit doubled, less 9 where that exceeds 9, `a` sums to 60 and passes; ending
// in 9 it sums to 61.
it.each([
  [a, false, true],
  ['490154203237519', false, false],
  ['PF2X9', true, true],
])('checks the last digit of %s', (number, serials, valid) => {
  expect(imeiCheckDigitValid(number, serials)).toBe(valid)
})

it('tells units from the other documents beside them, and dates old ones by their last write', () => {
  const keys = ['0f3a', 'qist_1', 'mph_1', 'mob_cfg', 'mclose_2026-01-01']
  expect(keys.filter((uid) => imeiUnits.has({ collection: 'imei', uid }))).toEqual(['0f3a'])
  expect(units[0].addedAt).toBe(77)
})

// Months count from 0 here. One month after 31 January would be 31 February, which in 2026 runs
// over to 3 March.
it.each([
  [{ warrantyDays: 7, warrantyMonths: 0 }, new Date(2026, 1, 7, 9)],
  [{ warrantyDays: 0, warrantyMonths: 1 }, new Date(2026, 2, 3, 9)],
  [{ warrantyDays: 0, warrantyMonths: 12 }, new Date(2027, 0, 31, 9)],
])('ends a warranty of %o sold on 31 January', (warranty, end) => {
  expect(hasWarranty(warranty)).toBe(true)
  expect(warrantyEnd({ ...warranty, soldAt: new Date(2026, 0, 31, 9).getTime() })).toBe(end.getTime())
})
