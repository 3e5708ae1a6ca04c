import { expect, test } from 'vitest'
import { emptyShop } from '#core/account/ownership.ts'
import { docFamily } from '#core/database/documents/docFamily.ts'
import { changeDoc, createDoc, removeDoc } from '#core/database/documents/familyDocs.ts'
import { flag, list, text } from '#core/database/field.ts'
import { defineData } from '#core/database/operations.ts'
import type { Tx } from '#core/database/Tx.ts'
import { testShop } from '#core/database/testShop.ts'
import { firstPullDueKey } from '#core/sync/syncKeys.ts'
import * as session from './staff.ts'

const users = docFamily('zv_cfg', 'usr_', { name: text(), active: flag(true), rights: list(text()) })
const staff: session.Staff<session.StaffMember & { rights: string[] }, string> = {
  owner: () => ({ id: session.ownerId, name: 'Malik', active: true, rights: [] }),
  users: (read) => read.all(users).map((user) => ({ ...user, id: user.uid })),
  isOwner: ({ id }) => id === session.ownerId,
  can: ({ rights }, right) => rights.includes(right),
}
const { signedOut, noRight, ownerOnly } = session.romanUrduTexts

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
  shop.tx((tx) => tx.setPreference(firstPullDueKey, false))
  expect(shop.tx((tx) => session.requireOwner(tx, staff).name)).toBe('Malik')
})
