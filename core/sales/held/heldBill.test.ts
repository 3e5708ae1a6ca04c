import { expect, test } from 'vitest'
import { readHeldBills } from './heldBill.ts'

test('damaged held bills are read as far as they make sense', () => {
  expect(readHeldBills('[{"id":"1","lines":[{"q":2,"o":"9"},5]},7]')).toMatchObject([
    { id: '1', label: '', charges: [], lines: [{ q: 2, o: undefined }] },
  ])
  expect([readHeldBills('{oops'), readHeldBills(undefined)]).toEqual([[], []])
})
