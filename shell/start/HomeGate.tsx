import { useShop } from '#core/shop/useShop.ts'
import { BusinessHomeRouter } from '../kinds/BusinessHomeRouter.tsx'
import { EmailVerifyScreen } from '../signIn/EmailVerifyScreen.tsx'
import { SignInScreen } from '../signIn/SignInScreen.tsx'

/** Shows the shop only to a signed-in user with a verified e-mail address. */
export function HomeGate() {
  const account = useShop(({ account }) => account.currentUid)
  const isVerified = useShop(({ account }) => account.isVerified)
  if (!account) return <SignInScreen />
  return isVerified ? <BusinessHomeRouter key={account} /> : <EmailVerifyScreen />
}
