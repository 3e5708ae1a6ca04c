/*
 * Keeps a login in two stages. `logIn` checks the password and either opens the session at once or
 * parks the user in `owesCode`, which swaps the form for the code screen; there `enter` opens the
 * session.
 */
import { useState } from 'react'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { LoginScreen } from '#editions/shared/staff/LoginScreen.tsx'
import type { AgencyUser } from '../access/agencyUser.ts'
import { forgetUser, hasTwoStep } from '../access/staffSession.ts'
import { agencyAddressLine, agencyDisplayName } from '../papers/letterhead.ts'
import { checkLogin, openStaffSession } from './session.ts'
import { signOutOfAccount } from './signOutOfAccount.ts'
import { CodeScreen } from './twoStep/TwoStepGateScreen.tsx'

/** E-mail and password, then the one-time code of a user who has one. */
export function StaffLoginScreen() {
  const shop = useShopController()
  const [name, address] = [useShop(agencyDisplayName), useShop(agencyAddressLine)]
  const [owesCode, setOwesCode] = useState<AgencyUser>()

  async function logIn(email: string, password: string): Promise<string | undefined> {
    const user = await checkLogin(shop, email, password)
    // A text in place of a user means that the login failed; it is passed on, and the remembered
    // user stays as it was.
    if (typeof user === 'string') return user
    forgetUser()
    // With two-step the password alone opens no session. `void` turns the setter's call into
    // undefined, so no message is returned.
    return hasTwoStep(user) ? void setOwesCode(user) : openStaffSession(shop, user)
  }

  if (owesCode) {
    // Clearing the state drops the half-finished login, so the password has to be entered again.
    const back = { label: '← Wapas', run: () => setOwesCode(undefined) }
    return <CodeScreen user={owesCode} leave={back} enter={() => openStaffSession(shop, owesCode)} />
  }
  return (
    <LoginScreen
      title="Tallivo Caravo"
      shopName={name}
      detail={address}
      name={{ label: 'Email' }}
      help='Staff apna email + password likhein. Malik (Admin): "admin" ya account email.'
      logIn={logIn}
      signOut={signOutOfAccount}
    />
  )
}
