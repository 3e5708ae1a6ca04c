/*
 * Gives a users page its parts: a row for a user, the boxes for his rights and the form for a new
 * password. They store nothing themselves: presses, ticks and the finished digest go to callbacks
 * of the caller, who does the writing. The password form turns a refused write back into a text
 * for the user.
 */
import type { ReactNode } from 'react'
import { makeDigest } from '#core/account/digest.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { SettingsRow } from '#shell/settings/SettingsRow.tsx'
import { ownerId, type StaffMember } from './staff.ts'
import css from './users.module.css'

// What the users page of every kind is made of.

interface UserRowProps {
  user: StaffMember
  /** login name, rights, branch */
  detail: string
  /** left out in a list that is grouped by role */
  role?: string
  /**
   * Holds only while the user is active.
   */
  tone?: Tone
  /** both are left out for those who may only look */
  onOpen?: () => unknown
  onMore?: () => unknown
  /** at the end, such as a switch */
  children?: ReactNode
}

/** One user inside a `SettingsSection`. */
export function UserRow({ user, detail, role, tone = 'kind', onOpen, onMore, children }: UserRowProps) {
  // Someone switched off loses his tone whatever the caller passed. In a list without `role` there
  // is no pill to say OFF, so the neutral avatar is what tells him apart.
  const shownTone = user.active ? tone : 'neutral'
  // The mark goes by the id, so a user who has the owner's powers through a role doesn't get it.
  const picture = <Avatar name={user.name} tone={shownTone} marked={user.id === ownerId} />
  return (
    <div className={css.user}>
      <SettingsRow picture={picture} title={user.name} detail={detail} onOpen={onOpen} />
      {role !== undefined && (
        <Pill tone={shownTone} capitals>
          {user.active ? role : say('OFF', 'BAND')}
        </Pill>
      )}
      {children}
      {onMore && (
        <Button size="small" kind="quiet" iconOnly icon="dots" label={`Menu: ${user.name}`} onPress={onMore} />
      )}
    </div>
  )
}

/**
 * The boxes keep no state: `has` is asked again at each render, so the caller must store what
 * `onChange` reports, one right at a time, or the tick won't show.
 */
interface RightsProps<Right extends string> {
  rights: readonly { key: Right; label: string }[]
  has: (right: Right) => boolean
  onChange: (right: Right, on: boolean) => void
}

/** A box to tick for each right. */
export function RightsBoxes<Right extends string>({ rights, has, onChange }: RightsProps<Right>) {
  return (
    <Stack gap={8}>
      <Text size="label">Permissions</Text>
      <Grid columns={[1, 2]} gap={4}>
        {rights.map(({ key, label }) => (
          <Checkbox key={key} label={label} checked={has(key)} onChange={(on) => onChange(key, on)} />
        ))}
      </Grid>
    </Stack>
  )
}

/**
 * Answers undefined when the password is long enough. With `least` 4, "abc" gets the text and
 * "abcd" passes; spaces count too, as nothing is trimmed.
 */
export const passwordProblem = (password: string, least: number): string | undefined =>
  password.length < least
    ? say(`Password must be at least ${least} characters`, `Password kam az kam ${least} harf`)
    : undefined

interface PasswordForm {
  title?: string
  /** the fewest characters */
  least: number
  note?: string
  /** stores the digest and answers as a write does */
  save: (digest: string) => Promise<unknown>
}

/** Asks for a new password twice. */
export async function openPasswordForm({ title, least, note, save }: PasswordForm): Promise<void> {
  const label = say('New password', 'Naya password')
  // The form's answer is dropped, so a caller can't tell from the promise whether a password was
  // saved or the user gave up; `save` is where he learns of it.
  await openForm({
    title: title ?? label,
    icon: 'lock',
    width: 420,
    values: { password: '', again: '' },
    fields: ({ values, set }) => (
      <>
        <TextField label={label} hidden value={values.password} onChange={(password) => set({ password })} />
        <TextField
          label={say('Confirm password', 'Dobara likhein')}
          hidden
          value={values.again}
          onChange={(again) => set({ again })}
        />
        {note && <Text size="label">{note}</Text>}
      </>
    ),
    // Length is judged before equality: with `least` 4, "abc" and "abd" are answered as too short,
    // not as different. The digest is made only when both checks pass, and `save` gets that, never
    // the password. A write that was refused comes back as its reason, which the form takes as the
    // problem; undefined means saved.
    save: async ({ password, again }) =>
      passwordProblem(password, least) ??
      (password === again
        ? refusalOf(await save(await makeDigest(password)))
        : say('Passwords do not match', 'Dono password alag hain')),
    saved: say('Password changed', 'Password badal gaya'),
  })
}
