import { digitsOf } from '../../core/formats/texts.ts'
import type { BusinessType } from '../../core/kinds.ts'

interface SignInValues {
  email: string
  password: string
}

export interface SignUpValues extends SignInValues {
  shopName: string
  ownerName: string
  mobile: string
  city: string
  kind: BusinessType | undefined
}

/** A loose check (one @, then a name with a dot); the verification mail does the rest. */
const looksLikeEmail = /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/

/** What is wrong with the sign-in form, if anything. */
export function signInProblem({ email, password }: SignInValues): string | undefined {
  if (!email.trim() || !password) return 'Please enter your email and password.'
  if (!looksLikeEmail.test(email.trim())) return 'Please enter a valid email address.'
  return undefined
}

/** What is wrong with the sign-up form, if anything. */
export function signUpProblem(values: SignUpValues): string | undefined {
  const problem = signInProblem(values)
  if (problem) return problem
  if (!values.shopName.trim()) return 'Dukan / business ka naam likhein.'
  if (!values.ownerName.trim()) return 'Malik ka naam likhein.'
  if (digitsOf(values.mobile).length < 10) return 'Sahi mobile number likhein (03xx-xxxxxxx).'
  if (!values.kind) return 'Apna karobar (business type) chunein.'
  if (values.password.length < 6) return 'Password must be at least 6 characters.'
  return undefined
}
