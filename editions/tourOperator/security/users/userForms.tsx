/*
 * Opens the dialogs in which an agency's users are added, edited and given single rights. Both
 * exported forms demand the actor's right before anything is shown, then open on a copy of the
 * user's values as they are at that moment. On saving, the typed values are compared with that
 * copy, so that an edit carries just what was changed in the form. The result goes through
 * `agencyCalls` to the write operations, which check the identity once more against the stored
 * users. A save handler hands the form either its own problem text or what `refusalOf` makes of
 * the answer.
 */
import { makeDigest } from '#core/account/digest.ts'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ownerId } from '#editions/shared/staff/staff.ts'
import { openPasswordForm } from '#editions/shared/staff/users.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { agencyCalls } from '../../access/agency.ts'
import {
  type AgencyUser,
  agencyOwnerUser,
  allAgencyUsers,
  requireAgencyRight,
  staffUsers,
} from '../../access/agencyUser.ts'
import {
  type AgencyRole,
  allPermissionModules,
  type PermissionModule,
  permissionModules,
  type RightsMap,
  rightLetters,
  rightsOf,
  roleLabels,
} from '../../access/rights.ts'
import { leastPasswordLength } from '../loginOperations.ts'
import { identityProblem } from './userOperations.ts'

/**
 * `Object.entries` types its keys as plain strings, hence the cast. The choices keep the order of
 * `roleLabels`.
 */
export const roleChoices = Object.entries(roleLabels).map(([value, label]) => ({ value: value as AgencyRole, label }))

/**
 * Without a password of his own the owner logs in with the account's, and on the agency's own computer anybody who signs
 * out can choose a new one of those. So he is asked for his own before there is any staff. False when he gives none.
 */
async function ownerHasPassword(shop: ShopController): Promise<boolean> {
  if (agencyOwnerUser(shop).pass === '') {
    await openPasswordForm({
      title: 'Pehle apna Admin password rakhein',
      least: leastPasswordLength,
      note: 'Staff banne ke baad har koi login karega. Aap "admin" aur is password se andar aayenge — ise yaad rakhein.',
      save: (digest) => agencyCalls(shop).changeOwnPassword('', digest),
    })
  }
  // The owner is read again instead of relying on how the dialog ended, so a closed dialog and a
  // refused save both come out as false.
  return agencyOwnerUser(shop).pass !== ''
}

/** A new staff account, or the name, e-mail and password of a user. */
export async function showUserForm(shop: ShopController, user?: AgencyUser): Promise<void> {
  // The presence of `user` decides the mode: editing needs `users:e`, adding needs `users:c`.
  const actor = requireAgencyRight(shop, user ? 'users:e' : 'users:c')
  if (!user && actor.id === ownerId && !(await ownerHasPassword(shop))) return
  const isOwner = user?.id === ownerId
  // Drawn once for the opened form, not at each save, so a second try after a refusal sends the
  // same id.
  const id = user?.id ?? staffUsers.newId()
  const { name, email, role } = user ?? { name: '', email: '', role: 'Agent' }
  // The later comparison starts from these three fields. The password stays out, because the form
  // always starts with that field blank.
  const before = { name, email, role }
  await openForm({
    title: user ? (isOwner ? 'Edit Owner / Admin' : 'Edit Staff') : 'Add Staff Account',
    subtitle: 'Login email + password (staff app login)',
    icon: 'user',
    width: 480,
    saveLabel: user ? 'Save' : 'Create Account',
    values: { ...before, password: '' },
    // The owner gets no role field, so his role stays equal to `before` and does not get into the
    // changes. `changeAgencyUser` would refuse them if it did.
    fields: ({ values, set }) => (
      <>
        <TextField label="Full Name" isPrivate value={values.name} onChange={(name) => set({ name })} />
        <TextField
          label="Email (login)"
          hint="staff@example.com"
          keys="email"
          isPrivate
          value={values.email}
          onChange={(email) => set({ email })}
        />
        {!isOwner && (
          <Dropdown label="Access Role" choices={roleChoices} value={values.role} onChange={(role) => set({ role })} />
        )}
        <TextField
          label={user ? 'New Password (khali = no change)' : 'Password (min 6)'}
          hidden
          fills="new-password"
          value={values.password}
          onChange={(password) => set({ password })}
        />
      </>
    ),
    save: async ({ name, email, role, password }) => {
      const typed = { name: name.trim(), email: email.trim().toLowerCase(), role }
      // A blank password counts as too short for a new user, but for an existing one it means that
      // the old password stays.
      const isTooShort = (!user || password !== '') && password.length < leastPasswordLength
      const problem = identityProblem(typed) ?? (isTooShort && 'Password kam az kam 6 characters.')
      if (problem) return problem
      // A blank password is passed on as it is and gets no digest, so the spread below adds no
      // `pass` and the stored one is left alone.
      const pass = password && (await makeDigest(password))
      const calls = agencyCalls(shop)
      if (!user) return refusalOf(await calls.addStaffUser(id, { ...typed, pass }))
      const changes = { ...changedValues(before, typed), ...(pass && { pass }) }
      return refusalOf(await calls.changeAgencyUser(id, changes))
    },
  })
}

/**
 * The place of a name here is also the index into a module's flags, so the order has to match
 * `rightLetters`.
 */
const rightNames = ['View', 'Create', 'Edit', 'Delete']

const matrixColumns = (rights: RightsMap, set: (change: RightsMap) => void): Column<PermissionModule>[] => [
  { label: 'Module', cell: (module) => permissionModules[module] },
  ...rightNames.map(
    (name, place): Column<PermissionModule> => ({
      label: name.toUpperCase(),
      width: 58,
      align: 'center',
      // A module without flags shows four clear boxes. A press writes the whole row for the
      // module, with absent flags as false: with four letters, ticking Edit at place 2 gives
      // `[false, false, true, false]`.
      cell: (module) => (
        <Checkbox
          label={`${permissionModules[module]}: ${name}`}
          hideLabel
          checked={rights[module]?.[place] === true}
          onChange={(on) =>
            set({ [module]: rightLetters.map((_, at) => (at === place ? on : rights[module]?.[at] === true)) })
          }
        />
      ),
    }),
  ),
]

/**
 * The Admin text comes first, whatever is ticked. For other roles one ticked box anywhere is
 * enough to drop the warning, and an empty map counts as nothing ticked.
 */
function matrixWarning({ role }: AgencyUser, rights: RightsMap): string | undefined {
  if (role === 'Admin') return 'Admin ko hamesha har cheez ki ijazat hoti hai. Yeh rights role badalne par lagenge.'
  return Object.values(rights).flat().includes(true)
    ? undefined
    : 'Koi box tick na ho to role ke aam rights lagte hain. User ko rokna ho to "Deauthorize" karein.'
}

export async function showAccessForm(shop: ShopController, user: AgencyUser): Promise<void> {
  requireAgencyRight(shop, 'users:e')
  const start = rightsOf(user)
  await openForm<RightsMap>({
    title: `Fine-Tune Access — ${user.name}`,
    subtitle: `${user.role} • View / Create / Edit / Delete`,
    width: 640,
    saveLabel: 'Save Permissions',
    values: start,
    fields: ({ values, set }) => (
      <>
        <DataTable
          label="Permissions"
          dense
          rowHeight={36}
          columns={matrixColumns(values, set)}
          rows={allPermissionModules}
          rowKey={(module) => module}
        />
        {matrixWarning(user, values) && (
          <InfoBox tone="warning" icon="warning">
            {matrixWarning(user, values)}
          </InfoBox>
        )}
      </>
    ),
    save: async (rights) => {
      // The rights may have been saved elsewhere while this form was open. Modules not touched
      // here take their present flags, and those touched here win. If the user is gone, the old
      // copy serves just to make the call, which `savePermissions` then refuses.
      const now = allAgencyUsers(shop).find(({ id }) => id === user.id) ?? user
      const changed = changedValues(start, rights) as RightsMap
      return refusalOf(await agencyCalls(shop).savePermissions(user.id, { ...rightsOf(now), ...changed }))
    },
  })
}
