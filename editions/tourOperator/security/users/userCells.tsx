/*
 * Draws the parts of a user's row and turns what is pressed or chosen there into calls of the user
 * actions. The parts get just the user and keep no state, except LimitField, which holds a number
 * while it is typed. What can be changed depends on the rights of the user at work and on whether
 * the row is the owner's, who cannot be given another role, suspended or deleted here. The fields
 * show stored values, so a new choice appears once it has been stored.
 */
import { useState } from 'react'
import { useShopController } from '#core/shop/useShop.ts'
import { ownerId } from '#editions/shared/staff/staff.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { numberFieldText, numberIn, numberProblem } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { AgencyUser } from '../../access/agencyUser.ts'
import { RowActions } from '../../access/listParts.tsx'
import { useAccess } from '../../access/useAccess.ts'
import { changeUser, deleteUser, resetTwoStep, suspendUser } from './userActions.ts'
import { roleChoices, showAccessForm, showUserForm } from './userForms.tsx'

// The four parts of a user's row, which a phone shows one under the other.

interface Props {
  user: AgencyUser
}

export function Personnel({ user }: Props) {
  const isOwner = user.id === ownerId
  return (
    <Stack row align="center">
      <Avatar name={user.name} size={44} square marked={isOwner} tone={user.active ? 'kind' : 'neutral'} />
      <Stack gap={4} grow>
        <TwoLineText title={user.name} sub={user.email} />
        <Stack row>
          <Pill icon="lock" tone={user.tfa_on ? 'success' : 'neutral'}>
            {user.tfa_on ? '2FA ACTIVE' : '2FA OFF'}
          </Pill>
        </Stack>
        {isOwner && <Text size="label">OWNER • TALLIVO ACCOUNT</Text>}
      </Stack>
    </Stack>
  )
}

/**
 * The first entry is the choice of no branch, which Clearance labels as such.
 */
const branches = ['', 'Head Office', 'Karachi', 'Lahore', 'Islamabad', 'Peshawar', 'Multan', 'Makkah', 'Madinah']

export function Clearance({ user }: Props) {
  const shop = useShopController()
  const isOwner = user.id === ownerId
  // Shared by all the fields of this part, so they are disabled together without users:e. The
  // const assertion keeps 'small' a literal type, as LimitProps asks for.
  const look = { size: 'small', disabled: !useAccess().can('users:e') } as const
  // The user's own branch is added so that a stored value outside the list can still be shown. The
  // Set drops it when it is there already: Lahore leaves nine choices, Quetta would make ten.
  const branchChoices = [...new Set([...branches, user.branch])].map((value) => ({
    value,
    label: value || 'Global / No Branch',
  }))
  // The owner gets a fixed text instead of the role list, and no access form. His branch and
  // limits can be changed like anyone's.
  return (
    <Stack gap={8}>
      <Panes gap={8} stackBelow={400}>
        {isOwner ? (
          <TwoLineText title="Access Role" sub="Admin (Full Access) • Owner" wrapsSub />
        ) : (
          <Dropdown
            {...look}
            label="Access Role"
            choices={roleChoices}
            value={user.role}
            onChange={(role) => changeUser(shop, user, { role })}
          />
        )}
        <Dropdown
          {...look}
          label="Branch Office"
          choices={branchChoices}
          value={user.branch}
          onChange={(branch) => changeUser(shop, user, { branch })}
        />
      </Panes>
      <Grid columns={[2, 2]} gap={8}>
        <LimitField {...look} user={user} field="credit_limit" label="Credit Limit (Rs.)" />
        <LimitField {...look} user={user} field="balance" label="Balance (Rs.)" />
      </Grid>
      {!isOwner && !look.disabled && (
        <Stack row>
          <Button kind="link" size="small" label="FINE-TUNE ACCESS" onPress={() => showAccessForm(shop, user)} />
        </Stack>
      )}
    </Stack>
  )
}

interface LimitProps extends Props {
  /**
   * Names the user's own field: it is read for display and is also the key of the change that is
   * sent.
   */
  field: 'credit_limit' | 'balance'
  label: string
  size: 'small'
  disabled: boolean
}

/** Stores its number when it is left. */
function LimitField({ user, field, ...look }: LimitProps) {
  const shop = useShopController()
  // Undefined means that nothing is being typed and the stored number is shown. An emptied field
  // is a different state, which has to stay empty until it is left.
  const [typed, setTyped] = useState<string>()
  async function store() {
    // Passing through the field without typing writes nothing.
    if (typed === undefined) return
    const problem = numberProblem(typed)
    if (problem) notice(problem, true)
    else await changeUser(shop, user, { [field]: numberIn(typed) })
    // Cleared after the write, or the old number would show again while the change is still on its
    // way. After a problem the field falls back to the stored number.
    setTyped(undefined)
  }
  const value = typed ?? numberFieldText(user[field])
  return (
    <NumberField
      {...look}
      hint="0"
      allowNegative={field === 'balance'}
      value={value}
      onChange={setTyped}
      onLeave={store}
    />
  )
}

export function SecurityStatus({ user }: Props) {
  // Looked at before two-step login, so a suspended user who has it is shown as Suspended and not
  // as Protected.
  if (!user.active)
    return (
      <Pill tone="danger" capitals>
        Suspended
      </Pill>
    )
  return (
    <Pill tone={user.tfa_on ? 'success' : 'info'} capitals>
      {user.tfa_on ? 'Protected' : 'Active'}
    </Pill>
  )
}

export function Protocol({ user }: Props) {
  const shop = useShopController()
  const { can } = useAccess()
  const isStaff = user.id !== ownerId
  const mayEdit = can('users:e')
  // user.active decides between Deauthorize and Authorize, so the two are never shown together.
  // Deauthorize and Delete are kept from the owner's row. Deleting needs users:d, and the rest
  // needs users:e, so a user may have one without the other.
  return (
    <Stack row wrap gap={4} justify="center">
      {mayEdit && isStaff && user.active && (
        <Button size="small" kind="danger" label="Deauthorize" onPress={() => suspendUser(shop, user)} />
      )}
      {mayEdit && !user.active && (
        <Button
          size="small"
          kind="primary"
          label="Authorize"
          onPress={() => changeUser(shop, user, { banned: false })}
        />
      )}
      {mayEdit && <Button size="small" icon="refresh" label="Reset 2FA" onPress={() => resetTwoStep(shop, user)} />}
      <RowActions
        actions={[
          mayEdit && { label: 'Edit name / email / password', icon: 'edit', run: () => showUserForm(shop, user) },
          can('users:d') && isStaff && { label: 'Delete user', icon: 'delete', run: () => deleteUser(shop, user) },
        ]}
      />
    </Stack>
  )
}
