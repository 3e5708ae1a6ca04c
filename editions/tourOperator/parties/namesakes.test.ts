/*
 * Tries new names against one known agency; a case may be saved when no refusal text comes back.
 */
import { expect, test } from 'vitest'
import { namesakeRefusal } from './namesakes.ts'

const known = [{ name: 'Al-Falah Agency', city: 'Multan', contact: '0321-1112233' }]

// Case, spaces and hyphens do not count. The last row passes by its phone alone.
test.each([
  ['Al Noor', '', '', true],
  ['al falah  agency', '', '', false],
  ['Al-Falah Agency', 'multan ', '', false],
  ['Al-Falah Agency', '', '+92 321 1112233', false],
  ['Al-Falah Agency', 'Lahore', '', true],
  ['Al-Falah Agency', 'Multan', '0300-7654321', true],
])('%s of "%s", phone "%s", may be saved: %s', (name, city, contact, isAllowed) => {
  expect(namesakeRefusal(known, { name, city, contact }) === undefined).toBe(isAllowed)
})
