import { digitsOf } from '#core/formats/texts.ts'
import type { BusinessType } from '#core/kinds.ts'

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

/** Why a form cannot be sent, and the field to go back to. */
export interface Problem {
  text: string
  field: keyof SignUpValues
}

/** What is wrong with the sign-in form, if anything. */
export function signInProblem({ email, password }: SignInValues): Problem | undefined {
  const field = email.trim() ? 'password' : 'email'
  if (!email.trim() || !password) return { text: 'Please enter your email and password.', field }
  if (!looksLikeEmail.test(email.trim())) return { text: 'Please enter a valid email address.', field: 'email' }
  return undefined
}

/** What is wrong with the sign-up form, if anything. */
export function signUpProblem(values: SignUpValues): Problem | undefined {
  const problem = signInProblem(values)
  if (problem) return problem
  if (!values.shopName.trim()) return { text: 'Dukan / business ka naam likhein.', field: 'shopName' }
  if (!values.ownerName.trim()) return { text: 'Malik ka naam likhein.', field: 'ownerName' }
  if (digitsOf(values.mobile).length < 10)
    return { text: 'Sahi mobile number likhein (03xx-xxxxxxx).', field: 'mobile' }
  if (!values.kind) return { text: 'Apna karobar (business type) chunein.', field: 'kind' }
  if (values.password.length < 6) return { text: 'Password must be at least 6 characters.', field: 'password' }
  return undefined
}
