/*
 * Checks who counts as at work on a device and what a refused user is told, against a shop made by
 * testShop. Documents are written in one transaction and the session rules asked in a later one,
 * so each check reads what was stored before. The clerk's session stays stored while his document,
 * the account or pulled data changes around it.
 */
import { expect, test } from 'vitest'
import { emptyShop } from '#core/account/ownership.ts'
import { docFamily } from '#core/database/documents/docFamily.ts'
import { upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, removeDoc } from '#core/database/documents/familyDocs.ts'
import { flag, list, text } from '#core/database/field.ts'
import { defineData } from '#core/database/operations.ts'
import type { Tx } from '#core/database/Tx.ts'
import { testShop } from '#core/database/testShop.ts'
import { applyPulled } from '#core/sync/pull/syncPull.ts'
import { firstPullDueKey } from '#core/sync/syncKeys.ts'
import * as session from './staff.ts'

const users = docFamily('zv_cfg', 'usr_', { name: text(), active: flag(true), rights: list(text()) })
/**
 * currentUser compares the stored session id with `id`, so the uid of each document is copied
 * there. `can` sees no owners, since hasRight asks isOwner first.
 */
const staff: session.Staff<session.StaffMember & { rights: string[] }, string> = {
  owner: () => ({ id: session.ownerId, name: 'Malik', active: true, rights: [] }),
  users: (read) => read.all(users).map((user) => ({ ...user, id: user.uid })),
  isOwner: ({ id }) => id === session.ownerId,
  can: ({ rights }, right) => rights.includes(right),
}
const { signedOut, noRight, ownerOnly } = session.romanUrduTexts

/**
 * The order matters: openSession ends in requireUser, which refuses an id that has no active user.
 * `active` isn't given here, so the family's default of true lets Ali in.
 */
function shopWithClerk() {
  const shop = testShop(defineData({ name: 'test', operations: [], families: [users] }))
  shop.tx((tx) => createDoc(tx, users, { name: 'Ali', rights: ['sell'] }, 'usr_ali'))
  shop.tx((tx) => session.openSession(tx, staff, 'usr_ali'))
  return shop
}

test('a clerk has his rights and no others', () => {
  const shop = shopWithClerk()
  expect(shop.tx((tx) => session.requireRight(tx, staff, 'sell').name)).toBe('Ali')
  expect(shop.tx((tx) => session.requireRight(tx, staff, 'delete'))).toEqual({ refused: noRight })
  expect(shop.tx((tx) => session.requireOwner(tx, staff))).toEqual({ refused: ownerOnly })
})

// A session id that matches no active user gives nobody, even when the list of users is empty.
// Falling back to the owner there would hand a deleted clerk every right.
test.each<[string, (tx: Tx) => unknown]>([
  ['logs out', session.closeSession],
  ['logs out and is then deleted', (tx) => [session.closeSession(tx), removeDoc(tx, users, 'usr_ali')]],
  ['signs out of the account, whose staff has not come back yet', emptyShop],
  ['is switched off', (tx) => changeDoc(tx, users, 'usr_ali', { active: false })],
  ['is deleted, as the last user', (tx) => removeDoc(tx, users, 'usr_ali')],
])('a clerk who %s is out, and is not the owner', (_, change) => {
  const shop = shopWithClerk()
  shop.tx(change)
  expect(shop.tx((tx) => session.requireRight(tx, staff, 'sell'))).toEqual({ refused: signedOut })
})

test('a session ends with the account, and a shop without staff belongs to its owner', () => {
  const shop = shopWithClerk()
  shop.tx(emptyShop)
  // With no users left, this preference decides: while it is true the staff counts as unknown and
  // nobody is at work; once false, the shop has no staff and currentUser answers the owner.
  shop.tx((tx) => tx.setPreference(firstPullDueKey, false))
  expect(shop.tx((tx) => session.requireOwner(tx, staff).name)).toBe('Malik')
})

test.each([
  { who: 'clerk', change: 'password', is: 'out', at: 'usr_ali', before: { pass: 'old' }, pulled: { pass: 'new' } },
  { who: 'clerk', change: 'name', is: 'at work', at: 'usr_ali', before: { pass: 'old' }, pulled: { pass: 'old' } },
  { who: 'owner', change: 'first password', is: 'out', at: 'set_main', before: {}, pulled: { adminPass: 'new' } },
  {
    who: 'owner',
    change: 'clerk’s password',
    is: 'at work',
    at: 'usr_ali',
    before: { pass: 'old' },
    pulled: { pass: 'new' },
  },
])('a $who is $is once another device has changed the $change', ({ who, is, at, before, pulled }) => {
  const shop = shopWithClerk()
  const collection = 'zv_cfg'
  shop.tx((tx) => upsertDoc(tx, { collection, uid: at, data: before }))
  // Opened after the old password is stored, so that only the pull can end the session.
  shop.tx((tx) => session.openSession(tx, staff, who === 'owner' ? session.ownerId : 'usr_ali'))
  shop.tx((tx) => tx.query('DELETE FROM pending_sync'))
  // The name is new in each row, so the row with `old` on both sides shows that a changed name
  // alone ends no session.
  const data = { name: 'Ali Raza', ...pulled }
  shop.tx((tx) => applyPulled(tx, 'account', collection, [{ id: at, rev: 1, data }], 1))
  expect(shop.tx((tx) => session.currentUser(tx, staff)) ? 'at work' : 'out').toBe(is)
})
