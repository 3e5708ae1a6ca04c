import type { ApiRequest } from '../hub/apiRequest.ts'
import type { Accounts } from './Accounts.ts'
import { textOf } from './textOf.ts'

/** What anybody may ask. */
export type OpenAction = (request: ApiRequest) => Promise<object> | object

/** The ways in and out of an account. */
export const signInActions = (accounts: Accounts): Record<string, OpenAction> => ({
  register: async ({ body }) => {
    const session = await accounts.register(textOf(body.email), textOf(body.password))
    // The user can ask for the mail again; the account is there either way.
    await accounts.sendVerification(accounts.find(session.email)!).catch(() => {})
    return session
  },
  sign_in: ({ body }) => accounts.signIn(textOf(body.email), textOf(body.password)),
  refresh: ({ body }) => accounts.refresh(textOf(body.refreshToken)),
  sign_out: ({ body }) => {
    accounts.signOut(textOf(body.refreshToken))
    return { ok: true }
  },
  reset_password: ({ body }) => accounts.resetPassword(textOf(body.email)),
  choose_password: ({ body }) => accounts.choosePassword(textOf(body.email), textOf(body.password)),
})
