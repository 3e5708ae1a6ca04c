import { expect, test } from 'vitest'
import { offerUsage } from './offerUsage.ts'

test('a title with a comma counts as one offer', () => {
  const bills = [
    { offer: 'Eid, big sale, 2+1', offerAmt: 100 },
    { offer: '2+1', offerAmt: 50 },
    { offer: '', offerAmt: 0 },
  ]
  expect([...offerUsage(bills, ['Eid', 'Eid, big sale'])]).toEqual([
    ['Eid, big sale', { bills: 1, discount: 100 }],
    ['2+1', { bills: 2, discount: 150 }],
  ])
})
