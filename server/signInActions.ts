import { textOf } from '#hub/api/apiRequest.ts'
import type { Accounts } from './Accounts.ts'
import type { OpenAction } from './openAction.ts'

export const signInActions = (accounts: Accounts): Record<string, OpenAction> => ({
  register: async ({ body }, { address }) => {
    const session = await accounts.register(textOf(body.email), textOf(body.password), address)
    // The user can ask for the mail again; the account is there either way.
    const lacksMail = await accounts.sendVerification(accounts.find(session.email)!).then(
      () => false,
      () => true,
    )
    return { ...session, lacksMail }
  },
  sign_in: ({ body }, { address }) => accounts.signIn(textOf(body.email), textOf(body.password), address),
  refresh: ({ body }, { address }) => accounts.refresh(textOf(body.refreshToken), address),
  sign_out: ({ body }) => {
    accounts.signOut(textOf(body.refreshToken))
    return { ok: true }
  },
  reset_password: ({ body }, from) => accounts.resetPassword(textOf(body.email), from),
  choose_password: ({ body }, { isOwnWindow }) =>
    accounts.choosePassword(textOf(body.email), textOf(body.password), isOwnWindow),
})
