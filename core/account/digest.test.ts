import { pbkdf2Sync } from 'node:crypto'
import { expect, test } from 'vitest'
import { isOutdatedDigest, makeDigest, matchesDigest } from './digest.ts'

test('a digest is salted and accepts only its own secret', async () => {
  const [first, second] = await Promise.all([makeDigest('1234'), makeDigest('1234')])
  expect(first).not.toBe(second)
  expect(await Promise.all(['1234', '1234 '].map((typed) => matchesDigest(typed, first)))).toEqual([true, false])
  expect(isOutdatedDigest(first)).toBe(false)
})

test('a digest with fewer rounds is accepted, and is due to be replaced', async () => {
  const salt = 'ab'.repeat(16)
  const stored = `pbkdf2-sha256$1000$${salt}$${pbkdf2Sync('khul ja', salt, 1000, 32, 'sha256').toString('hex')}`
  expect(await matchesDigest('khul ja', stored)).toBe(true)
  expect(isOutdatedDigest(stored)).toBe(true)
})

test.each(['', '1234', `pbkdf2-sha256$900000000$${'ab'.repeat(16)}$${'cd'.repeat(32)}`])(
  'the stored text "%s" matches nothing',
  async (stored) => expect(await matchesDigest(stored, stored)).toBe(false),
)
