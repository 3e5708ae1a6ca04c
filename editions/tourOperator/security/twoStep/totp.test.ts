/*
 * Checks the codes against the published vectors, then the time window, damaged secrets and the
 * form of newly made texts; times are passed in, so the real clock plays no part.
 */
import { expect, test } from 'vitest'
import { newRecoveryCode, newTotpSecret, totpCode, totpKeyUri, verifyTotpCode } from './totp.ts'

/** "12345678901234567890", the key of the RFC's SHA-1 vectors */
const secret = 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ'

test.each([
  [59, '94287082'],
  [1111111109, '07081804'],
  [1111111111, '14050471'],
  [1234567890, '89005924'],
  [2000000000, '69279037'],
  [20000000000, '65353130'],
])('the code of RFC 6238 at second %i', async (seconds, eightDigits) => {
  // The vectors have eight digits and these codes six. Both are remainders of the same number, so
  // the last six agree: 94287082 gives 287082.
  expect(await totpCode(secret, seconds * 1000)).toBe(eightDigits.slice(2))
})

// Second 1234567890 begins a step, being 30 × 41152263. So -30 to 59 covers that step and its two
// neighbours, while -31 and 60 each fall two steps away.
test.each([
  ['005924', 0, true],
  ['005924', -30, true],
  ['005924', 59, true],
  ['005924', -31, false],
  ['005924', 60, false],
  [' 005924 ', 0, true],
  ['005 924', 0, false],
  ['5924', 0, false],
])('"%s" typed %i seconds after its step began: %s', async (code, late, isAccepted) => {
  expect(await verifyTotpCode(secret, code, (1234567890 + late) * 1000)).toBe(isAccepted)
})

// 'A' holds five bits, too few for a byte, and the digit 1 is no base32 letter.
test.each(['', 'A', '====', `${secret}1`])('the secret "%s" accepts nothing', async (damaged) => {
  for (const code of ['', '005924']) expect(await verifyTotpCode(damaged, code, 1234567890_000)).toBe(false)
})

test('what a new user scans and writes down', () => {
  expect(newTotpSecret()).toMatch(/^[A-Z2-7]{32}$/)
  expect(newRecoveryCode()).toMatch(/^\w{4}-\w{4}-\w{4}$/)
  expect(totpKeyUri('a&b@x.pk', secret)).toBe(`otpauth://totp/Caravo:a%26b%40x.pk?secret=${secret}&issuer=Caravo`)
})
