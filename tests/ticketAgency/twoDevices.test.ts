import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { accessOf, agencyCalls } from '#editions/ticketAgency/agency.ts'
import { ledgerOf } from '#editions/ticketAgency/ledger/AgencyLedger.ts'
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

test('two devices keep both their changes of one ticket, and a deleted clerk is out on the other device', async () => {
  const { office, counter, exchange } = await twoDevices()
  const [md, clerk] = [agencyCalls(office), agencyCalls(counter)]
  accepted(await md.addAgencyDemoData())
  accepted(
    await md.addUser('user_1', {
      name: 'Bilal',
      username: 'bilal',
      pass: 'digest',
      role: 'staff',
      active: true,
      perms: { edit: true },
    }),
  )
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
