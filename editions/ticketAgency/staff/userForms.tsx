import { makeDigest } from '#core/account/digest.ts'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { binder } from '#editions/shared/airTickets/ticketFields.tsx'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { ownerId } from '#editions/shared/staff/staff.ts'
import { openPasswordForm, passwordProblem, RightsBoxes } from '#editions/shared/staff/users.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { warn } from '#kit/overlays/notice.ts'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { agencyCalls } from '../agency.ts'
import { agencyProfile } from '../settings/profile.ts'
import {
  type AgencyUser,
  agencyPermissionList,
  agencyUsers,
  allRights,
  can,
  defaultPermissions,
  leastPasswordLength,
  mdPasswordReminder,
  roleLabels,
} from './agencyUser.ts'
import { userProblem } from './operations.ts'

export const changeOwnPassword = (shop: ShopController, { id, username }: AgencyUser): Promise<void> =>
  openPasswordForm({
    least: leastPasswordLength,
    note:
      id === ownerId
        ? say(
            `The MD password works on the staff login screen (username: ${username}).`,
            `MD password staff login screen par kaam aata hai (username: ${username}).`,
          )
        : undefined,
    save: (digest) => agencyCalls(shop).changeOwnPassword(digest),
  })

export const changeMdLogin = (shop: ShopController, { name, username }: AgencyUser) =>
  openForm({
    title: say('MD name', 'MD ka naam'),
    width: 420,
    values: { name, username },
    fields: ({ values, set }) => (
      <>
        <TextField label={say('Name', 'Naam')} isPrivate {...binder(values, set)('name')} />
        <TextField label="Username (login)" isPrivate {...binder(values, set)('username')} />
      </>
    ),
    save: async (typed) =>
      refusalOf(await agencyCalls(shop).changeMdLogin(typed.name.trim(), typed.username.trim().toLowerCase())),
    saved: say('Saved', 'Save ho gaya'),
  })

const staffRoles = ['manager', 'staff'] as const

function startValues(user?: AgencyUser) {
  const role = user && user.role !== 'staff' ? staffRoles[0] : staffRoles[1]
  const isStored = user && Object.keys(user.perms).length > 0
  const perms = isStored
    ? Object.fromEntries(allRights.map((right) => [right, can({ ...user, role }, right)]))
    : defaultPermissions(role)
  return {
    name: user?.name ?? '',
    username: user?.username ?? '',
    password: '',
    role,
    perms,
    active: user?.active ?? true,
  }
}

/** Adds a staff login, or edits the given one. */
export async function editAgencyUser(shop: ShopController, user?: AgencyUser): Promise<void> {
  const uid = user?.id ?? agencyUsers.newId()
  const profile = settingsOf(shop, agencyProfile)
  const start = startValues(user)
  const saved = await openForm({
    title: user ? 'User edit' : say('New User', 'Naya User'),
    icon: 'user',
    width: 660,
    values: start,
    fields: (form) => <UserFields {...form} isNew={!user} />,
    save: async ({ password, ...typed }) => {
      const now = shop.docs.get(agencyUsers, uid)
      const perms = now ? withNewer(typed.perms, start.perms, startValues({ ...now, id: uid }).perms) : typed.perms
      const values = { ...typed, perms, name: typed.name.trim(), username: typed.username.trim().toLowerCase() }
      const others = shop.docs.of(agencyUsers).rows.filter((other) => other.uid !== uid)
      const keepsPassword = user && password === ''
      const problem =
        userProblem(
          values,
          others.map(({ username }) => username),
          profile,
        ) ?? (keepsPassword ? undefined : passwordProblem(password, leastPasswordLength))
      if (problem) return problem
      const all = { ...values, pass: keepsPassword ? user.pass : await makeDigest(password) }
      const calls = agencyCalls(shop)
      return refusalOf(
        await (user ? calls.editUser(uid, changedValues<typeof all | AgencyUser>(user, all)) : calls.addUser(uid, all)),
      )
    },
    saved: say('User saved', 'User save ho gaya'),
  })
  if (saved && !user && !profile.adminPass) warn(mdPasswordReminder(say))
}

interface UserFieldsProps extends FormState<ReturnType<typeof startValues>> {
  isNew: boolean
  /** the agency shows profit to everybody, whatever his rights */
}

function UserFields({ values, set, isNew }: UserFieldsProps) {
  const bind = binder(values, set)
  return (
    <>
      <Panes>
        <TextField label={say('Name', 'Naam')} isPrivate {...bind('name')} />
        <TextField label="Username (login)" hint="bilal" isPrivate {...bind('username')} />
      </Panes>
      <Panes>
        <TextField
          label={isNew ? 'Password' : say('New password (empty = unchanged)', 'Naya password (khali = wohi)')}
          hidden
          {...bind('password')}
        />
        <Dropdown
          label="Role"
          choices={staffRoles.map((role) => ({ value: role, label: roleLabels[role] }))}
          value={values.role}
          onChange={(role) => set({ role, ...(isNew && { perms: defaultPermissions(role) }) })}
        />
      </Panes>
      <RightsBoxes
        rights={agencyPermissionList(say)}
        has={(right) => values.perms[right]}
        onChange={(right, on) => set({ perms: { ...values.perms, [right]: on } })}
      />
      <Switch
        label={say('Active (can log in)', 'Active (login kar sakta hai)')}
        on={values.active}
        onChange={(active) => set({ active })}
      />
    </>
  )
}

export async function deleteAgencyUser(shop: ShopController, { id, name }: AgencyUser): Promise<void> {
  const text = say(
    `${name}'s login will be removed. Their past activity stays in the log.`,
    `${name} ka login khatam ho jaye ga. Us ki purani activity log mein rahe gi.`,
  )
  if (await confirmDelete({ title: 'User delete?', text })) accepted(await agencyCalls(shop).deleteAgencyUser(id))
}
