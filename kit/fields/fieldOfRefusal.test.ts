import { expect, test } from 'vitest'
import { refuse, reportIfIgnored } from '#core/database/refusal.ts'
import { fieldOfRefusal } from './fieldOfRefusal.ts'

const fields = (labels: Record<string, string>) =>
  Object.entries(labels).map(([label, typed]) => ({ label, isEmpty: typed === '' }))

test.each([
  ['Naam likhein', { 'Supplier name': '', Name: '', Phone: '' }, 'Name'],
  ['Sale rate likhein.', { 'Purchase price': '100', 'Sale price (Rs)': '' }, 'Sale price (Rs)'],
  ['Phone aur address likhein', { Naam: 'Ali', Phone: '0300', Address: '' }, 'Address'],
  [
    'Received amount sale se zyada hai',
    { 'Sale price': '9', 'Discount amount': '', 'Received amount': '10' },
    'Received amount',
  ],
  ['Is naam ka item pehle se hai.', { Brand: '', 'Item ka naam': 'Cheeni' }, 'Item ka naam'],
  ['Aap ko is ka haq nahi', { Naam: '', Note: '' }, undefined],
])('"%s" is about the field of %o that it names', (reason, labels, expected) => {
  expect(fieldOfRefusal(fields(labels), reason)?.label).toBe(expected)
})

test('an operation names the field that its reason does not say', () => {
  const reason = 'Ye pehle se kisi aur ka hai'
  try {
    refuse(reason, 'Passport No')
  } catch (refusal) {
    reportIfIgnored((refusal as { answer: { refused: string } }).answer, () => {})
  }
  expect(fieldOfRefusal(fields({ Naam: 'Ali', 'Passport No': 'AB1' }), reason)?.label).toBe('Passport No')
})
