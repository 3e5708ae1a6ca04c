import { expect, test } from 'vitest'
import { savedMeanwhile } from '#core/database/documents/savedMeanwhile.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { exportBackup, restoreDatabase } from '#core/shop/backup/backup.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { readBackupFile, withoutLogins } from '#editions/shared/backup/backupDocs.ts'
import type { sharedData } from '#editions/shared/data.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { accessOf, agencyCalls } from '#editions/ticketAgency/agency.ts'
import { ledgerOf } from '#editions/ticketAgency/ledger/AgencyLedger.ts'
import { agencyProfile } from '#editions/ticketAgency/settings/profile.ts'
import { agencyUsers } from '#editions/ticketAgency/staff/agencyUser.ts'
import { passengersOf, tickets } from '#editions/ticketAgency/tickets/ticket.ts'
import { newAccount } from '../threeDevices.ts'
import { noRefund } from './testAgency.ts'

async function twoDevices() {
  const [office, counter] = await newAccount('airvane')
  const exchange = async () => {
    for (const shop of [office, counter, office]) await syncNow(shop)
  }
  return { office, counter, exchange }
}

test('a device that has just signed in is the MD only once all data has come, and no staff with it', async () => {
  const { office, counter, exchange } = await twoDevices()
  expect([accessOf(office).isMd, accessOf(counter).isMd]).toEqual([true, false])
  await exchange()
  expect(accessOf(counter).isMd).toBe(true)
})

const bilal = { name: 'Bilal', username: 'bilal', pass: 'digest', role: 'staff', active: true, perms: {} } as const

test('an old copy of the shop brings back neither a dismissed clerk nor the MD’s old password', async () => {
  const { office, counter, exchange } = await twoDevices()
  const md = agencyCalls(office)
  accepted(await md.changeOwnPassword('old'))
  accepted(await md.addUser('user_1', bilal))
  await exchange()
  const { bytes } = await exportBackup(office)
  const file = (await office.calls<typeof sharedData>('shared').backupPiece('zv_cfg', '')).json
  accepted(await md.deleteAgencyUser('user_1'))
  accepted(await md.changeOwnPassword('new'))
  await exchange()

  expect(await restoreDatabase(office, bytes)).toBeUndefined()
  await exchange()
  for (const shop of [office, counter]) {
    expect(shop.docs.of(agencyUsers).rows).toEqual([])
    expect(settingsOf(shop, agencyProfile).adminPass).toBe('new')
  }

  // the same from the agency's own backup file
  expect(await office.calls<typeof sharedData>('shared').hasLogins('zv_cfg', 'user_')).toBe(true)
  const saved = readBackupFile(`{"app":"Airvane","docs":{"zv_cfg":[${file}]}}`, 'Airvane', ['zv_cfg'])!.docs
  expect(JSON.stringify(saved)).toContain('"bilal"')
  expect(JSON.stringify(withoutLogins(saved, agencyUsers))).not.toMatch(/"bilal"|"old"/)
})

test('two devices keep both their changes of one ticket, and a deleted clerk is out on the other device', async () => {
  const { office, counter, exchange } = await twoDevices()
  const [md, clerk] = [agencyCalls(office), agencyCalls(counter)]
  accepted(await md.addAgencyDemoData())
  accepted(await md.addUser('user_1', { ...bilal, perms: { edit: true } }))
  await exchange()
  expect(accessOf(counter).can('edit')).toBe(false)
  accepted(await clerk.logIn('user_1', 'digest'))

  accepted(await clerk.editTicket('tix_demo_3', { remarks: 'Window seat' }))
  accepted(await md.saveTicketRefund({ uid: 'tix_demo_3', rfCust: 0, rfSup: 0 }, { ...noRefund, rfCust: 60_000 }))
  accepted(await md.softDeleteDoc('payment', 'pay_demo_1'))
  await exchange()
  accepted(await md.restoreDeletedDoc('payment', 'pay_demo_1'))
  accepted(await md.deleteAgencyUser('user_1'))
  await exchange()

  for (const ledger of [office, counter].map(ledgerOf)) {
    expect(ledger.records.tickets.get('tix_demo_3')).toMatchObject({ remarks: 'Window seat', status: 'refunded' })
    // open on the demo tickets: 57,800 + 3,200 + 39,000 + 37,900
    expect(ledger.totalOf('receivable', 0).total).toBe(137_900)
  }
  expect([accessOf(counter).can('edit'), accessOf(counter).isMd, accessOf(office).isMd]).toEqual([false, false, true])
})

test('a ticket form that was open while somebody else changed the passengers does not undo it', async () => {
  const { office, counter, exchange } = await twoDevices()
  accepted(await agencyCalls(office).addAgencyDemoData())
  await exchange()
  const open = () => counter.docs.get(tickets, 'tix_demo_3')!
  const [ali] = passengersOf(open())
  const family = (...names: string[]) => ({ paxList: [ali, ...names.map((name) => ({ ...ali, name }))] })
  const save = (changes: object, seen = open()) => agencyCalls(counter).editTicket(seen.uid, changes, seen)

  // a passport is corrected while the ticket has one passenger, and his wife joins him meanwhile
  const alone = open()
  accepted(await agencyCalls(office).editTicket(alone.uid, family('Sana')))
  await exchange()
  expect(refusalOf(await save({ passport: 'AB1234567' }, alone))).toBe(savedMeanwhile)
  expect(refusalOf(await save(family('Bilal'), alone))).toBe(savedMeanwhile)
  accepted(await save({ remarks: 'Window seat' }, alone))
  accepted(await save(family('Sana', 'Bilal')))
  await exchange()
  const names = passengersOf(office.docs.get(tickets, alone.uid)!).map(({ name }) => name)
  expect(names).toEqual([ali.name, 'Sana', 'Bilal'])
})

test('nothing went back to the buyer of a ticket that one desk made cheaper while another took its full price', async () => {
  const { office, counter, exchange } = await twoDevices()
  accepted(await agencyCalls(office).addAgencyDemoData())
  await exchange()
  const { uid, sell } = office.docs.get(tickets, 'tix_demo_3')!
  accepted(await agencyCalls(office).editTicket(uid, { sell: sell - 1_000 }))
  accepted(await agencyCalls(counter).editTicket(uid, { received: sell }))
  await exchange()
  expect(ledgerOf(office).ticketPaidBack(office.docs.get(tickets, uid)!)).toBe(0)
})
