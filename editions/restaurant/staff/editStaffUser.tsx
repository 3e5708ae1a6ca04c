/*
 * Runs the form that adds, edits and deletes a staff user, with the checks that come before the
 * operations. Adding first makes sure that the owner has a PIN, then opens the form under a new
 * id; editing opens the same form with the stored user. On saving, the PIN is checked and turned
 * into a digest. A new user is sent whole, an existing one as changes only.
 */
import { makeDigest, matchesDigest } from '#core/account/digest.ts'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { RightsBoxes } from '#editions/shared/staff/users.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { restaurantCalls } from '../calls.ts'
import { notDeleted } from '../forms.ts'
import { restaurantSettingsOf, withOthers } from '../settings/settings.ts'
import { ownerHasPin } from './changeAdminPin.tsx'
import { ownUserStays } from './operations.ts'
import {
  currentStaffUser,
  defaultPermissions,
  isPin,
  type StaffRole,
  type StoredUser,
  staffPermissions,
  staffRoles,
  staffUsers,
} from './staffUser.ts'

/**
 * `pin` has two meanings over time: the typed digits while the form is open, and the digest in the
 * values that are sent.
 */
type UserValues = Pick<StoredUser, 'name' | 'phone' | 'role' | 'pin' | 'permissions' | 'active' | 'station'>

/**
 * `Object.entries` gives its keys as plain strings, hence the cast. The order of `staffRoles`
 * carries over to the role chips and to the groups on the users screen.
 */
export const roleChoices = Object.entries(staffRoles).map(([value, { label, icon }]) => ({
  value: value as StaffRole,
  label,
  icon,
}))

/**
 * The operation refuses a user while no digest stands for the owner, so the owner's PIN is asked
 * for before anything is typed into the user form.
 */
export async function addStaffUser(shop: ShopController): Promise<void> {
  if (await ownerHasPin(shop)) await openUserForm(shop, staffUsers.newId())
}

export const editStaffUser = (shop: ShopController, user: StoredUser): Promise<unknown> =>
  openUserForm(shop, user.uid, user)

function openUserForm(shop: ShopController, uid: string, user?: StoredUser): Promise<unknown> {
  // A new user starts as an active cashier, and so with the cashier's usual permissions:
  // `reprint`, `qr_orders` and `riders`.
  const { name = '', phone = '', role = 'cashier', active = true, station = '' } = user ?? {}
  // The PIN starts blank even for an existing user, since only its digest is stored. These values
  // are also the base against which the changes are worked out on saving.
  const start: UserValues = {
    name,
    phone,
    role,
    pin: '',
    permissions: user?.permissions ?? defaultPermissions(role),
    active,
    station,
  }
  const stations = withOthers(restaurantSettingsOf(shop).stations, [station])
  return openForm({
    title: user ? 'User edit' : 'Naya user',
    icon: 'staff',
    width: 460,
    values: start,
    fields: (form) => <UserFields {...form} hasPin={!!user?.pin} stations={stations} />,
    otherSave: user && { label: 'Delete', save: () => deleteUser(shop, user) },
    save: async (values) => {
      const pin = values.pin.trim()
      // The PIN is tested only once there is a name, as it may have to be tried against every
      // other user's digest.
      const problem = values.name.trim() ? await pinProblem(shop, uid, pin, !user) : 'Naam likhein'
      if (problem) return problem
      // A blank PIN stays blank instead of becoming a digest. The station is cleared for roles
      // other than kitchen, so a user who moves from kitchen to rider does not keep his old one.
      const stored: UserValues = {
        ...values,
        name: values.name.trim(),
        phone: values.phone.trim(),
        pin: pin && (await makeDigest(pin)),
        station: values.role === 'kitchen' ? values.station : '',
      }
      // A PIN left blank equals the starting value, so it is no change and the stored digest
      // stays. Permissions are compared key by key, because the operation merges them: a
      // permission changed on another device meanwhile is not overwritten unless it was changed
      // here too.
      const changes = {
        ...changedValues(start, stored),
        permissions: changedValues(start.permissions, stored.permissions) as UserValues['permissions'],
      }
      const calls = restaurantCalls(shop)
      accepted(await (user ? calls.changeStaffUser(uid, changes) : calls.addStaffUser(uid, stored)))
      return void notice('User save ho gaya')
    },
  })
}

async function pinProblem(shop: ShopController, uid: string, pin: string, isNew: boolean): Promise<string | undefined> {
  // Blank is fine for an existing user, who then keeps his PIN; a new user must get one.
  if (!pin) return isNew ? 'PIN likhein' : undefined
  if (!isPin(pin)) return 'PIN 4 se 6 digits ka ho'
  // The user himself is left out, so he may type his present PIN again. Inactive users stay in, so
  // their PINs remain taken.
  const others = shop.docs.of(staffUsers).rows.filter((other) => other.uid !== uid)
  // The digests are salted, so equal PINs cannot be found by comparing digests. The typed PIN is
  // tested against each user's digest instead.
  const matches = await Promise.all(others.map((other) => matchesDigest(pin, other.pin)))
  return matches.includes(true) ? 'Yeh PIN kisi aur user ka hai, doosra PIN rakhein' : undefined
}

async function deleteUser(shop: ShopController, user: StoredUser): Promise<string | undefined> {
  // The operation refuses this as well; asking here first spares the user a confirmation that
  // could lead nowhere.
  if (currentStaffUser(shop)?.id === user.uid) return ownUserStays
  if (!(await confirmDelete({ title: `${user.name} delete?`, text: 'Yeh user login nahi kar sake ga' })))
    return notDeleted
  return refusalOf(await restaurantCalls(shop).deleteStaffUser(user.uid))
}

function UserFields({
  values,
  set,
  hasPin,
  stations,
}: FormState<UserValues> & { hasPin: boolean; stations: string[] }) {
  const { role, permissions } = values
  // Picking another role replaces the ticks with that role's usual ones. Picking the present role
  // again does nothing, so ticks set by hand survive.
  const choose = (next: StaffRole) => {
    const usual = defaultPermissions(next)
    // Every key is written out, with false for those the role lacks. Saving merges the permissions
    // over the stored ones, so a key simply left out would keep its old true. From cashier to
    // kitchen all of them become false.
    set({ role: next, permissions: Object.fromEntries(staffPermissions.map(({ key }) => [key, usual[key] === true])) })
  }
  return (
    <>
      <TextField label="Naam" value={values.name} onChange={(name) => set({ name })} />
      <TextField label="Phone" keys="tel" value={values.phone} onChange={(phone) => set({ phone })} />
      <TextField
        label={hasPin ? 'Naya PIN (khali = purana rahe)' : 'PIN (4-6 digits)'}
        hidden
        keys="numeric"
        value={values.pin}
        onChange={(pin) => set({ pin })}
      />
      <Chips
        label="Role"
        form="solid"
        choices={roleChoices}
        value={role}
        onChange={(next) => next !== role && choose(next)}
      />
      {role === 'kitchen' && (
        <Dropdown
          label="Station"
          choices={[{ value: '', label: 'Sab stations' }, ...textChoices(stations)]}
          value={values.station}
          onChange={(station) => set({ station })}
        />
      )}
      {role === 'owner' && (
        <InfoBox>Owner sab kuch kar sakta hai, aur us ka PIN Admin PIN ki jagah bhi chalta hai.</InfoBox>
      )}
      {(role === 'cashier' || role === 'kitchen') && (
        <RightsBoxes
          rights={staffPermissions}
          has={(key) => permissions[key] === true}
          onChange={(key, on) => set({ permissions: { ...permissions, [key]: on } })}
        />
      )}
      <Switch
        label="Active"
        detail="Band user login nahi kar sakta"
        on={values.active}
        onChange={(active) => set({ active })}
      />
    </>
  )
}
