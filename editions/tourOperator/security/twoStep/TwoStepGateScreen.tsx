/*
 * Asks the user at work for a one-time code, or makes him set two-step login up first. Both
 * screens are built on Question, which holds the typed text and runs the screen's check through
 * useAttempt; a check answers a text when the code is not taken and undefined when it is. A right
 * code is noted with markTwoStepPassed, together with the secret it was given for. CodeScreen also
 * serves a user who is not at work yet, whose session opens only after the code.
 */
import { type ReactNode, useState } from 'react'
import { matchesDigest } from '#core/account/digest.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { ProblemBanner, useAttempt } from '#editions/shared/staff/useAttempt.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { AwningPage } from '#shell/start/AwningPage.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { type AgencyUser, allAgencyUsers } from '../../access/agencyUser.ts'
import { hasTwoStep, markTwoStepPassed } from '../../access/staffSession.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { wrongRecoveryCode } from '../loginOperations.ts'
import { logout } from '../session.ts'
import { newTotpSecret, recoveryText, verifyTotpCode } from './totp.ts'
import { CodeField, SecretCode, switchTwoStepOn, wrongCode } from './twoStepSetup.tsx'

interface Link {
  label: string
  run: () => unknown
}

interface Props {
  user: AgencyUser
  /** the way to another user */
  leave?: Link
}

/** Stands in the shell's place while the user at work owes a code, or has yet to set two-step login up. */
export function TwoStepGateScreen({ user }: Pick<Props, 'user'>) {
  const shop = useShopController()
  // The setup page stays under the recovery code's dialog, although the secret is stored by then.
  const [beganWithSetup] = useState(!hasTwoStep(user))
  // The way to another user is offered only while there is another active one.
  const hasOthers = useShop(() => allAgencyUsers(shop).some(({ id, active }) => active && id !== user.id))
  const leave = hasOthers ? { label: 'Doosre user se login', run: () => logout(shop) } : undefined
  const Screen = beganWithSetup || !hasTwoStep(user) ? SetupScreen : CodeScreen
  return <Screen user={user} leave={leave} />
}

function SetupScreen({ user, leave }: Props) {
  const shop = useShopController()
  // The function itself is passed, so one secret is made at the first render and kept. A new one
  // at each render would no longer match what the phone has scanned.
  const [secret] = useState(newTotpSecret)
  async function check(code: string) {
    // The code is checked against the new secret before anything is stored, so a failed scan
    // cannot lock the user out.
    if (!(await verifyTotpCode(secret, code))) return wrongCode
    // Only when switchTwoStepOn answers undefined does ?? go on to note the pass, and void keeps
    // the answer undefined, which Question takes as success. The secret is given by hand because
    // the user prop was read before it was stored.
    return (await switchTwoStepOn(shop, secret)) ?? void markTwoStepPassed({ id: user.id, tfa_secret: secret })
  }
  return (
    <Question
      user={user}
      title="Two-Factor Setup zaroori hai"
      button="Verify & 2FA ON karein"
      check={check}
      links={[leave]}
    >
      <Text>
        Admin ne Global 2FA ON kiya hai. Phone par "Google Authenticator" app kholein → + → QR scan karein, phir 6-digit
        code likhein.
      </Text>
      <SecretCode user={user} secret={secret} label="Key" />
    </Question>
  )
}

/** Asks for the code, or for the recovery code. `enter` opens the session of a user who is only now logging in. */
export function CodeScreen({ user, leave, enter }: Props & { enter?: () => Promise<string | undefined> }) {
  const shop = useShopController()
  const [hasLostPhone, setHasLostPhone] = useState(false)

  async function checkCode(code: string) {
    if (!(await verifyTotpCode(user.tfa_secret, code))) return wrongCode
    // Noted before the session opens, or the user at work would still owe a code.
    markTwoStepPassed(user)
    // Without enter the user is at work already, and the undefined answer means that the code is
    // taken.
    return enter?.()
  }

  async function checkRecovery(code: string) {
    // recoveryText brings the typed code into the form that was digested: abcdefghjkmn and
    // ABCD-EFGH-JKMN both become rc|ABCD-EFGH-JKMN.
    if (!(await matchesDigest(recoveryText(code), user.tfa_rc))) return wrongRecoveryCode
    markTwoStepPassed({ id: user.id, tfa_secret: '' })
    // The session has to open first, since recoverTwoStep takes no user id and acts on the user at
    // work. If enter answers a refusal, recoverTwoStep is not called and two-step login stays on.
    return (await enter?.()) ?? refusalOf(await agencyCalls(shop).recoverTwoStep(user.tfa_rc))
  }

  const page = { user, title: 'Google Authenticator Code' }
  // The key gives the recovery question a state of its own, so what was typed in one field does
  // not carry over into the other.
  if (hasLostPhone) {
    const back = { label: '← Wapas', run: () => setHasLostPhone(false) }
    return (
      <Question
        key="recovery"
        {...page}
        isRecovery
        button="Recovery code se kholein"
        check={checkRecovery}
        links={[back]}
      >
        <Text>Setup ke waqt mila hua recovery code likhein (XXXX-XXXX-XXXX). 2FA band ho jayega.</Text>
      </Question>
    )
  }
  const lost = { label: 'Phone gum ho gaya? Recovery code', run: () => setHasLostPhone(true) }
  return (
    <Question {...page} button="Verify" check={checkCode} links={[lost, leave]}>
      <Text>Phone par Authenticator app kholein aur "Caravo" ka 6-digit code likhein.</Text>
    </Question>
  )
}

interface QuestionProps {
  user: AgencyUser
  title: string
  button: string
  isRecovery?: boolean
  /** answers why the code is not taken, or nothing */
  check: (code: string) => Promise<string | undefined>
  /**
   * An undefined entry is skipped, so a screen can pass leave on without asking whether there is
   * one.
   */
  links: (Link | undefined)[]
  children: ReactNode
}

function Question({ user, title, button, isRecovery, check, links, children }: QuestionProps) {
  const [code, setCode] = useState('')
  const { problem, busy, attempt } = useAttempt()
  const submit = () => attempt(() => check(code))
  const field = { value: code, onChange: setCode, onSubmit: submit }
  return (
    <AwningPage title={title} subtitle={`${user.name} • ${useShop(agencyDisplayName)}`}>
      <Stack>
        <ProblemBanner problem={problem} />
        {children}
        {isRecovery ? (
          <TextField {...field} label="Recovery code" hint="XXXX-XXXX-XXXX" size="main" capitals isPrivate autoFocus />
        ) : (
          <CodeField {...field} size="cash" />
        )}
        <Button kind="primary" size="main" wide busy={busy} label={busy ? 'Please wait…' : button} onPress={submit} />
        {links.map(
          (link) => link && <Button key={link.label} kind="quiet" enter="skip" label={link.label} onPress={link.run} />,
        )}
      </Stack>
    </AwningPage>
  )
}
