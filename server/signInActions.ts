import { type ApiRequest, textOf } from '#hub/api/apiRequest.ts'
import type { Accounts } from './Accounts.ts'

/** An action that needs no login. */
export type OpenAction = (request: ApiRequest, fromOwnWindow: boolean) => Promise<object> | object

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
  reset_password: ({ body }, fromOwnWindow) => accounts.resetPassword(textOf(body.email), fromOwnWindow),
  choose_password: ({ body }, fromOwnWindow) =>
    accounts.choosePassword(textOf(body.email), textOf(body.password), fromOwnWindow),
})
