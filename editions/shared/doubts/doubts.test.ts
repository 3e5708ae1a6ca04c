import { expect, test } from 'vitest'
import { nameTaken } from './nameTaken.ts'
import { newKhata } from './newKhata.ts'
import { overpaid, underpaid } from './overpaid.ts'
import { allDiscounted, farAbove, rateDoubts } from './rates.ts'

test.each([
  [5000, 5000, false],
  [5400, 5000, false],
  [50_000, 5000, true],
  // an advance
  [5000, 0, false],
])('%d paid where %d are owed is a doubt: %s', (amount, owed, isDoubt) => {
  expect(!!overpaid(amount, owed)).toBe(isDoubt)
})

test.each([
  [500, 5000, true],
  [5000, 5000, false],
  // a note that is changed
  [6000, 5000, false],
])('%d given at once for %d is a doubt: %s', (given, total, isDoubt) => {
  expect(!!underpaid(given, total)).toBe(isDoubt)
})

test.each([
  ['Haji', true],
  ['haji akram', false],
  ['Bilal', false],
  // in another spelling
  ['Hajji Akram', true],
  ['Haji Ikram', false],
])('a khata for "%s" beside that of Haji Akram is a doubt: %s', (typed, isDoubt) => {
  expect(!!newKhata([{ name: 'Haji Akram' }], typed)).toBe(isDoubt)
})

test('who is called new is not asked about again', () => {
  const doubt = () => newKhata([{ name: 'Noor Bibi' }], 'Noor')
  doubt()?.agreed?.()
  expect(doubt()).toBeUndefined()
})

test.each([
  [' sugar', undefined, true],
  ['Sugar', 'Sugar', false],
  ['Sugar', 'Salt', true],
  ['Tea', undefined, false],
])('a second record that is called "%s", and was "%s" before, is a doubt: %s', (typed, before, isDoubt) => {
  const own = before === undefined ? undefined : { uid: 'own', name: before }
  expect(!!nameTaken([{ uid: 'sugar', name: 'Sugar' }], typed, own)).toBe(isDoubt)
})

test.each([
  ['as much as it cost', 12_000, false, undefined],
  ['a little less', 11_000, false, 'Khareed se kam qeemat!'],
  ['a little less after a bargain', 11_000, true, undefined],
  ['what has lost a digit', 1270, true, 'Khareed se kam qeemat!'],
  ['nothing', 0, false, 'Rate nahi likha!'],
  ['nothing, as a gift', 0, true, undefined],
])('goods that cost 12,000 are sold for %s', (name, total, isTyped, title) => {
  expect(rateDoubts([{ name, total, cost: 12_000, isTyped }]).map((doubt) => doubt.title)).toEqual(title ? [title] : [])
})

test('a doubt about a rate gives both figures, and no cost to who may not see it', () => {
  const sold = [{ name: 'Fan', total: 1270, cost: 12_000 }]
  expect(rateDoubts(sold)[0].text).toContain('Fan: Rs 1,270 (khareed Rs 12,000)')
  expect(rateDoubts(sold, false)[0].text).toContain('Fan: Rs 1,270 (aam rate Rs 12,000)')
})

test.each([
  [65, false],
  [75, false],
  [650, true],
])('a new sale rate of %d in place of 60 is a doubt: %s', (now, isDoubt) => {
  expect(!!farAbove([{ name: 'Soap', unit: 'Pcs', before: 60, now }], 'Rate')).toBe(isDoubt)
})

test('a discount that leaves nothing to pay is a doubt', () => {
  expect([1000, 900].map((discount) => !!allDiscounted(1000, discount))).toEqual([true, false])
})
