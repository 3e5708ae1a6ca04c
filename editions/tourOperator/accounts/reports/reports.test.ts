/*
 * Checks the reports through a test agency: records are saved with `agency.do`, then a report is
 * built from a fresh page and its rows or totals are compared with numbers worked out by hand.
 * Each test makes its own agency, so no record carries over to the next one. Several tests also
 * hold two ways to the same figure against each other, such as the statement's profit and the one
 * from posting. The last test needs no agency and feeds ledger lines straight to the cash flow.
 */
import { expect, test } from 'vitest'
import { totalReceivable } from '../../khata/receivable.ts'
import { ledgerLines } from '../../posting/ledgerLine.ts'
import { periodProfit } from '../../posting/profit.ts'
import { pageOf, type TestAgency, testAgency } from '../../testAgency.ts'
import { pricedLine } from '../../travel/lineDocuments/testLines.ts'
import { agencyReports } from './agencyReports.ts'
import { flowAxisTop, ledgerYears, monthlyCashFlow } from './cashFlow.ts'
import { profitAndLoss, profitShares, statementNet } from './profitAndLoss.ts'
import type { ReportQuestion } from './ticketReports.ts'

const today = '2026-01-15'
const range = { from: '2026-01-01', to: '2026-01-31' }

/**
 * Takes a new page on each call, so a report sees what was saved since the one before. `asked` is
 * spread last and overrides the defaults.
 */
const report = async (agency: TestAgency, key: string, asked: Partial<ReportQuestion> = {}) =>
  agencyReports[key].build({ shop: await pageOf(agency), range, today, months: 0, showsProfit: true, ...asked })

/**
 * Sells for 800 + 200 = 1000 and earns 200; the sums in the tests below rest on this.
 */
const ticket = { passenger_name: 'Imran', net_fare: 800, markup: 200, posting_date: today, pay_type: 'Credit' }

test('tickets are added up by airline within the period, without profit for those who may not see it', async () => {
  const agency = testAgency()
  agency.do.saveTicket({ ...ticket, airline: 'PK', pax_count: 3 }, '', 400)
  // On the last day of the range, which still counts; the next ticket is one day before the first
  // and does not.
  agency.do.saveTicket({ ...ticket, airline: 'PK', posting_date: range.to })
  agency.do.saveTicket({ ...ticket, airline: 'PK', posting_date: '2025-12-31' })
  agency.do.saveTicket(ticket)
  // Columns are name, tickets, pax, sale, received, pending and profit. PK has 3 + 1 = 4 pax and
  // 2000 - 400 = 1600 pending; the ticket without an airline goes under the dash.
  expect(await report(agency, 'air')).toMatchObject({
    rows: [
      ['PK', 2, 4, 2000, 400, 1600, 400],
      ['—', 1, 1, 1000, 0, 1000, 200],
    ],
    total: ['TOTAL', 3, 5, 3000, 400, 2600, 600],
  })
  // Goes through the whole registry, so a report added later is checked as well unless it is
  // marked `isProfit`.
  for (const [key, { isProfit }] of Object.entries(agencyReports))
    if (!isProfit)
      expect((await report(agency, key, { showsProfit: false })).headers.join()).not.toMatch(/profit|cost/i)
})

test.each([1000, 0])(
  'a ticket that is refunded a month later keeps in the month of its sale the %i that were paid',
  async (paid) => {
    const agency = testAgency()
    const client_id = agency.do.saveClient({ name: 'Ali' })
    const id = agency.do.saveTicket({ ...ticket, client_id, posting_date: '2025-12-10' }, '', paid)
    // `paid && 900` pays back 900 if the ticket was paid, and 0 if there is nothing to give back.
    agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 900, payNow: paid && 900 })
    const december = { range: { from: '2025-12-01', to: '2025-12-31' } }
    // Sale, received and pending of the month of sale. Unpaid, the credit of 900 leaves 1000 - 900
    // = 100 open.
    expect((await report(agency, 'sale', december)).total?.slice(-3)).toEqual([1000, paid, paid ? 0 : 100])
    // The default range is January, where only the refund falls. Hiding the profit takes the last
    // column off 'air', so that both reports end in sale, received and pending.
    for (const key of ['sale', 'air'])
      expect((await report(agency, key, { showsProfit: false })).total?.slice(-3)).toEqual([-900, paid && -900, 0])
    // The advance covers the 100 still open, so the unpaid case now shows 100 received; the paid
    // one stays at 1000.
    agency.do.receivePartyPayment(client_id, { amount: 5000, mode: 'Cash', key: 'advance' })
    expect((await report(agency, 'sale', december)).total?.slice(-3)).toEqual([1000, paid || 100, 0])
  },
)

test('each refund of a ticket stands on its own day, also a void that gave nothing back', async () => {
  const agency = testAgency()
  const id = agency.do.saveTicket({ ...ticket, posting_date: '2025-12-10' })
  const refund = (customerRefund: number) =>
    agency.do.refundTicket(id, { status: 'Refunded', customerRefund, supplierRefund: 0, payNow: 0 })
  // Months of `Date` count from 0, so this is 5 February.
  agency.source.time = new Date(2026, 1, 5).getTime()
  refund(200)
  // Cells 5 to 7 are sale, penalty and refund.
  const columns = async (from: string, to = from) =>
    (await report(agency, 'ref', { range: { from, to } })).rows.map((row) => row.slice(5, 8))
  expect(await columns('2026-02-05')).toEqual([[1000, 800, 200]])
  agency.source.time = new Date(2026, 2, 5).getTime()
  // The 300 is the total given back so far, so March gets only the further 100 and a penalty of
  // -100. Over both months the penalty is 800 - 100 = 700, which is 1000 - 300.
  refund(300)
  agency.do.refundTicket(agency.do.saveTicket(ticket), { status: 'Void', customerRefund: 0, payNow: 0 })
  expect(await columns('2026-02-05')).toEqual([[1000, 800, 200]])
  expect((await columns('2026-03-05')).sort()).toEqual([
    [0, -100, 100],
    [1000, 1000, 0],
  ])
})

test('the due list tells how late each unpaid ticket is', async () => {
  const agency = testAgency()
  // Counted from 1 January, the terms fall due on the 15th, 18th and 14th, while today is the
  // 15th. The rows come back with the latest payer first.
  for (const terms of [14, 17, 13]) agency.do.saveTicket({ ...ticket, posting_date: range.from, terms })
  agency.do.saveTicket(ticket, '', 1000)
  expect((await report(agency, 'due')).rows.map((row) => row[1])).toEqual(['1 late', 'TODAY', 'in 3d'])
})

test('a passport is listed once, and only when it expires within the months asked for', async () => {
  const agency = testAgency()
  // The same passport as the 'AB1' of the ticket below, in lower case; the two must become one
  // row.
  agency.do.saveMutamer({ name: 'Asma', passport_no: 'ab1', passport_expiry: '2026-01-08' })
  // One day past the limit of three months from 15 January, while AB4 expires on the limit itself
  // and is listed.
  agency.do.saveMutamer({ name: 'Zahid', passport_no: 'AB2', passport_expiry: '2026-04-16' })
  agency.do.saveMutamer({ name: 'Nasir', passport_no: 'AB3' })
  agency.do.saveTicket({ ...ticket, passport_no: 'AB1', pass_exp: '2026-01-08' })
  agency.do.saveTicket({ ...ticket, passport_no: 'AB4', pass_exp: '2026-04-15' })
  const listed = async (months: number) =>
    (await report(agency, 'pp', { months })).rows.map((row) => `${row[1]} ${row[3]}`)
  expect(await listed(3)).toEqual(['AB1 EXPIRED', 'AB4 90 days'])
  // With 0 months there is no limit, so AB2 joins the other two. Nasir has no expiry and stays
  // out.
  expect(await listed(0)).toHaveLength(3)
  agency.do.saveMutamer({ name: 'Hira', passport_no: 'AB5', passport_expiry: '2027-03-01' })
  // Three months after 30 November end on 28 February. If the missing day rolled over into March,
  // AB5 with its 1 March would be listed.
  const ofNovember = await report(agency, 'pp', { months: 3, today: '2026-11-30' })
  expect(ofNovember.rows.flat()).not.toContain('AB5')
})

test('a loss takes no share of the ring, and only the statement leaves out the invoices', async () => {
  const agency = testAgency()
  agency.do.saveTicket({ ...ticket, net_fare: 20_000, markup: -5000 })
  agency.do.saveGroup({ name: 'Ramzan', leader: 'Qari', buy_price: 700, sale_price: 1000 })
  agency.do.saveExpense({ amount: 10_000 })
  const line = { cat: 'visa', sup: '', buy: 100, sell: 150, desc: 'Visa', detail: '', qty: 1, rate: '' }
  agency.do.saveDocument({
    prefix: 'inv_',
    values: { type: 'visa', date: today, customer_name: 'Asma', lines: [line] },
  })
  const shop = await pageOf(agency)
  const figures = profitAndLoss(shop, range)
  expect([figures.net, statementNet(figures)]).toEqual([-14_650, -14_700])
  expect(profitShares(figures).map(({ amount }) => amount)).toEqual([0, 300, 0, 10_000])
  // Revenue is 15000 + 1000 + 150 and cost is 20000 + 700 + 100 + 10000, so this report does count
  // the invoice.
  expect((await report(agency, 'pl')).total).toEqual(['NET PROFIT', 16_150, 30_800, -14_650])
  expect(periodProfit(shop, '2026-01')).toBe(-14_650)
})

test('whoever asks what customers owe gets one answer, with groups and walk-ins in it', async () => {
  const agency = testAgency()
  const id = agency.do.saveClient({ name: 'Noor', opening: 5000 })
  agency.do.saveGroup({ name: 'Ramzan', sale_price: 90_000 }, '', 20_000)
  agency.do.saveTicket({ ...ticket, client_id: id })
  agency.do.saveTicket(ticket)
  const lines = [pricedLine('visa', 700, 0)]
  agency.do.saveDocument({ prefix: 'inv_', values: { customer_name: 'Asma', lines } })
  agency.do.receiveClientPayment(id, { amount: 2000 })
  const shop = await pageOf(agency)
  const answers = [totalReceivable(shop), (await report(agency, 'out')).total?.at(-1)]
  // 5000 opening, 70000 left of the group, 1000 for each of the two tickets and 700 for the
  // invoice, less the 2000 received.
  expect(answers).toEqual([75_700, 75_700])
})

test('an expense or a currency deal that is corrected later moves money on its own day alone', async () => {
  const agency = testAgency()
  const expense = agency.do.saveExpense({ amount: 1000, expense_date: '2025-11-30' })
  const deal = { type: 'Buy', currency: 'SAR', amount: 10 } as const
  const bought = agency.do.saveForexDeal({ ...deal, rate: 70, date: '2025-12-30' })
  agency.do.saveExpense({ amount: 1500, expense_date: '2025-12-01' }, expense)
  agency.do.saveForexDeal({ ...deal, rate: 75, date: '2025-12-30' }, bought)
  const flow = monthlyCashFlow((await pageOf(agency)).docs.of(ledgerLines), { from: '', to: '' })
  // November is present with 0 because money went out and came back there; a month without any
  // flow would be left out. December has 1500 for the expense and 10 × 75 = 750 for the deal.
  expect([...flow].map(([month, { inflow, outflow }]) => [month, inflow - outflow])).toEqual([
    ['2025-11', 0],
    ['2025-12', -2250],
  ])
})

test('the money flow counts lines with one side in cash or bank', () => {
  const rows = [
    ['2026-02-01 09:00:00', '1001', '4001', 500],
    ['2026-01-31 23:59:59', '5001', '1002', 70],
    ['2026-01-20 10:00:00', '1003', '1100', 30],
    ['2025-12-05 10:00:00', '1002', '1001', 900],
    ['2024-03-05 10:00:00', '1100', '4004', 900],
  ] as const
  // The fourth line moves money between two cash or bank accounts and the fifth touches none, so
  // neither gives a month, yet both days still count for `ledgerYears`.
  const lines = { rows: rows.map(([dt, dr, cr, amount]) => ({ dt, dr, cr, amount })) }
  const january = ['2026-01', { inflow: 30, outflow: 70 }]
  expect([...monthlyCashFlow(lines, { from: '', to: '' })]).toEqual([january, ['2026-02', { inflow: 500, outflow: 0 }]])
  expect([...monthlyCashFlow(lines, range)]).toEqual([january])
  expect(ledgerYears(lines)).toEqual(['2024', '2025', '2026'])
  // With 15% of room, 870000 becomes 1000500 and goes up to the next 100000. From a million on the
  // step is a million, and 0 still gets one step.
  expect([0, 870_000, 1_000_000].map(flowAxisTop)).toEqual([100_000, 1_100_000, 2_000_000])
})
