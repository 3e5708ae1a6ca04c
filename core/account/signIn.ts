import { accepted } from '../database/refusal.ts'
import { clearCart } from '../sales/cart/cart.ts'
import type { ShopController } from '../shop/ShopController.ts'
import type { ShopProfile } from '../shop/shopProfile.ts'
import { requestSync } from '../sync/runs/sync.ts'
import { setSync } from '../sync/runs/syncStatus.ts'
import { firstPullDueKey } from '../sync/syncKeys.ts'
import type { Credentials, ResetAnswer, SessionAnswer } from './accountApi.ts'
import { authErrorText } from './authErrorText.ts'
import { loadFeatures, refreshFeatures } from './refreshFeatures.ts'

/** Another account's changes on this device were never sent. Signing in again with `discard` throws them away. */
interface UnsentChanges {
  unsent: number
}

/** None when the user is signed in; a text says why not. */
export type SignInAnswer = string | UnsentChanges | undefined

export const hasUnsentChanges = (answer: SignInAnswer): answer is UnsentChanges => typeof answer === 'object'

type SignIn = (shop: ShopController, email: string, password: string, discard?: boolean) => Promise<SignInAnswer>

const signInBy =
  (way: 'signIn' | 'choosePassword'): SignIn =>
  async (shop, email, password, discard = false) => {
    try {
      const session = await shop.account[way]({ email, password })
      return await enter(shop, session, discard, { detail: 'Login kamyab', note: email })
    } catch (error) {
      return authErrorText(error, 'Login failed. Please check your credentials.')
    }
  }

export const login = signInBy('signIn')

/** Sets a new password on the computer that holds the account, and signs in with it. */
export const choosePassword = signInBy('choosePassword')

/** Makes an account with its shop profile. On a device that has the same account's data already, that stays. */
export async function register(
  shop: ShopController,
  email: string,
  password: string,
  profile: Omit<ShopProfile, 'uid' | 'updatedAt'>,
  discard = false,
): Promise<SignInAnswer> {
  try {
    const session = await openAccount(shop, { email, password }, discard)
    return await enter(shop, session, discard, { detail: 'Account ban gaya', note: profile.shopName }, profile)
  } catch (error) {
    return authErrorText(error, 'Registration failed. Please try again.')
  }
}

/** The account was made already when the user is asked about what another one left here. */
async function openAccount(shop: ShopController, login: Credentials, isSecondTime: boolean): Promise<SessionAnswer> {
  if (isSecondTime) {
    const session = await shop.account.signIn(login).catch(() => undefined)
    if (session) return session
  }
  return shop.account.register(login)
}

/** Signs an authenticated user in. No sync runs while the data changes its owner. */
async function enter(
  shop: ShopController,
  session: SessionAnswer,
  discard: boolean,
  welcome: { detail: string; note: string },
  profile?: Omit<ShopProfile, 'uid' | 'updatedAt'>,
): Promise<SignInAnswer> {
  const unsent = await shop.runs.exclusive(async () => {
    const isAnother = !['', session.uid].includes(shop.prefs.text('data_owner'))
    const left = await shop.db.claimShop(session.uid, discard)
    if (left > 0) return left
    if (isAnother) {
      // The cart, and the Main device that this one had joined, belong to the other account.
      clearCart(shop, { salesman: '' })
      await shop.ports.lan.stopLanSync()
    }
    try {
      if (profile) {
        // The server has just made the account: whatever it held before is gone.
        await shop.db.resetTargets()
        accepted(await shop.db.saveProfile(profile))
        await shop.db.joinTills()
        await shop.prefs.set({ [firstPullDueKey]: false })
      }
    } finally {
      // also after a failure: a second try would find that the account exists
      await shop.account.enter(session)
    }
    setSync(shop, { firstRunDone: profile !== undefined, isSynced: false })
    return 0
  })
  if (unsent > 0) return { unsent }
  shop.changed()
  shop.ports.feedback({ kind: 'welcome', title: 'Khush aamdeed!', ...welcome })
  if (shop.account.isVerified) accountFollowUp(shop)
  return undefined
}

/** Fetches the account's data and menus after a sign-in, an e-mail verification or joining a Main device. */
export function accountFollowUp(shop: ShopController): void {
  loadFeatures(shop)
  void requestSync(shop, { pull: true })
  void refreshFeatures(shop)
}

export async function sendVerificationEmail(shop: ShopController): Promise<string | undefined> {
  try {
    await shop.account.sendVerification()
    return undefined
  } catch (error) {
    return authErrorText(error, 'Failed to send verification email.')
  }
}

/** Whether the e-mail address is verified by now; also false when the server cannot be reached. */
export async function checkEmailVerified(shop: ShopController): Promise<boolean> {
  const isVerified = await shop.account.reloadVerified().catch(() => false)
  if (isVerified) accountFollowUp(shop)
  return isVerified
}

/**
 * Begins a new password. `by: 'mail'` says that a link is on its way; with `'here'` ask for the new password at once and
 * hand it to `choosePassword`.
 */
export async function sendPasswordReset(
  shop: ShopController,
  email: string,
): Promise<{ by: ResetAnswer['by'] } | string> {
  try {
    return { by: await shop.account.resetPassword(email) }
  } catch (error) {
    return authErrorText(error, 'Failed to send password reset email.')
  }
}
