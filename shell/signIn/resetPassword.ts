/*
 * Asks for an address and requests a reset for it. A refusal, or a mailed link, ends in a notice;
 * otherwise a new password is typed here and signs the user in through enterAccount. Cancelling
 * either question ends it quietly.
 */
import { choosePassword, sendPasswordReset } from '#core/account/signIn.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { askText } from '#kit/overlays/askText.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { enterAccount } from './enterAccount.ts'

/** A new password: by a link in a mail, or at once when the account lives on this computer alone. */
export async function resetPassword(shop: ShopController, typedEmail: string): Promise<void> {
  const email = await askText({
    title: 'Password bhool gaye?',
    label: 'Email address',
    value: typedEmail.trim(),
    yes: 'Aage',
  })
  if (!email) return
  const answer = await sendPasswordReset(shop, email)
  if (typeof answer === 'string') return notice(answer, true)
  if (answer.by === 'mail') return notice('Success: Password reset email has been sent! Check your inbox.')
  const password = await askText({
    title: 'Naya password',
    label: 'Naya password (kam az kam 6 huroof)',
    hidden: true,
    yes: 'Save aur login',
    refuse: (text) => (text.length < 6 ? 'Password must be at least 6 characters.' : undefined),
  })
  // May run choosePassword twice with the same password: first with discard false, then with true
  // once the user agrees to lose another account's unsent changes.
  if (password) await enterAccount((discard) => choosePassword(shop, email, password, discard))
}
