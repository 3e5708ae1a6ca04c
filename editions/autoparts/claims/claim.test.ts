import { expect, test } from 'vitest'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { warrantyNote } from './claim.ts'

test.each([
  [6, 20, 'warranty 6 mahine baqi'],
  [6, 170, 'warranty 1 mahine baqi'],
  [6, 200, 'warranty khatam'],
  [0, 20, ''],
])('a warranty of %i months after %i days: "%s"', (months, days, note) => {
  expect(warrantyNote(months, 0, days * dayLength)).toBe(note)
})
