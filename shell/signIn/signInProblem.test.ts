import { expect, test } from 'vitest'
import { type SignUpValues, signInProblem, signUpProblem } from './signInProblem.ts'

const good: SignUpValues = {
  email: ' rehmat@example.com ',
  password: 'secret',
  shopName: 'Rehmat Store',
  ownerName: 'Rehmat',
  mobile: '0300-000 12 34',
  city: '',
  kind: 'general',
}

test.each([
  [{}, undefined],
  [{ email: '  ' }, 'Please enter your email and password.'],
  [{ email: 'rehmat@example', mobile: '' }, 'Please enter a valid email address.'],
  [{ email: 'rehmat @example.com' }, 'Please enter a valid email address.'],
  [{ shopName: ' ' }, 'Dukan / business ka naam likhein.'],
  [{ ownerName: '' }, 'Malik ka naam likhein.'],
  [{ mobile: '030-0001' }, 'Sahi mobile number likhein (03xx-xxxxxxx).'],
  [{ kind: undefined, password: 'short' }, 'Apna karobar (business type) chunein.'],
  [{ password: 'short' }, 'Password must be at least 6 characters.'],
])('signing up with %o', (change, problem) => expect(signUpProblem({ ...good, ...change })).toBe(problem))

test('a short password from an earlier time still signs in', () => {
  expect(signInProblem({ email: 'a@b.pk', password: '1' })).toBeUndefined()
})
