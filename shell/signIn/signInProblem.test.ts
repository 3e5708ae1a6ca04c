/*
 * Pins what the two form checks answer, mostly through a table whose rows each overlay a change on
 * one complete form. Rows with two faults fix the order of the checks: with no kind and a short
 * password, kind is reported.
 */
import { expect, test } from 'vitest'
import { type SignUpValues, signInProblem, signUpProblem } from './signInProblem.ts'

/**
 * Passes despite the spaces around the address, the separators in the number and the empty city;
 * the password has exactly the six characters required.
 */
const good: SignUpValues = {
  email: ' rehmat@example.com ',
  password: 'secret',
  shopName: 'Rehmat Store',
  ownerName: 'Rehmat',
  mobile: '0300-000 12 34',
  city: '',
  kind: 'general',
}

test('a complete form can be sent', () => expect(signUpProblem(good)).toBeUndefined())

test.each([
  [{ email: '  ' }, 'email', 'Please enter your email and password.'],
  [{ password: '' }, 'password', 'Please enter your email and password.'],
  [{ email: 'rehmat@example', mobile: '' }, 'email', 'Please enter a valid email address.'],
  [{ email: 'rehmat @example.com' }, 'email', 'Please enter a valid email address.'],
  [{ shopName: ' ' }, 'shopName', 'Dukan / business ka naam likhein.'],
  [{ ownerName: '' }, 'ownerName', 'Malik ka naam likhein.'],
  [{ mobile: '030-0001' }, 'mobile', 'Sahi mobile number likhein (03xx-xxxxxxx).'],
  [{ kind: undefined, password: 'short' }, 'kind', 'Apna karobar (business type) chunein.'],
  [{ password: 'short' }, 'password', 'Password must be at least 6 characters.'],
])('signing up with %o leads back to "%s"', (change, field, text) =>
  expect(signUpProblem({ ...good, ...change })).toEqual({ field, text }),
)

// The length rule belongs to signing up alone.
test('a short password from an earlier time still signs in', () => {
  expect(signInProblem({ email: 'a@b.pk', password: '1' })).toBeUndefined()
})
