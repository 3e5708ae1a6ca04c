import { expect, test } from 'vitest'
import { checkAgencySequences } from './checkAgencySequences.ts'

/** `npm run sequences -- caravo` tries as many more as one likes. */
test('whatever the agency does in whatever order, its books agree', () => {
  const { tried, accepted } = checkAgencySequences(150, 20260115)
  // An operation that was always refused has proved nothing.
  expect(accepted).toEqual(tried)
})
