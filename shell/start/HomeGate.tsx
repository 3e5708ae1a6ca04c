import { useShop } from '../../core/shop/useShop.ts'
import { BusinessHomeRouter } from '../kinds/BusinessHomeRouter.tsx'
import { EmailVerifyScreen } from '../signIn/EmailVerifyScreen.tsx'
import { SignInScreen } from '../signIn/SignInScreen.tsx'

/** Lets nobody into the shop who is not signed in with a proven address. */
export function HomeGate() {
  const account = useShop(({ account }) => account.currentUid)
  const isVerified = useShop(({ account }) => account.isVerified)
  if (!account) return <SignInScreen />
  return isVerified ? <BusinessHomeRouter key={account} /> : <EmailVerifyScreen />
}
