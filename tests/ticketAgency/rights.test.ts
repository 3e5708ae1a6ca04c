import { expect, test } from 'vitest'
import { applyPulledDoc } from '#core/database/documents/documents.ts'
import { accepted, isRefused, type Refusal, refusalOf } from '#core/database/refusal.ts'
import { allTime } from '#core/formats/dates.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { activities, activityText } from '#editions/ticketAgency/activity/activity.ts'
import { accessOf } from '#editions/ticketAgency/agency.ts'
import { agencyAlerts } from '#editions/ticketAgency/dashboard/alerts.ts'
import { agingBuckets, overdueOf, type PartyAccount } from '#editions/ticketAgency/ledger/account.ts'
import { balanceAfter, ledgerRows } from '#editions/ticketAgency/ledger/ledgerRows.ts'
import { agencyEntries } from '#editions/ticketAgency/menu.tsx'
import * as links from '#editions/ticketAgency/pages.tsx'
import { paymentDocument } from '#editions/ticketAgency/papers/moneyDocuments.ts'
import { statementDocument } from '#editions/ticketAgency/papers/statement.ts'
import { blankParty } from '#editions/ticketAgency/parties/party.ts'
import { buildAgencyReport, offeredReports } from '#editions/ticketAgency/reports/agencyReports.ts'
import {
  exportAgencyWorkbook,
  fullDataSheets,
  writeAgencyBackup,
} from '#editions/ticketAgency/settings/agencyBackup.ts'
import { agencySearch } from '#editions/ticketAgency/shell/search.tsx'
import { allRights, type Right } from '#editions/ticketAgency/staff/agencyUser.ts'
import { ticketActions } from '#editions/ticketAgency/tickets/ticketActions.tsx'
import { ticketListDocument } from '#editions/ticketAgency/tickets/ticketSheets.ts'
import { createMenu } from '#shell/menu/createMenu.ts'
import { agent, supplier, type TestAgency, testAgency } from './testAgency.ts'

const expense = { date: 1, category: 'Utilities', desc: '', paidFrom: 'Cash', amount: 500, paid: false }
const buy = {
  date: 1,
  supplier,
  soldTo: '',
  item: 'Visa',
  detail: '',
  ref: '',
  mode: 'Cash',
  buy: 100,
  sale: 150,
  paid: 0,
  received: 0,
}
const clerk = { name: 'Bilal', username: 'bilal', pass: 'digest', role: 'staff', active: true } as const

/** An agency with one record of each sort, at which a clerk works who has all rights but one. */
async function clerkWithout(missing?: Right) {
  const agency = await testAgency()
  const { calls, issue, payment } = agency
  await issue('tix_1', { cost: 8_765 })
  await issue('tix_2', { cost: 8_765 })
  await issue('tix_binned')
  accepted(await calls.softDeleteDoc('ticket', 'tix_binned'))
  accepted(await calls.addPayment('pay_1', payment()))
  accepted(await calls.addExpense('exp_1', expense))
  accepted(await calls.addBuy('buy_1', buy))
  accepted(await calls.addParty('party_unused', { ...blankParty, name: 'Akram' }))
  accepted(await calls.updateAgencyProfile({ hideProfit: true }, ''))
  accepted(
    await calls.addUser('user_1', {
      ...clerk,
      perms: Object.fromEntries(allRights.map((right) => [right, right !== missing])),
    }),
  )
  accepted(await calls.logIn('user_1', clerk.pass))
  return { ...agency, first: agency.ledger().records.tickets.get('tix_1')! }
}

type Agency = TestAgency & Awaited<ReturnType<typeof clerkWithout>>
/** Answers whether it gave the user anything. */
type Road = (agency: Agency) => boolean | Promise<boolean>

const operation =
  (call: (agency: Agency) => Promise<unknown>): Road =>
  async (agency) =>
    !isRefused(await call(agency))

/** Menu rows, their keys, tiles and alerts all open an entry. */
const entry =
  (id: keyof typeof agencyEntries): Road =>
  ({ shop }) =>
    createMenu({
      features: shop.features,
      switchOf: () => undefined,
      hasRight: (right) => accessOf(shop).can(right as Right),
    }).has(agencyEntries[id])

const alert =
  (icon: string): Road =>
  (agency) =>
    entry(agencyAlerts(agency.shop).find((one) => one.icon === icon)?.entry.id as 'dash')(agency)

/** No page opens outside a browser, so only a refusal counts as closed. */
const page =
  (open: (agency: Agency) => Promise<unknown>): Road =>
  async (agency) => {
    const error = await (async () => open(agency))().then(
      () => undefined,
      (error: Error) => error,
    )
    return error?.name !== 'Refusal'
  }

const ticketAction =
  (label: string): Road =>
  ({ shop, first }) =>
    ticketActions(shop, first).some((action) => action && action.label === label)

const shows =
  (pattern: RegExp, make: (agency: Agency) => unknown): Road =>
  (agency) =>
    pattern.test(JSON.stringify(make(agency)))

const costOrProfit = /8765|1235|Profit|Air bill/

const roads: Record<Right, Record<string, Road>> = {
  tickets: {
    menu: entry('new'),
    form: page(({ shop }) => links.openTicketForm(shop)),
    operation: operation(({ calls, ticket }) => calls.addTicket('tix_3', ticket())),
  },
  edit: {
    action: ticketAction('Edit'),
    form: page(({ shop, first }) => links.openTicketForm(shop, { edit: first })),
    ticket: operation(({ calls }) => calls.editTicket('tix_1', { remarks: 'x' })),
    payment: operation(({ calls }) => calls.editPayment('pay_1', { amount: 5 })),
    expense: operation(({ calls }) => calls.editExpense('exp_1', { amount: 5 })),
    buy: operation(({ calls }) => calls.editBuy('buy_1', { sale: 500 })),
  },
  delete: {
    action: ticketAction('Delete'),
    bin: page(({ shop }) => links.openRecycleBin(shop)),
    record: operation(({ calls }) => calls.softDeleteDoc('payment', 'pay_1')),
    restore: operation(({ calls }) => calls.restoreDeletedDoc('ticket', 'tix_binned')),
    party: operation(({ calls }) => calls.deleteParty('party_unused')),
  },
  refund: {
    action: ticketAction('Void'),
    form: page(({ shop }) => links.openRefund(shop, 'tix_1')),
    refund: operation(({ refund, first }) => refund(first, { rfCust: 10 })),
    reissue: operation(({ calls, ticket }) => calls.saveTicketReissue('tix_2', 'tix_3', ticket())),
  },
  payments: {
    menu: entry('payments'),
    receiveTile: entry('receive'),
    payTile: entry('pay'),
    action: ticketAction('Payment wasool karein'),
    search: ({ shop }) =>
      agencySearch.groups(shop).some(({ title, records }) => title === 'Payments' && records.length > 0),
    form: page(({ shop }) => links.openPaymentForm(shop, { party: agent })),
    operation: operation(({ calls, payment }) => calls.addPayment('pay_2', payment())),
  },
  expenses: {
    add: operation(({ calls }) => calls.addExpense('exp_2', expense)),
    markPaid: operation(({ calls }) => calls.markExpensePaid('exp_1', true)),
  },
  parties: {
    tile: entry('buy'),
    form: page(({ shop }) => links.openItemBuyForm(shop)),
    add: operation(({ calls }) => calls.addParty('party_new', { ...blankParty, name: 'Sajid' })),
    edit: operation(({ calls }) => calls.editParty(agent, { city: 'Swat' })),
    buy: operation(({ calls }) => calls.addBuy('buy_2', buy)),
  },
  reports: {
    ...Object.fromEntries(
      (['reports', 'pending', 'payables', 'outstanding', 'refunds', 'passport'] as const).map((id) => [id, entry(id)]),
    ),
    overdueAlert: alert('warning'),
    supplierAlert: alert('cash_out'),
    workbook: page(({ shop }) => exportAgencyWorkbook(shop)),
  },
  log: { menu: entry('log'), workbook: shows(/"Activity"/, ({ shop }) => fullDataSheets(shop)) },
  profit: {
    workbook: shows(costOrProfit, ({ shop }) => fullDataSheets(shop).filter(({ name }) => name !== 'Activity')),
    list: shows(costOrProfit, ({ shop, first }) => ticketListDocument(shop, [first])),
    reports: shows(costOrProfit, ({ shop, ledger }) => {
      const { seesProfit } = accessOf(shop)
      return offeredReports(seesProfit).map(
        ({ key }) => buildAgencyReport(key, { ledger: ledger(), range: allTime, seesProfit }).sections,
      )
    }),
    khata: async (agency) => {
      const { shop, calls, payment } = agency
      const paid = accepted(await calls.addPayment('pay_out', payment({ dir: 'out', party: supplier, amount: 9_000 })))
      return shows(/8,?765/, () =>
        [statementDocument(shop, supplier, ''), paymentDocument(shop, paid)].map((paper) => [paper, paper.pdf?.()]),
      )(agency)
    },
    refusal: async ({ refund, first }) => /8,765/.test(refusalOf(await refund(first, { rfSup: 99_999 })) ?? ''),
  },
}

async function openRoads(agency: Agency, right: Right): Promise<string[]> {
  const open: string[] = []
  for (const [name, road] of Object.entries(roads[right])) if (await road(agency)) open.push(name)
  return open
}

test.each(allRights)('the right "%s" opens all its roads, and without it none is open', async (right) => {
  expect(await openRoads(await clerkWithout(), right)).toEqual(Object.keys(roads[right]))
  expect(await openRoads(await clerkWithout(right), right)).toEqual([])
})

test('a supplier’s account has the same sums for a clerk who may not see costs', async () => {
  const { shop, calls, issue, payment, source, ledger } = await clerkWithout('profit')
  accepted(await calls.addPayment('pay_out', payment({ dir: 'out', party: supplier, amount: 9_000 })))
  source.time += 10 * dayLength
  await issue('tix_later', { cost: 700 })
  const sums = ({ balance, payable, lastActivity }: PartyAccount) => [
    ...[balance, payable.total, payable.advance, lastActivity],
    ...[overdueOf(payable, source.time), agingBuckets(payable, source.time)],
  ]
  const [shown, whole] = [ledger().accountOf(supplier), ledger().wholeAccountOf(supplier)]
  expect(sums(shown)).toEqual(sums(whole))
  expect([shown.payable.open.length, overdueOf(shown.payable, source.time)]).toEqual([1, 8_630])
  expect(ledgerRows(ledger(), supplier).at(-1)!.balance).toBe(whole.balance)
  expect(balanceAfter(ledger(), ledger().records.payments.get('pay_out')!)).toBe(-8_630)
  // what was bought later is no part of an older balance, and with one for each day he would know every cost
  const lastWeek = { start: 1, end: source.time - 2 * dayLength }
  expect(statementDocument(shop, supplier, '', lastWeek)).toMatchObject({ subtitle: 'Poora hisaab' })
})

test('who buys and sells has the same sums for that clerk, also when money went back before the next purchase', async () => {
  const { calls, issue, payment, source, ledger } = await clerkWithout('profit')
  const next = { soldTo: supplier, supplier: agent, cost: 700 }
  await issue('tix_bought', next)
  for (const [dir, amount] of [
    ['in', 20_000],
    ['out', 2_000],
  ] as const) {
    source.time += dayLength
    accepted(await calls.addPayment(`pay_${dir}`, payment({ dir, amount })))
  }
  source.time += dayLength
  await issue('tix_next', next)
  const sums = ({ receivable, payable }: PartyAccount) => [receivable.total, receivable.advance, payable.total]
  expect(sums(ledger().accountOf(agent))).toEqual(sums(ledger().wholeAccountOf(agent)))
})

test('no right gives a clerk what only the MD may do', async () => {
  const { shop, calls, refund, first } = await clerkWithout()
  accepted(await refund(first, { rfCust: 10 }))
  const answers = [
    await writeAgencyBackup(shop).catch(({ answer }: Refusal) => answer),
    await calls.softDeleteDoc('ticket', 'tix_1'),
    await calls.revertTicketToIssued('tix_1'),
    await calls.purgeDeletedDoc('ticket', 'tix_binned'),
    await calls.updateAgencyProfile({ hideProfit: false }, ''),
    await calls.restoreBackupDocs([]),
    await calls.editUser('user_1', { role: 'md' }),
    await calls.addUser('user_2', { ...clerk, username: 'other', perms: {} }),
    await calls.deleteAgencyUser('user_1'),
    await calls.changeMdLogin('Bilal', 'boss'),
  ]
  expect(new Set(answers.map(refusalOf))).toEqual(new Set(['Only MD / Admin can do this']))
})

test.each<[string, (calls: TestAgency['calls'], ticket: TestAgency['ticket']) => Promise<unknown>, string]>([
  [
    'a payment',
    (calls) => calls.editPayment('pay_1', { party: supplier, amount: 50 }),
    'Payment edit: Skyways • Rs 1000 > 50',
  ],
  ['an expense', (calls) => calls.editExpense('exp_1', { amount: 50 }), 'Expense edit: Utilities • Rs 50 (unpaid)'],
  [
    'a ticket, whose cost is named to nobody who may not see it',
    (calls) => calls.editTicket('tix_1', { sell: 9_000, cost: 8_000 }),
    'Ticket edit K7QX2M (selling 10000 > 9000)',
  ],
  ['what is bought and sold on', (calls) => calls.addBuy('buy_2', buy), 'Buy: Visa • Rs 150'],
  ['a buy', (calls) => calls.editBuy('buy_1', { buy: 120 }), 'Buy edit: Visa • Rs 150'],
  ['a buy that he deletes', (calls) => calls.softDeleteDoc('buy', 'buy_1'), 'Buy delete: Visa • Rs 150'],
  [
    'a party that begins with an old balance',
    (calls) => calls.addParty('party_new', { ...blankParty, name: 'Sajid', opening: -50_000 }),
    'New Customer: Sajid (opening -50000)',
  ],
  [
    'the date of a flight, whose new cost is as secret',
    (calls, ticket) => calls.saveTicketReissue('tix_1', 'tix_3', ticket({ sell: 900, cost: 700 })),
    'Reissue K7QX2M > K7QX2M • Usman • charges Rs 900',
  ],
])('the log says what a clerk has changed of %s', async (_, edit, text) => {
  const { shop, calls, ticket } = await clerkWithout()
  accepted(await edit(calls, ticket))
  const [entry] = shop.docs.of(activities).rows
  expect([entry.userName, activityText(entry, false)]).toEqual([clerk.name, text])
})

test('only the MD opens the page with the Wi-Fi pairing PIN', async () => {
  expect(await entry('wifiSync')(await clerkWithout())).toBe(false)
  expect(await entry('wifiSync')((await testAgency()) as Agency)).toBe(true)
})

test.each([{ active: false }, { deleted: true }])(
  'a clerk whom another device has changed to %j is out',
  async (change) => {
    const { tx, calls, ticket } = await clerkWithout()
    tx((tx) => applyPulledDoc(tx, 'zv_cfg', 'user_1', { ...clerk, ...change }))
    for (const answer of [await calls.addTicket('tix_3', ticket()), await calls.changeOwnPassword('new')])
      expect(refusalOf(answer)).toBe('Please log in first')
    expect(isRefused(await calls.logIn('owner', ''))).toBe(true)
  },
)

test('an MD without a password cannot log himself out for good', async () => {
  const { calls } = await testAgency()
  accepted(await calls.addUser('user_1', { ...clerk, perms: {} }))
  expect(refusalOf(await calls.logOut())).toContain('MD password')
})
