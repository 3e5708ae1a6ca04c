import { ApiError } from '../sync/client/ApiError.ts'

const wrongLogin = 'Email ya password ghalat hai.'

/** What the user reads for each refusal of the sign-in service. */
export const authTexts: Record<string, string> = {
  'invalid-email': 'Email address sahi nahi hai.',
  'user-disabled': 'Yeh account band kar diya gaya hai.',
  'user-not-found': wrongLogin,
  'wrong-password': wrongLogin,
  'invalid-credential': wrongLogin,
  'email-already-in-use': 'Is email par pehle se account bana hua hai. Login karein.',
  'weak-password': 'Password kam az kam 6 characters ka rakhein.',
  'network-request-failed': 'Internet connection nahi hai.',
  'too-many-requests': 'Bohat zyada koshishein. Thori dair baad try karein.',
}

export function authErrorText(error: unknown, fallback: string): string {
  if (!(error instanceof ApiError)) return fallback
  const code = error.error === 'network' ? 'network-request-failed' : error.error
  return authTexts[code] ?? (error.message || fallback)
}
