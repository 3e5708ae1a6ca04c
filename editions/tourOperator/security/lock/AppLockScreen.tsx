/*
 * Keeps the program locked until `changeStaffSession` records that it is unlocked, which both the
 * sensor and a password can bring about. `scan` asks the device's sensor; `check` compares a
 * password with the stored digests and, where the owner may be the one typing, with the account's
 * password. Either one ends in `unlock` or in a text for the banner, where a password problem goes
 * before a scan problem. Whether the device has a sensor decides which of the two ways is offered
 * first.
 */
import { useState } from 'react'
import { matchesDigest } from '#core/account/digest.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { accountPasswordProblem } from '#editions/shared/staff/accountPasswordProblem.ts'
import { useCurrentUser } from '#editions/shared/staff/StaffGate.tsx'
import { ownerId } from '#editions/shared/staff/staff.ts'
import { ProblemBanner, useAttempt } from '#editions/shared/staff/useAttempt.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { AwningPage } from '#shell/start/AwningPage.tsx'
import { agencyStaff, allAgencyUsers } from '../../access/agencyUser.ts'
import { changeStaffSession } from '../../access/staffSession.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { useHasSensor, verifyLock } from './biometricLock.ts'
import { sensorError } from './webAuthentication.ts'

/**
 * Gives undefined, which in `scan` and `check` stands for "no problem", so that it can be their
 * last value.
 */
const unlock = (): undefined => void changeStaffSession({ unlocked: true })

const wrongPassword = 'Password ghalat hai.'

/** Covers the whole program until the sensor or a password has shown that its user is there. */
export function AppLockScreen() {
  const shop = useShopController()
  const user = useCurrentUser(agencyStaff)
  // After a logout anybody's password opens the way to the staff login, which asks for it again.
  const keyHolders = user ? [user] : allAgencyUsers(shop).filter(({ active }) => active)
  // True after a logout as well, provided the owner is among the active users; the account's
  // password then opens the lock too.
  const mayBeOwner = keyHolders.some(({ id }) => id === ownerId)
  // While this is still undefined, neither the scan button nor the password box appears. Only a
  // definite `false` brings up the box without being asked.
  const hasSensor = useHasSensor()
  // Only ever turns true: once the user has asked for the password box, it stays beside the scan
  // button.
  const [wantsPassword, setWantsPassword] = useState(false)
  // Two of them, so that the password works while a scan waits for a finger that never comes.
  const [scanning, checking] = [useAttempt(), useAttempt()]

  const scan = () =>
    scanning.attempt(async () => {
      // `error:not supported` is shown as `not supported`, while `cancel` carries no reason: a
      // scan that was broken off leaves the screen locked without a message.
      const answer = await verifyLock(shop)
      return answer === 'ok' ? unlock() : sensorError(answer)
    })
  // The owner's login password counts too: the account's can only be checked while its server answers.
  const check = (password: string) =>
    checking.attempt(async () => {
      // The password is compared with the digest of each key holder, because after a logout nobody
      // has said whose password it is. With a user logged in the list has one member, and a
      // colleague's password does not count.
      const matches = await Promise.all(keyHolders.map(({ pass }) => matchesDigest(password, pass)))
      if (matches.includes(true)) return unlock()
      // Staff get their answer here, from the stored digests alone; the server is not asked about
      // them.
      if (!mayBeOwner) return wrongPassword
      // A text from the server's check is the problem to show. `unlock` runs only when there is
      // none, since `??` evaluates its right side just for null or undefined.
      return (await accountPasswordProblem(shop, password, wrongPassword)) ?? unlock()
    })

  return (
    <AwningPage
      title={useShop(agencyDisplayName).toUpperCase()}
      subtitle="MOBILE BIOMETRIC SECURITY"
      mark={
        <Pill tone="danger" icon="lock">
          LOCKED
        </Pill>
      }
    >
      <Stack gap={16}>
        <Card flat onOpen={hasSensor ? scan : undefined}>
          <Stack align="center" gap={8}>
            <IconBadge icon="fingerprint" size={128} round tone={hasSensor ? 'kind' : 'neutral'} />
            {hasSensor && <Text size="label">{scanning.busy ? 'SCANNING…' : 'TOUCH SENSOR'}</Text>}
          </Stack>
        </Card>
        <Stack align="center" gap={4}>
          <Text as="h2" size="title">
            App Locked for Security
          </Text>
          <Text size="small" tone="muted" align="center">
            {hasSensor === false
              ? 'Is device par Fingerprint Sensor ya Face ID nahi mila.'
              : 'Fingerprint Sensor ya Face ID se kholein.'}
          </Text>
          <Text size="small">Account: {user?.email || shop.account.email}</Text>
        </Stack>
        <ProblemBanner problem={checking.problem ?? scanning.problem} />
        {hasSensor && (
          <Button
            kind="primary"
            size="main"
            wide
            autoFocus
            fits
            label={scanning.busy ? 'SCANNING BIOMETRICS…' : 'SCAN FINGERPRINT / FACE ID AGAIN'}
            busy={scanning.busy}
            onPress={scan}
          />
        )}
        {hasSensor && !wantsPassword && (
          <Button kind="link" label="Unlock with Account Password instead" onPress={() => setWantsPassword(true)} />
        )}
        {(wantsPassword || hasSensor === false) && (
          <PasswordBox isOwner={user?.id === ownerId} busy={checking.busy} check={check} />
        )}
        <Text size="label" align="center">
          Powered by Tallivo
        </Text>
      </Stack>
    </AwningPage>
  )
}

interface PasswordProps {
  isOwner: boolean
  busy: boolean
  check: (password: string) => Promise<void>
}

/**
 * Holds the typed password in its own state, so the text is gone once the box is. `isOwner`
 * changes nothing but the hint: which passwords are accepted is decided by `check` in
 * `AppLockScreen`.
 */
function PasswordBox({ isOwner, busy, check }: PasswordProps) {
  const [password, setPassword] = useState('')
  return (
    <Stack gap={8}>
      <TextField
        label="ACCOUNT PASSWORD FALLBACK"
        hint={isOwner ? 'Tallivo account password' : 'Apna login password'}
        help={busy ? 'Verify ho raha hai…' : 'Password se unlock karne ke baad lock phir se on rahega.'}
        hidden
        autoFocus
        value={password}
        onChange={setPassword}
        onSubmit={check}
      />
      <Button icon="unlock" label="Unlock" disabled={busy} onPress={() => check(password)} />
    </Stack>
  )
}
