import { Fragment, type ReactNode, useEffect, useMemo } from 'react'
import { useShop, useShopController } from '../../../core/shop/useShop.ts'
import { TextField } from '../../../kit/fields/TextField.tsx'
import { layers } from '../../../kit/overlays/layers.ts'
import { openForm } from '../../../kit/overlays/openForm.tsx'
import { Text } from '../../../kit/surfaces/Text.tsx'
import { say } from '../../../kit/texts/say.ts'
import { matchesDigest } from './digest.ts'
import { currentUser, type Staff, type StaffMember } from './staff.ts'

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

/** Shows the shell to the user at work, else the login. No page and no dialog outlives the user who opened it. */
export function StaffGate<User extends StaffMember, Right>({ staff, login, access, children }: Props<User, Right>) {
  const user = useCurrentUser(staff)
  const key = user ? `${user.id} ${access?.(user)}` : ''
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs at each change of user
  useEffect(() => () => layers.set([]), [key])
  return user ? <Fragment key={key}>{children(user)}</Fragment> : login
}

interface SecretQuestion {
  title: string
  /** why it is asked */
  purpose: string
  /** any of these is accepted */
  digests: readonly string[]
  /** a PIN: digits, with a phone's number keys */
  isPin?: boolean
  /** what a wrong one is answered with */
  wrong: string
  /** for the activity log */
  onWrong?: () => unknown
}

/** Asks for the owner's password or PIN. A wrong one may be tried again; false when the user gives up. */
export async function askSecret({ title, purpose, digests, isPin, wrong, onWrong }: SecretQuestion): Promise<boolean> {
  const answer = await openForm({
    title,
    icon: 'lock',
    width: 420,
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
      if (matches.includes(true)) return undefined
      await onWrong?.()
      return wrong
    },
  })
  return answer !== undefined
}
