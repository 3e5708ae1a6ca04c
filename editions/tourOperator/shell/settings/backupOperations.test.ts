/*
 * Checks how backups behave when restored into the same agency, into a fresh one and into one with
 * a different owner login. The helpers take a backup as a plain list of documents and move the
 * test clock by hand, because the outcome depends on which version of a document is later.
 */
import { expect, test } from 'vitest'
import { keptLogins } from '#core/account/keptLogins.ts'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { currentAgencyUser } from '../../access/agencyUser.ts'
import { expenses } from '../../accounts/expenses/expense.ts'
import { accountHeads } from '../../posting/accounts.ts'
import { type TestAgency, testAgency } from '../../testAgency.ts'
import { agencyCollections } from './backupOperations.ts'

const minute = 60_000

function backUp(agency: TestAgency) {
  const docs = agency.tx((tx) => agencyCollections.flatMap((collection) => tx.listDocs(collection)))
  // Moving the clock on after the copy gives every later change a later time than the documents in
  // the backup.
  agency.source.time += minute
  return { count: docs.length, restoreInto: (target: TestAgency) => target.do.restoreAgencyDocs(docs) }
}

const amounts = (agency: TestAgency) => agency.tx((tx) => liveDocs(tx, expenses)).map(({ amount }) => amount)

/** Two expenses and a head; after the first backup one expense is corrected, the other and the head are deleted. */
function history() {
  // The first backup is taken before the changes and the second after them, as backUp runs once
  // more in the return. Both come from one agency, so they hold earlier and later states of the
  // same documents.
  const agency = testAgency()
  const [rent, tea] = [1000, 70].map((amount) => agency.do.saveExpense({ title: 'Kharcha', amount }))
  const head = agency.do.addAccountHead({ head: 'Assets', level: 1, name: 'Deposits', parent: '' })
  agency.do.addStaffUser('usr_sana', { name: 'Sana', email: 'sana@example.com', role: 'Agent', pass: 'digest' })
  const first = backUp(agency)
  agency.do.saveExpense({ title: 'Kharcha', amount: 1500 }, rent)
  agency.do.deleteExpense(tea)
  agency.do.deleteAccountHead(head)
  agency.do.deleteStaffUser('usr_sana')
  return { agency, first, second: backUp(agency) }
}

test('an old backup undoes no correction and no deletion that reached the ledger, and brings no dismissed user back', () => {
  const { agency, first } = history()
  // The restore reports the documents it took, here three fewer than the file holds.
  expect(first.restoreInto(agency)).toBe(first.count - 3)
  expect(amounts(agency)).toEqual([1500])
  // The balances follow the corrected rent of 1500; neither the old 1000 nor the deleted 70 comes
  // back.
  expect(agency.balances()).toEqual({ 1001: -1500, 5001: 1500 })
  expect(agency.tx((tx) => liveDocs(tx, accountHeads))).toHaveLength(1)
  expect(agency.do.logIn('usr_sana', 'digest')).toHaveProperty('refused')
})

test.each([
  ['first', 'second'],
  ['second', 'first'],
] as const)('on a new computer the later backup holds: %s, then %s', (...order) => {
  const backups = history()
  const fresh = testAgency()
  for (const [place, name] of order.entries()) {
    // The clock moves on 10 minutes before the first restore and 11 before the second, so the two
    // never happen at the same moment.
    fresh.source.time += (10 + place) * minute
    backups[name].restoreInto(fresh)
  }
  expect(amounts(fresh)).toEqual([1500])
  expect(fresh.balances()).toEqual({ 1001: -1500, 5001: 1500 })
  // The backups bring a staff login with them, yet the owner must still be the current user after
  // both restores.
  expect(fresh.tx(currentAgencyUser)?.id).toBe('owner')
})

const oldLogin = { admin_pass: 'old', admin_tfa_on: true, admin_tfa_secret: 'lost phone', md_pass: 'old' }

/** The owner's login is one thing: his new password never meets the one-time codes of an older one. */
test.each([
  ['the copy, on a new computer', {}, oldLogin],
  ['the shop, where he has a new password', { admin_pass: 'new' }, { admin_pass: 'new' }],
  ['the shop, where he has only an MD password', { md_pass: 'new' }, { md_pass: 'new' }],
  ['the shop, where he has taken his password away', { admin_pass: '' }, { admin_pass: '' }],
])('after a restore his login is that of %s', (_, here, after) => {
  const [shop, copy] = [testAgency(), testAgency()]
  // Writes the settings document directly, with the same updatedAt of 1 in both agencies, so
  // neither side is newer by its time.
  const write = (agency: TestAgency, data: object) =>
    agency.tx((tx) => tx.putDoc({ collection: 'jd_cfg', uid: 'set_main', data: { ...data }, updatedAt: 1 }))
  // Drops uid and updatedAt, leaving the settings themselves to compare.
  function written(agency: TestAgency) {
    const { uid: _, updatedAt: __, ...data } = agency.tx((tx) => tx.getDoc('jd_cfg', 'set_main')!.data)
    return data
  }
  write(shop, { city: 'Multan', ...here })
  write(copy, { city: 'Lahore', ...oldLogin })
  // Has to run before the restore, since it captures the login as the shop has it now. The
  // function it returns is applied to the copy further down.
  const kept = shop.tx(keptLogins)
  backUp(copy).restoreInto(shop)
  copy.tx(kept)
  // Both agencies must end with the city of the copy and the same login. With a new admin_pass in
  // the shop, for instance, none of the old one-time code fields may remain beside it.
  for (const agency of [shop, copy]) expect(written(agency)).toEqual({ city: 'Lahore', ...after })
})

test('restoring what is already there writes nothing', () => {
  const { agency, second } = history()
  const before = agency.tx((tx) => tx.listDocs('jd_log'))
  // Documents that are already there still count as restored, so the number is the full count
  // although the log stays the same.
  expect(second.restoreInto(agency)).toBe(second.count)
  expect(agency.tx((tx) => tx.listDocs('jd_log'))).toEqual(before)
})
