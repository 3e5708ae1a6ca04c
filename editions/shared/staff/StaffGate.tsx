import { Fragment, type ReactNode, useLayoutEffect, useMemo } from 'react'
import { matchesDigest } from '#core/account/digest.ts'
import { say } from '#core/formats/say.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { layers } from '#kit/overlays/layers.ts'
import { dismissNotices } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { confirmSignOut } from '#shell/settings/confirmSignOut.tsx'
import { AwningPage } from '#shell/start/AwningPage.tsx'
import { Waiting } from '#shell/start/Waiting.tsx'
import { currentUser, isStaffUnknown, type Staff, type StaffMember } from './staff.ts'

/** The user at work, for a screen. It is the same object until something about him changes. */
export function useCurrentUser<User extends StaffMember, Right>(staff: Staff<User, Right>): User | undefined {
  const shop = useShopController()
  const content = useShop(() => JSON.stringify(currentUser(shop, staff)))
  // biome-ignore lint/correctness/useExhaustiveDependencies: the content says when the user is another one
  return useMemo(() => currentUser(shop, staff), [shop, staff, content])
}

interface Props<User extends StaffMember, Right> {
  staff: Staff<User, Right>
  login: ReactNode
  /** what the user may see, as a text: when it changes, all that he has open is closed */
  access?: (user: User) => string
  children: (user: User) => ReactNode
}

/** Shows the shell to the user at work, else the login. No page, dialog or button outlives the user who saw it. */
export function StaffGate<User extends StaffMember, Right>({ staff, login, access, children }: Props<User, Right>) {
  const user = useCurrentUser(staff)
  const key = user ? `${user.id} ${access?.(user)}` : ''
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs at each change of user
  useLayoutEffect(() => closeAll, [key])
  const isUnknown = useShop((shop) => isStaffUnknown(shop, staff))
  if (user) return <Fragment key={key}>{children(user)}</Fragment>
  return isUnknown ? <ShopIsComing /> : login
}

function closeAll(): void {
  layers.set([])
  dismissNotices()
}

function ShopIsComing() {
  const shop = useShopController()
  const { text, busy } = useShop(({ sync }) => sync)
  return (
    <AwningPage title="Tallivo" subtitle={say('Your data is on its way', 'Aap ka data aa raha hai')}>
      <Stack>
        {busy && <Waiting />}
        <Text align="center">{text}</Text>
        <Button
          icon="refresh"
          label={say('Sync now', 'Abhi sync karein')}
          disabled={busy}
          onPress={() => syncNow(shop)}
        />
        <Button kind="quiet" label="Sign out" onPress={() => confirmSignOut(shop)} />
      </Stack>
    </AwningPage>
  )
}

interface SecretQuestion {
  title: string
  /** why it is asked */
  purpose: string
  /** any of these is accepted */
  digests: readonly string[]
  /** asked about a text that fits none of the digests: why it can't be taken either, or nothing */
  orElse?: (secret: string) => Promise<string | undefined>
  /** a PIN: digits, with a phone's number keys */
  isPin?: boolean
  /** what a wrong one is answered with */
  wrong: string
  /** for the activity log */
  onWrong?: () => unknown
}

/** Asks for the owner's password or PIN. A wrong one may be tried again; false when the user gives up. */
export async function askSecret(question: SecretQuestion): Promise<boolean> {
  const { title, purpose, digests, orElse, isPin, wrong, onWrong } = question
  const answer = await openForm({
    title,
    icon: 'lock',
    width: 420,
    closesAtOnce: true,
    saveLabel: say('Confirm', 'Confirm karein'),
    values: { secret: '' },
    fields: ({ values, set }) => (
      <>
        <Text>{purpose}</Text>
        <TextField
          label={isPin ? 'PIN' : 'Password'}
          hidden
          keys={isPin ? 'numeric' : undefined}
          value={values.secret}
          onChange={(secret) => set({ secret })}
        />
      </>
    ),
    save: async ({ secret }) => {
      const matches = await Promise.all(digests.map((digest) => matchesDigest(secret, digest)))
      const problem = matches.includes(true) ? undefined : orElse ? await orElse(secret) : wrong
      if (problem) await onWrong?.()
      return problem
    },
  })
  return answer !== undefined
}
