/*
 * Holds the writes around a user's own login, together with the removal of log entries and the md
 * password. Those on the login make their change and add an activity in the same transaction, so a
 * refusal leaves neither behind. Both ways of ending two-step login run through `switchTwoStepOff`
 * after checks of their own.
 */
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { closeSession, openSession } from '#editions/shared/staff/staff.ts'
import { agencyStaff, agencyStaffUsers, allAgencyUsers, requireAgencyUser } from '../access/agencyUser.ts'
import { agencySettings } from '../access/settings.ts'
import { activities } from '../posting/activity.ts'
import { addActivity, openBatch, softDelete, writeSettings } from '../posting/batch.ts'
import { storeUser, twoStepOff } from './users/userOperations.ts'

// Passwords and codes are checked on the page, where the browser's cryptography can be awaited. An operation gets the
// digest that was `checked`, and refuses when another one has been stored meanwhile.

export const leastPasswordLength = 6
export const wrongLogin = 'Email ya password ghalat hai.'
export const wrongOldPassword = 'Purana password ghalat hai.'
export const wrongRecoveryCode = 'Recovery code ghalat hai.'

/**
 * An unknown id, an inactive user and a digest replaced since the page checked it all get the same
 * text. `refuse` throws, so no session is opened without a user.
 */
function logIn(tx: Tx, id: string, checked: string): void {
  const user = allAgencyUsers(tx).find((user) => user.id === id && user.active && user.pass === checked)
  const { email } = openSession(tx, agencyStaff, user?.id ?? refuse(wrongLogin))
  addActivity(openBatch(tx, 'login'), 'login', email)
}

/** An owner without staff has nobody to make way for, and stays in. */
function logOut(tx: Tx): void {
  // The entry comes before the session is closed, because its email is taken from the user who is
  // logged in.
  addActivity(openBatch(tx, 'login'), 'logout', requireAgencyUser(tx).email)
  if (agencyStaffUsers(tx).length > 0) closeSession(tx)
}

function changeOwnPassword(tx: Tx, checked: string, pass: string): void {
  const [batch, user] = [openBatch(tx, 'login'), requireAgencyUser(tx)]
  // If the page checked digest A and B has been stored meanwhile, the change is refused instead of
  // overwriting B.
  if (user.pass !== checked) refuse(wrongOldPassword)
  storeUser(batch, user, { pass })
  addActivity(batch, 'password_change', user.name)
}

function enableTwoStep(tx: Tx, tfa_secret: string, tfa_rc: string): void {
  const [batch, user] = [openBatch(tx, 'login'), requireAgencyUser(tx)]
  // Both are needed to count as on: a user with the flag but no secret can still set it up.
  if (user.tfa_on && user.tfa_secret) refuse('2FA pehle se ON hai.')
  storeUser(batch, user, { tfa_on: true, tfa_secret, tfa_rc })
  addActivity(batch, '2fa_on', user.name)
}

/**
 * Makes no check itself; its callers must have done so.
 */
function switchTwoStepOff(tx: Tx): void {
  const [batch, user] = [openBatch(tx, 'login'), requireAgencyUser(tx)]
  storeUser(batch, user, twoStepOff)
  addActivity(batch, '2fa_off', user.name)
}

function disableTwoStep(tx: Tx): void {
  if (storedSettings(tx, agencySettings).tfa_global)
    refuse('Global 2FA ON hai — pehle Users & Admin se Global 2FA band karein.')
  switchTwoStepOff(tx)
}

/** Works once: the code goes with the secret. */
function recoverTwoStep(tx: Tx, checked: string): void {
  // An empty digest is turned away first, as it would equal the empty code of a user who has none.
  if (checked === '' || requireAgencyUser(tx).tfa_rc !== checked) refuse(wrongRecoveryCode)
  switchTwoStepOff(tx)
}

/** An empty digest removes the password. */
const setMdPassword = (tx: Tx, md_pass: string): void => writeSettings(openBatch(tx, 'owner'), { md_pass })

/**
 * Only writes the log; the lock itself is a preference of the device.
 */
function logLockSwitch(tx: Tx, on: boolean): void {
  const batch = openBatch(tx, 'login')
  addActivity(batch, on ? 'biometric_on' : 'biometric_off', batch.user)
}

const deleteActivityEntry = (tx: Tx, id: string): void => void softDelete(openBatch(tx, 'owner'), activities, id)

/**
 * The names are the calls that pages make, and the table in `roads.test.ts` must list each of
 * them.
 */
export const loginOperations = {
  writes: {
    logIn,
    logOut,
    changeOwnPassword,
    enableTwoStep,
    disableTwoStep,
    recoverTwoStep,
    setMdPassword,
    logLockSwitch,
    deleteActivityEntry,
  },
}
