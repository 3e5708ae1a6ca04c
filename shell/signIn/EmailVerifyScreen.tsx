/*
 * Holds a new account at the step where its e-mail address must be confirmed. The user can ask the
 * server whether that has happened, have the mail sent again, or sign out to use another account.
 * A countdown in local state spaces out the mails, and the account's lacksMail flag decides
 * whether the texts speak of a mail that was sent or of one that could not go out.
 */
import { useEffect, useState } from 'react'
import { checkEmailVerified, sendVerificationEmail } from '#core/account/signIn.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Text } from '#kit/typography/Text.tsx'
import { confirmSignOut } from '../settings/confirmSignOut.tsx'
import { ServerLink } from '../settings/ServerLink.tsx'
import { AwningPage } from '../start/AwningPage.tsx'
import css from './EmailVerifyScreen.module.css'

const secondsBetweenMails = 60

/** Shown to a new account until its e-mail address is verified. */
export function EmailVerifyScreen() {
  const shop = useShopController()
  const email = useShop(({ account }) => account.email)
  const lacksMail = useShop(({ account }) => account.lacksMail)
  // Starts at 0, so a first resend is possible at once; it is not kept when the screen is left.
  const [seconds, setSeconds] = useState(0)
  useEffect(() => {
    if (seconds === 0) return
    // Each tick changes seconds, which runs the effect again and sets the next timer: 60, 59 and
    // so on down to 0, where none is set. The cleanup drops a pending timer when the screen goes
    // away.
    const timer = setTimeout(() => setSeconds(seconds - 1), 1000)
    return () => clearTimeout(timer)
  }, [seconds])

  const check = async () => {
    // Only reports the result; nothing here moves on to another screen.
    if (await checkEmailVerified(shop)) return notice('Email verified successfully! Welcome.')
    notice('Your email is not verified yet. Please click the link in your email and tap this button again.', true)
  }
  const resend = async () => {
    const problem = await sendVerificationEmail(shop)
    // A failed attempt leaves before the countdown starts, so the user can try again without
    // waiting.
    if (problem) return notice(problem, true)
    setSeconds(secondsBetweenMails)
    notice(`Verification email sent to ${email}`)
  }

  return (
    <AwningPage title="Email verify karein" subtitle="Tallivo • Aakhri qadam" foot={<ServerLink />}>
      <div className={css.texts}>
        <span className={css.badge}>
          <Glyph name="mail_check" size={42} />
        </span>
        <Text as="h2" size="title">
          Verify Your Email Address
        </Text>
        <p>
          {lacksMail
            ? `Verification email abhi nahi ja saki:\n${email}`
            : `A verification link has been sent to:\n${email}`}
        </p>
        <p className={css.muted}>
          {lacksMail
            ? 'Server ka mail abhi band hai. Thori dair baad "Resend Verification Link" dabayein.'
            : 'Please check your inbox (and Spam folder) and click the link to activate your POS business account.'}
        </p>
      </div>
      <div className={css.buttons}>
        <Button kind="primary" size="main" wide icon="check" label="Maine verify kar diya" autoFocus onPress={check} />
        <Button
          wide
          label={seconds > 0 ? `Resend Email in ${seconds}s` : 'Resend Verification Link'}
          disabled={seconds > 0}
          onPress={resend}
        />
        <Button kind="quiet" wide label="Doosre account se login karein" onPress={() => confirmSignOut(shop)} />
      </div>
    </AwningPage>
  )
}
