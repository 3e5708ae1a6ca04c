/*
 * Drives the account operations of a test agency without a screen, and checks who counts as being
 * at work, what a right allows, which changes to users are refused and how two-step login goes on
 * and off. Each case starts from its own office(), so no case depends on another. Operations go
 * through agency.do, which answers a refusal as a value instead of throwing, and the outcome is
 * read back with agency.tx. The session is part of that state, so a case has to log the staff user
 * in before it can show what he may do.
 */
import { describe, expect, test } from 'vitest'
import { staffSessionKey } from '#core/account/staffSession.ts'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { agencyOwnerUser, allAgencyUsers, currentAgencyUser, hasAgencyRight, staffUsers } from '../access/agencyUser.ts'
import type { AgencyRight, AgencyRole } from '../access/rights.ts'
import { agencySettings } from '../access/settings.ts'
import { activities } from '../posting/activity.ts'
import { testAgency } from '../testAgency.ts'

/** The owner, with a password, and one staff user. The owner is at work. */
function office(role: AgencyRole = 'Agent') {
  const agency = testAgency()
  agency.do.changeAgencyUser('owner', { name: 'Rehmat', email: 'rehmat@example.com', pass: 'owner digest' })
  // The spaces and capitals matter: the first test expects the name and e-mail to be stored
  // trimmed, the e-mail in lower case.
  agency.do.addStaffUser('usr_sana', { name: ' Sana ', email: 'Sana@Example.com ', role, pass: 'digest' })
  return {
    ...agency,
    atWork: () => agency.tx(currentAgencyUser),
    // Looks the user up afresh at each call, so an assertion sees the state after the last
    // operation.
    sana: () => agency.tx(allAgencyUsers).find(({ id }) => id === 'usr_sana'),
    // logIn takes the stored digest, not a typed password; the typed one is checked earlier, in
    // checkLogin.
    logInSana: () => agency.do.logIn('usr_sana', 'digest'),
    actions: () => agency.tx((tx) => liveDocs(tx, activities)).map(({ action }) => action),
  }
}

const refused = { refused: expect.any(String) }

describe('who is at work', () => {
  test('the owner stays in after adding the first staff user, and is out after a logout', () => {
    const agency = office()
    expect(agency.sana()).toMatchObject({ name: 'Sana', email: 'sana@example.com' })
    expect(agency.atWork()?.id).toBe('owner')
    agency.do.logOut()
    expect(agency.atWork()).toBeUndefined()
    expect(agency.do.logIn('owner', '')).toEqual(refused)
    // A digest that differs from the stored one is refused, so a user read before a password
    // change cannot open a session with it.
    expect(agency.do.logIn('usr_sana', 'an older digest')).toEqual(refused)
    agency.logInSana()
    // The newest entry comes first, and the login came after the logout.
    expect(agency.actions().slice(0, 2)).toEqual(['login', 'logout'])
  })

  // Once he is banned or deleted, no active staff is left. That must not count as having no staff,
  // or the loss of one account would hand over the owner's rights.
  test.each([{ banned: true }, { deleted: true }])('the only staff user does not become the owner by %o', (change) => {
    const agency = office()
    agency.logInSana()
    agency.do.upsertDoc({ collection: 'jd_cfg', uid: 'usr_sana', data: change })
    expect(agency.atWork()).toBeUndefined()
    expect(agency.logInSana()).toEqual(refused)
    expect(agency.do.logOut()).toEqual(refused)
    // The session key still names him: he is shut out because his account no longer counts, not
    // because the session was cleared.
    expect(agency.tx((tx) => tx.getPreference(staffSessionKey))).toBe('usr_sana')
  })

  test('nobody is the owner after a sign-out, while the staff has not come back from the server', () => {
    const agency = office()
    // An empty staff list must not be read as an agency without staff here, since the list may
    // simply not have arrived yet.
    agency.do.emptyShop()
    expect(agency.atWork()).toBeUndefined()
  })
})

describe('rights', () => {
  // Four flags are the rights v, c, e and d in that order, so [true, false, false, true] gives
  // ledger:d. An Admin keeps users:d although his perms name only tickets, perms for the ledger do
  // not open tickets, and a value that is no list, such as 'all', gives nothing.
  test.each<[string, object, AgencyRight, boolean]>([
    ['Admin', { tickets: [false] }, 'users:d', true],
    ['Ticketing', {}, 'tickets:e', true],
    ['Ticketing', {}, 'tickets:d', false],
    ['Ticketing', {}, 'ledger:v', false],
    ['Branch Manager', {}, 'users:v', false],
    ['Supervisor', {}, 'groups:c', true],
    ['Agent', { ledger: [true, false, false, true] }, 'ledger:d', true],
    ['Agent', { ledger: [true, false, false, true] }, 'tickets:v', false],
    ['Agent', { ledger: 'all' }, 'ledger:v', false],
  ])('%s with %o asking for %s: %s', (role, perms, right, isAllowed) => {
    const agency = office()
    // Written straight to the collection, so that hasAgencyRight is tested against perms as they
    // may be stored, malformed ones included.
    agency.do.upsertDoc({ collection: 'jd_cfg', uid: 'usr_sana', data: { role, perms } })
    agency.logInSana()
    expect(agency.tx((tx) => hasAgencyRight(tx, right))).toBe(isAllowed)
  })

  test('a user who may only see and add users has no way to more', () => {
    const agency = office('Branch Manager')
    // The owner is still at work at this point, so the rights are given in his name.
    agency.do.savePermissions('usr_sana', {
      users: [true, true, false, false],
      settings: [true, true, true, true],
      coa: [false],
    })
    // coa does not come back, as its only flag is false.
    expect(Object.keys(agency.sana()!.perms)).toEqual(['users', 'settings'])
    agency.logInSana()
    // The whole collection is compared afterwards, since a refusal alone would not show that
    // nothing was written.
    const before = agency.tx((tx) => tx.listDocs('jd_cfg'))
    // These are the ways past his rights: making a new Admin although he may add users, raising
    // his own role or flags, taking over the owner's password, changing settings although he holds
    // all four flags for them, weakening two-step login, deleting, and restoring his own document
    // with another role.
    const answers = [
      agency.do.addStaffUser('usr_new', { name: 'Me', email: 'me@example.com', role: 'Admin', pass: 'x' }),
      agency.do.changeAgencyUser('usr_sana', { role: 'Admin' }),
      agency.do.changeAgencyUser('owner', { pass: 'mine' }),
      agency.do.savePermissions('usr_sana', { users: [true, true, true, true] }),
      agency.do.saveSettings({ features: { tk_md: false } }),
      agency.do.setMdPassword(''),
      agency.do.resetTwoStep('owner'),
      agency.do.resetAllTwoStep(),
      agency.do.setGlobalTwoStep(false),
      agency.do.deleteStaffUser('usr_sana'),
      agency.do.deleteActivityEntry(activities.newId()),
      agency.do.restoreAgencyDocs([staffUsers.write({ role: 'Admin' }, 'usr_sana') as never]),
    ]
    expect(answers).toEqual(answers.map(() => refused))
    expect(agency.tx((tx) => tx.listDocs('jd_cfg'))).toEqual(before)
  })
})

describe('users', () => {
  // The third column is the refusal, and undefined means that the change goes through. E-mails are
  // compared without regard to capitals, and a user's own e-mail does not count as taken, so the
  // owner may give his again.
  test.each([
    ['usr_sana', { email: 'REHMAT@example.com' }, 'Yeh email pehle se maujood hai.'],
    ['owner', { email: 'sana@example.com' }, 'Yeh email pehle se maujood hai.'],
    ['owner', { email: 'rehmat@example.com' }, undefined],
    ['usr_sana', { email: 'admin' }, 'Name aur sahi email zaroori hain.'],
    ['usr_sana', { name: ' ' }, 'Name aur sahi email zaroori hain.'],
    ['owner', { banned: true }, 'Owner hamesha Admin rehta hai.'],
  ])('changing %s to %o: %s', (id, changes, refusal) => {
    // For an allowed change the && gives undefined, so the same line also checks that success
    // answers undefined.
    expect(office().do.changeAgencyUser(id, changes)).toEqual(refusal && expect.objectContaining({ refused: refusal }))
  })

  test('a double press adds one user', () => {
    const agency = office()
    // office() has added this id already, so this is the second press.
    agency.do.addStaffUser('usr_sana', { name: 'Sana', email: 'sana@example.com', role: 'Agent', pass: 'digest' })
    expect(agency.actions().filter((action) => action === 'user_add')).toHaveLength(1)
  })
})

describe('two-step login', () => {
  const off = { tfa_on: false, tfa_secret: '', tfa_rc: '' }

  test('while it is due for all, only the recovery code switches it off, and only once', () => {
    const agency = office()
    agency.do.setGlobalTwoStep(true)
    agency.logInSana()
    agency.do.enableTwoStep('SECRET', 'recovery digest')
    // A secret in force cannot be replaced, or anyone at an open session could bind a phone of his
    // own.
    expect(agency.do.enableTwoStep('OTHER', 'x')).toEqual(refused)
    expect(agency.do.disableTwoStep()).toEqual(refused)
    expect(agency.do.recoverTwoStep('another')).toEqual(refused)
    agency.do.recoverTwoStep('recovery digest')
    expect(agency.sana()).toMatchObject(off)
    // The recovery code went together with the secret, so it cannot be used again.
    expect(agency.do.recoverTwoStep('recovery digest')).toEqual(refused)
  })

  test('resetting all clears the owner, the staff and the global switch', () => {
    // He has to be an Admin, because he is the one at work when resetAllTwoStep is called.
    const agency = office('Admin')
    agency.do.setGlobalTwoStep(true)
    // enableTwoStep takes no user id and acts on the user at work: the owner here, the staff user
    // after logInSana below.
    agency.do.enableTwoStep('SECRET', 'a')
    expect(agency.tx(agencyOwnerUser).tfa_secret).toBe('SECRET')
    agency.logInSana()
    agency.do.enableTwoStep('OTHER', 'b')
    agency.do.resetAllTwoStep()
    expect(agency.tx(allAgencyUsers)).toMatchObject([off, off])
    expect(agency.tx((tx) => storedSettings(tx, agencySettings).tfa_global)).toBe(false)
  })
})
