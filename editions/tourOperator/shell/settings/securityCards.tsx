/*
 * Lets the user at work manage the device lock, two-step login and the staff password. The cards
 * hold only what is being typed or set up; the lasting changes go through the lock functions and
 * the agency calls, whose answers are passed to `accepted`. Switching the lock changes the device
 * first and logs it afterwards. A two-step secret has to be proven with a code before it is
 * stored, and a new password replaces an existing one only after the old one matches.
 */
import { useState } from 'react'
import { makeDigest, matchesDigest } from '#core/account/digest.ts'
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { ProblemBanner, useAttempt } from '#editions/shared/staff/useAttempt.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls } from '../../access/agency.ts'
import type { AgencyUser } from '../../access/agencyUser.ts'
import { markTwoStepPassed } from '../../access/staffSession.ts'
import { disableLock, enableLock, isLockEnabled, useHasSensor, verifyLock } from '../../security/lock/biometricLock.ts'
import { sensorError } from '../../security/lock/webAuthentication.ts'
import { leastPasswordLength, wrongOldPassword } from '../../security/loginOperations.ts'
import { newTotpSecret, verifyTotpCode } from '../../security/twoStep/totp.ts'
import { CodeField, SecretCode, switchTwoStepOn, wrongCode } from '../../security/twoStep/twoStepSetup.tsx'

interface Props {
  /** the user at work */
  user: AgencyUser
}

/**
 * One pill for both the lock and two-step login, so the two cards word their state alike.
 */
const State = ({ on }: { on: boolean }) => <Pill tone={on ? 'success' : 'neutral'}>{on ? 'ENABLED' : 'DISABLED'}</Pill>

/**
 * A problem text from enableLock ends the switch early: it is shown, and neither the log entry nor
 * the success notice follows. The log therefore holds no switch-on that failed on the device.
 */
async function switchLockOn(shop: ShopController, user: AgencyUser): Promise<void> {
  const problem = await enableLock(shop, user.email || shop.account.email)
  if (problem) return notice(problem, true)
  accepted(await agencyCalls(shop).logLockSwitch(true))
  notice('✅ Fingerprint / Face lock is device par ON ho gaya.')
}

/**
 * Asks first, then disables, then logs. If disableLock throws, the log call is not reached, so no
 * switch-off is recorded that did not happen.
 */
async function switchLockOff(shop: ShopController): Promise<void> {
  if (!(await confirm({ title: 'Fingerprint / Face lock band karein?', yes: 'Disable', danger: true }))) return
  await disableLock(shop)
  accepted(await agencyCalls(shop).logLockSwitch(false))
}

/**
 * Runs one scan and changes no setting here. Answers other than 'ok' go through sensorError, and
 * where that has no text for the answer the general 'Scan nahi hua.' is shown.
 */
async function testLock(shop: ShopController): Promise<void> {
  const answer = await verifyLock(shop)
  if (answer === 'ok') notice('✅ Lock theek kaam kar raha hai.')
  else notice(sensorError(answer) ?? 'Scan nahi hua.', true)
}

/**
 * The state comes from the shop through isLockEnabled and not from the button presses, so the pill
 * and the buttons follow the real setting. The sensor warning compares strictly with false: an
 * answer that is not known yet shows no warning. Enabling stays possible without a sensor.
 */
export function LockCard({ user }: Props) {
  const shop = useShopController()
  const isOn = useShop(isLockEnabled)
  return (
    <SectionCard
      title="Mobile Fingerprint & Face Lock"
      subtitle="Quick App Access via Mobile Biometrics"
      icon="fingerprint"
      head="tile"
      trailing={<State on={isOn} />}
    >
      <Stack>
        <Text size="small">
          Lock ON ho to is device par app Fingerprint sensor ya Face ID / Face Unlock se khulti hai.
        </Text>
        {useHasSensor() === false && (
          <InfoBox>
            Is device / browser par fingerprint sensor nahi mila — lock phir bhi account password se khulega. (Mobile
            par Chrome se app install karein.)
          </InfoBox>
        )}
        <Stack row wrap gap={8}>
          {!isOn && (
            <Button
              icon="fingerprint"
              label="Enable Fingerprint / Face Lock"
              onPress={() => switchLockOn(shop, user)}
            />
          )}
          {isOn && <Button icon="fingerprint" label="Test Lock" onPress={() => testLock(shop)} />}
          {isOn && <Button kind="danger" label="Disable" onPress={() => switchLockOff(shop)} />}
        </Stack>
      </Stack>
    </SectionCard>
  )
}

/**
 * Declining the question leaves everything as it was; the card itself changes only when
 * user.tfa_on does.
 */
async function switchTwoStepOff(shop: ShopController): Promise<void> {
  if (await confirm({ title: '2FA disable karein?', yes: 'Disable', danger: true }))
    accepted(await agencyCalls(shop).disableTwoStep())
}

/**
 * Moves through three states: on, off without a secret, and off with a secret waiting for its
 * code. user.tfa_on outranks the local secret, so the setup part disappears once the user record
 * says on.
 */
export function TwoStepCard({ user }: Props) {
  const shop = useShopController()
  // Kept only in this component until the code is verified. Leaving the page drops it, and the
  // next try makes a new secret, so an entry already added to the authenticator app no longer
  // fits.
  const [secret, setSecret] = useState('')
  return (
    <SectionCard title="📱 Two-Factor Authentication (Google Authenticator)">
      <Stack>
        <Text>
          Status: <State on={user.tfa_on} />
        </Text>
        {user.tfa_on && <Button kind="danger" label="Disable 2FA" onPress={() => switchTwoStepOff(shop)} />}
        {!user.tfa_on && !secret && (
          <Button icon="qr" label="Enable 2FA (Generate QR)" onPress={() => setSecret(newTotpSecret())} />
        )}
        {!user.tfa_on && secret && <PendingSecret user={user} secret={secret} onStored={() => setSecret('')} />}
      </Stack>
    </SectionCard>
  )
}

/**
 * Shows the new secret and asks for a code made from it. This proves that the authenticator app
 * has the same secret before logins start to depend on it.
 */
function PendingSecret({ user, secret, onStored }: Props & { secret: string; onStored: () => void }) {
  const shop = useShopController()
  const [code, setCode] = useState('')
  const { problem, busy, attempt } = useAttempt()
  const verify = () =>
    attempt(async () => {
      // A wrong code ends here with its problem text; the secret stays, so the user can type the
      // next code without scanning again.
      if (!(await verifyTotpCode(secret, code))) return wrongCode
      // Set before the secret is stored, so the mark for this user and secret is already there
      // when two-step login is switched on.
      markTwoStepPassed({ id: user.id, tfa_secret: secret })
      // A problem from switchTwoStepOn is returned for the banner and keeps the secret on screen.
      // Only null or undefined lets `??` go on to onStored, which clears the secret in
      // TwoStepCard; `void` makes the result undefined, meaning no problem.
      return (await switchTwoStepOn(shop, secret)) ?? void onStored()
    })
  return (
    <>
      <SecretCode user={user} secret={secret} label="Secret" />
      <CodeField value={code} onChange={setCode} onSubmit={verify} />
      <ProblemBanner problem={problem} />
      <Button kind="primary" label="Verify" busy={busy} onPress={verify} />
    </>
  )
}

export function PasswordCard({ user }: Props) {
  const shop = useShopController()
  // Both passwords share one state, so each field's onChange has to pass the other's current text
  // along or it would be lost.
  const [[old, next], setTyped] = useState(['', ''])
  const { problem, busy, attempt } = useAttempt()
  const change = () =>
    attempt(async () => {
      // The old password is asked for and checked only when the user has one. Without a stored
      // digest the field is hidden and the first password can be set directly.
      if (user.pass && !(await matchesDigest(old, user.pass))) return wrongOldPassword
      if (next.length < leastPasswordLength) return 'Naya password kam az kam 6 characters.'
      // Only digests are sent. The one the user had before goes along with the new one.
      accepted(await agencyCalls(shop).changeOwnPassword(user.pass, await makeDigest(next)))
      setTyped(['', ''])
      return void notice('✅ Password change ho gaya.')
    })
  return (
    <SectionCard title="🔑 Change Password" subtitle="Staff login ka password">
      <Stack>
        {user.pass && (
          <TextField label="Purana Password" hidden value={old} onChange={(text) => setTyped([text, next])} />
        )}
        <TextField
          label="Naya Password (6+ chars)"
          hidden
          fills="new-password"
          value={next}
          onChange={(text) => setTyped([old, text])}
          onSubmit={change}
        />
        <ProblemBanner problem={problem} />
        <Button label="Change Password" busy={busy} onPress={change} />
      </Stack>
    </SectionCard>
  )
}
