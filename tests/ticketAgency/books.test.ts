import { expect, test } from 'vitest'
import { wrongTallies } from '#core/database/documents/tallies.ts'
import { accepted, isRefused } from '#core/database/refusal.ts'
import { allTime, type DateRange } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { agencyCalls } from '#editions/ticketAgency/agency.ts'
import { buys } from '#editions/ticketAgency/expenses/expense.ts'
import { AgencyLedger } from '#editions/ticketAgency/ledger/AgencyLedger.ts'
import { agingBuckets, settledBy } from '#editions/ticketAgency/ledger/account.ts'
import { assignDocNumbers } from '#editions/ticketAgency/ledger/documentNumbers.ts'
import { midnight, roundedSum } from '#editions/ticketAgency/ledger/entries.ts'
import { ledgerRows } from '#editions/ticketAgency/ledger/ledgerRows.ts'
import {
  cashByMode,
  cashFlow,
  groupTickets,
  periodSummary,
  recordsIn,
} from '#editions/ticketAgency/ledger/periodFigures.ts'
import { itemDocument, paymentDocument } from '#editions/ticketAgency/papers/moneyDocuments.ts'
import { statementDocument } from '#editions/ticketAgency/papers/statement.ts'
import type { PaymentValues } from '#editions/ticketAgency/payments/payment.ts'
import { buildAgencyReport, type ReportKey } from '#editions/ticketAgency/reports/agencyReports.ts'
import { fullDataSheets } from '#editions/ticketAgency/settings/agencyBackup.ts'
import { tickets } from '#editions/ticketAgency/tickets/ticket.ts'
import type { ReportSection } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { Random } from '../simulation/random.ts'
import { agent, supplier, testAgency } from './testAgency.ts'

const sides = ['', 'agent', 'sup'] as const

test('a payment goes to the opening balance, then to the oldest ticket, and the rest is an advance', async () => {
  const { calls, issue, payment, ledger, source } = await testAgency()
  accepted(await calls.editParty(agent, { opening: 1_000 }))
  const ticket = await issue('tix_1', { sell: 5_000, cost: 4_000, received: 2_000 })
  expect(agingBuckets(ledger().accountOf(agent).receivable, source.time + 40 * dayLength)).toEqual([0, 4_000, 0, 0])
  const paid = accepted(await calls.addPayment('pay_1', payment({ amount: 4_500 })))
  expect(ledgerRows(ledger(), agent).map(({ balance }) => balance)).toEqual([1_000, 6_000, 4_000, -500])
  expect(
    ledger()
      .allocationsOf(paid)
      .map(({ due, amount }) => [due.label, amount]),
  ).toEqual([
    ['Opening balance', 1_000],
    ['K7QX2M', 3_000],
  ])
  expect([ledger().accountOf(agent).receivable.advance, ledger().ticketPayState(ticket)]).toEqual([500, 'paid'])
})

test('papers say on which side a balance stands', async () => {
  const { shop, calls, issue, payment } = await testAgency()
  await issue('tix_1')
  const receipt = paymentDocument(shop, accepted(await calls.addPayment('pay_1', payment())))
  const texts = [receipt, statementDocument(shop, agent, ''), statementDocument(shop, supplier, '')].map(
    ({ text }) => /.*balance: .*/i.exec(text!)![0],
  )
  expect(texts).toEqual(['Ab balance: Rs 9,000 Lena', '*Balance: Rs 9,000 Lena*', '*Balance: Rs 9,000 Dena*'])
})

test.each([
  [0, { rfCust: 10_000 }, 'refunded', 0, 0],
  [10_000, { rfCust: 10_000 }, 'refund_due', 0, 10_000],
  [10_000, { rfCust: 8_000, rfPaid: 8_000 }, 'refunded', 0, 0],
  [5_000, { rfCust: 4_000, status: 'part_refund' }, 'partial', 1_000, 0],
] as const)('with %i received, the refund %j leaves the ticket %s', async (received, values, state, owed, owedBack) => {
  const { issue, refund, ledger, source } = await testAgency()
  const issued = await issue('tix_1', { received })
  const ticket = accepted(await refund(issued, values))
  expect(isRefused(await refund(issued, values)), 'a second press').toBe(true)
  expect([
    ledger().ticketPayState(ticket, source.time),
    ledger().ticketOutstanding(ticket),
    ledger().ticketRefundDue(ticket),
  ]).toEqual([state, owed, owedBack])
})

test('what is still to go back to a buyer waits for a payment, and so does his next ticket', async () => {
  const { calls, issue, refund, payment, ledger } = await testAgency()
  accepted(await calls.editParty(agent, { alsoSupplier: false, opening: -500 }))
  const first = await issue('tix_1', { received: 10_000 })
  const returned = accepted(await refund(first, { rfCust: 8_000 }))
  expect([ledger().ticketRefundDue(returned), ledger().totalOf('payable', 0).total]).toEqual([8_000, 17_500])
  const next = await issue('tix_2', { sell: 10_000 })
  const state = () => [
    ledger().accountOf(agent).balance,
    ledger().ticketOutstanding(next),
    ledger().ticketRefundDue(returned),
    ledger().totalOf('receivable', 0).total,
  ]
  expect(state()).toEqual([1_500, 10_000, 8_000, 10_000])
  accepted(await calls.addPayment('pay_1', payment({ dir: 'out', amount: 8_500 })))
  expect(state()).toEqual([10_000, 10_000, 0, 10_000])
})

test('a ticket that nobody paid is not received after its partial refund, whatever its buyer has to get back', async () => {
  const { calls, issue, refund, ledger, source } = await testAgency()
  accepted(await calls.editParty(agent, { alsoSupplier: false }))
  accepted(await refund(await issue('tix_1', { received: 10_000 }), { rfCust: 10_000 }))
  source.time += dayLength
  const next = await issue('tix_2', { sell: 10_000 })
  source.time += dayLength
  accepted(await refund(next, { status: 'part_refund', rfCust: 4_000 }))
  const { rows } = buildAgencyReport('sale', { ledger: ledger(), range: allTime, seesProfit: true }).sections[0]
  expect(rows.slice(0, 2).map((row) => row.slice(-2))).toEqual([
    [0, 0],
    [0, 6_000],
  ])
})

test.each([true, false])(
  'who paid the rest of a refunded ticket later gets all of it back at once',
  async (alsoSupplier) => {
    const { calls, issue, refund, payment, ledger } = await testAgency()
    accepted(await calls.editParty(agent, { alsoSupplier }))
    const sold = await issue('tix_1', { sell: 10_000, received: 4_000 })
    accepted(await calls.addPayment('pay_1', payment({ amount: 6_000 })))
    accepted(await refund(sold, { rfCust: 8_000 }))
    const owedBack = () => settledBy(ledger().accountOf(agent), 'out')
    expect(owedBack()).toMatchObject({ open: [{ left: 2_000 }], goesBack: 6_000 })
    const back = accepted(await calls.addPayment('pay_2', payment({ dir: 'out', amount: 8_000 })))
    expect(owedBack()).toEqual({ open: [], goesBack: 0 })
    expect(
      ledger()
        .allocationsOf(back)
        .map(({ due, amount }) => [due.label, amount]),
    ).toEqual([
      ['K7QX2M refund', 2_000],
      ['Paid back', 6_000],
    ])
  },
)

test.each([
  ['an agent, who paid with the ticket,', agent, { received: 10_000 }, 0, 'out', 8_000],
  ['an agent, who paid later,', agent, {}, 10_000, 'out', 8_000],
  ['a supplier, who paid later,', supplier, { supplier: agent }, 10_000, 'out', 8_000],
  ['an agent, for what he had sold,', agent, { soldTo: supplier, supplier: agent }, -9_000, 'in', 7_500],
] as const)(
  'who buys and sells owes nothing on either side once a refund went back, and his next ticket in full: %s',
  async (_, party, sale, paid, dir, amount) => {
    const { calls, issue, refund, payment, ledger, source } = await testAgency()
    const pay = async (uid: string, values: Partial<PaymentValues>) => {
      source.time += dayLength
      accepted(await calls.addPayment(uid, payment({ party, date: source.time, ...values })))
    }
    const sold = await issue('tix_1', { soldTo: party, ...sale })
    if (paid) await pay('pay_1', { dir: paid > 0 ? 'in' : 'out', amount: Math.abs(paid) })
    accepted(await refund(sold, { rfCust: 8_000, rfSup: 7_500 }))
    await pay('pay_2', { dir, amount })
    const balances = () => sides.map((side) => ledger().accountOf(party, side).balance)
    const before = balances()
    source.time += dayLength
    const next = await issue('tix_2', { soldTo: party, supplier: party === agent ? supplier : agent, sell: 5_000 })
    expect([before, balances(), ledger().ticketOutstanding(next)]).toEqual([[0, 0, 0], [5_000, 5_000, 0], 5_000])
  },
)

test.each([
  ['a buyer gets', agent, 'in', 'out'],
  ['a supplier gives', supplier, 'out', 'in'],
] as const)('what %s back in full pays no other ticket', async (_, party, dir, back) => {
  const { calls, issue, refund, payment, ledger, source } = await testAgency()
  accepted(await calls.editParty(agent, { alsoSupplier: false }))
  const first = await issue('tix_1', { sell: 10_000, cost: 10_000 })
  accepted(await calls.addPayment('pay_1', payment({ party, dir, amount: 10_000 })))
  accepted(await refund(first, { rfCust: 10_000, rfSup: 10_000 }))
  source.time += dayLength
  await issue('tix_2', { sell: 4_000, cost: 4_000 })
  accepted(await calls.addPayment('pay_2', payment({ party, dir: back, amount: 10_000 })))
  const { receivable, payable } = ledger().accountOf(party)
  expect([receivable.total + payable.total, receivable.advance + payable.advance]).toEqual([4_000, 0])
})

test('what was paid to somebody who also buys stays paid when an older ticket of his is refunded', async () => {
  const { calls, issue, refund, payment, ledger, source } = await testAgency()
  const sold = await issue('tix_1')
  source.time += dayLength
  accepted(await calls.addPayment('pay_1', payment({ amount: 10_000 })))
  source.time += dayLength
  accepted(await calls.addPayment('pay_2', payment({ dir: 'out', amount: 3_000 })))
  source.time += dayLength
  await issue('tix_2', { soldTo: supplier, supplier: agent, cost: 3_000 })
  accepted(await refund(sold, { rfCust: 8_000 }))
  const { receivable, payable } = ledger().accountOf(agent)
  expect([receivable.advance, payable.total]).toEqual([8_000, 0])
})

test('what was paid back for one ticket is no part of what is still to go back for the next', async () => {
  const { calls, issue, refund, payment, ledger, source } = await testAgency()
  accepted(await calls.editParty(agent, { alsoSupplier: false }))
  const first = await issue('tix_1')
  accepted(await calls.addPayment('pay_1', payment({ amount: 10_000 })))
  accepted(await refund(first, { rfCust: 9_000 }))
  accepted(await calls.addPayment('pay_2', payment({ dir: 'out', amount: 5_000 })))
  source.time += dayLength
  const second = await issue('tix_2')
  const third = accepted(await refund(await issue('tix_3', { received: 10_000 }), { rfCust: 8_000 }))
  expect([ledger().ticketOutstanding(second), ledger().ticketRefundDue(third)]).toEqual([6_000, 8_000])
})

test('what was paid back for one ticket is not counted for another that was sold before and is refunded later', async () => {
  const { calls, issue, refund, payment, ledger, source } = await testAgency()
  accepted(await calls.editParty(agent, { alsoSupplier: false }))
  const first = await issue('tix_1')
  accepted(await calls.addPayment('pay_1', payment({ amount: 10_000 })))
  const second = await issue('tix_2', { received: 10_000 })
  source.time += dayLength
  accepted(await refund(first, { rfCust: 9_000 }))
  accepted(await calls.addPayment('pay_2', payment({ dir: 'out', amount: 9_000 })))
  source.time += dayLength
  const returned = accepted(await refund(second, { rfCust: 8_000 }))
  expect([ledger().ticketRefundDue(returned), ledger().ticketPaidBack(returned)]).toEqual([8_000, 0])
})

test('what went back for one ticket in steps, once before its refund was entered, leaves the others paid', async () => {
  const { calls, issue, refund, payment, ledger, source } = await testAgency()
  accepted(await calls.editParty(agent, { alsoSupplier: false }))
  const sold = await issue('tix_1', { received: 10_000 })
  const other = await issue('tix_2')
  accepted(await calls.addPayment('pay_1', payment({ amount: 10_000 })))
  source.time += dayLength
  const part = accepted(await refund(sold, { status: 'part_refund', rfCust: 4_000 }))
  accepted(await calls.addPayment('pay_2', payment({ dir: 'out', amount: 4_000 })))
  source.time += dayLength
  accepted(await calls.addPayment('pay_3', payment({ dir: 'out', amount: 3_000 })))
  source.time += 60_000
  const returned = accepted(await refund(part, { rfCust: 5_000 }))
  expect([ledger().ticketOutstanding(other), ledger().ticketRefundDue(returned)]).toEqual([0, 2_000])
})

test('what was paid back for a ticket stays with that refund when the ticket is refunded further', async () => {
  const { calls, issue, refund, payment, ledger, source } = await testAgency()
  const sold = await issue('tix_1', { received: 10_000 })
  const other = await issue('tix_2', { received: 10_000 })
  const part = accepted(await refund(sold, { status: 'part_refund', rfCust: 4_000 }))
  accepted(await calls.addPayment('pay_1', payment({ dir: 'out', amount: 4_000 })))
  source.time += dayLength
  const second = accepted(await refund(other, { rfCust: 3_000 }))
  source.time += dayLength
  const first = accepted(await refund(part, { rfCust: 5_000 }))
  expect([ledger().ticketRefundDue(second), ledger().ticketRefundDue(first)]).toEqual([3_000, 5_000])
})

test('a refund that went back stays paid when its payment is entered a day later', async () => {
  const { calls, issue, refund, payment, ledger, source } = await testAgency()
  accepted(await calls.editParty(agent, { alsoSupplier: false }))
  source.time = new Date('2026-03-02T15:00').getTime()
  const paid = await issue('tix_1')
  accepted(await calls.addPayment('pay_1', payment({ amount: 10_000 })))
  source.time += dayLength
  const returned = accepted(await refund(await issue('tix_2', { received: 10_000 }), { rfCust: 8_000 }))
  const date = new Date(source.time).setHours(9)
  source.time += dayLength
  accepted(await calls.addPayment('pay_2', payment({ dir: 'out', amount: 8_000, date })))
  expect([ledger().ticketOutstanding(paid), ledger().ticketRefundDue(returned)]).toEqual([0, 0])
})

test('a refund counts on its own day in every figure, also when a second one follows later', async () => {
  const { shop, issue, refund, ledger, source } = await testAgency()
  const months = ['2026-03-31', '2026-04-01', '2026-05-10'].map((day) => new Date(`${day}T12:00`).getTime())
  source.time = months[0]
  const sold = await issue('tix_1', { sell: 10_000, cost: 7_000, received: 10_000 })
  source.time = months[1]
  const part = accepted(await refund(sold, { status: 'part_refund', rfCust: 4_000, rfSup: 1_000, rfPaid: 4_000 }))
  source.time = months[2]
  accepted(await refund(part, { rfCust: 5_000, rfSup: 5_500 }))

  const figures = months.map((date) => {
    const range = {
      start: new Date(date).setDate(1),
      end: new Date(date).setMonth(new Date(date).getMonth() + 1, 1) - 1,
    }
    const report = (key: ReportKey) =>
      buildAgencyReport(key, { ledger: ledger(), range, seesProfit: true }).sections[0].total!
    const { netSales, ticketProfit } = periodSummary(ledger(), range)
    const perDay = groupTickets(ledger(), 'day', range)
    return {
      summary: [netSales, ticketProfit],
      groups: [roundedSum(perDay, ({ sale }) => sale), roundedSum(perDay, ({ profit }) => profit)],
      profit: report('profit').slice(5, 7),
      dayBook: report('all').slice(6, 10),
      sale: report('sale').slice(5, 8),
    }
  })
  const expected = (sale: number, profit: number, [came, went]: number[], received: number) => {
    const both = [sale, profit]
    return { summary: both, groups: both, profit: both, dayBook: [came, went, ...both], sale: [sale, received, 0] }
  }
  expect(figures).toEqual([
    expected(10_000, 3_000, [10_000, 0], 10_000),
    expected(-4_000, -3_000, [0, 4_000], -4_000),
    expected(-5_000, 500, [0, 0], -5_000),
  ])
  expect(ledgerRows(ledger(), agent).map(({ date, debit, credit }) => [date, debit - credit])).toEqual([
    [months[0], 10_000],
    [months[0], -10_000],
    [months[1], -4_000],
    [months[1], 4_000],
    [months[2], -5_000],
  ])
  accepted(await agencyCalls(shop).revertTicketToIssued('tix_1'))
  expect(ledgerRows(ledger(), agent)).toHaveLength(2)
})

test('what a supplier holds after a refund stands in the payables report as in his khata', async () => {
  const { calls, issue, payment, refund, ledger } = await testAgency()
  const ticket = await issue('tix_1', { cost: 9_000 })
  accepted(await calls.addPayment('pay_1', payment({ dir: 'out', party: supplier, amount: 9_000 })))
  accepted(await refund(ticket, { status: 'part_refund', rfSup: 3_000 }))
  const { sections } = buildAgencyReport('payables', { ledger: ledger(), range: allTime, seesProfit: true })
  expect(ledger().accountOf(supplier).balance).toBe(3_000)
  expect(sections[0].rows).toEqual([['Skyways', '', 0, 0, 0, 0, 0, 0, 3_000]])
})

test('what was bought for own use has no sale and no profit, and is no expense', async () => {
  const { calls, ledger, source } = await testAgency()
  const buy = { date: source.time, supplier, soldTo: '', item: 'Printer', detail: '', ref: '', mode: 'Cash' }
  accepted(await calls.addBuy('buy_1', { ...buy, buy: 12_000, sale: 0, paid: 12_000, received: 0 }))
  accepted(await calls.addBuy('buy_2', { ...buy, buy: 1_000, sale: 1_500, paid: 0, received: 0 }))
  expect(periodSummary(ledger(), allTime)).toMatchObject({ profit: 500, expenses: 0, net: 500 })
})

test.each([
  ['with the ticket', 10_000, 0, [10_000, 0], [-9_000, 0]],
  ['later', 0, 10_000, [10_000, 0], [-9_000, 0]],
  ['by nobody', 0, 0, [0, 1_000], [0, 0]],
])(
  'the sale report keeps what was paid %s for a ticket that is refunded a month later',
  async (_, received, amount, sold, refunded) => {
    const { issue, refund, calls, payment, ledger, source } = await testAgency()
    const ticket = await issue('tix_1', { received })
    if (amount > 0) accepted(await calls.addPayment('pay_1', payment({ amount })))
    const lastMonth = { start: 0, end: source.time }
    source.time += 40 * 86_400_000
    accepted(await refund(ticket, { rfCust: 9_000 }))
    const totals = (range: DateRange) =>
      buildAgencyReport('sale', { ledger: ledger(), range, seesProfit: true }).sections[0].total?.slice(-3)
    expect(totals(lastMonth)).toEqual([10_000, ...sold])
    const thisMonth = { start: lastMonth.end + 1, end: source.time }
    expect(totals(thisMonth)).toEqual([-9_000, ...refunded])
    source.time += 86_400_000
    await issue('tix_2')
    accepted(await calls.addPayment('pay_2', payment({ amount: 10_000 })))
    expect(totals(lastMonth), 'once his next ticket is paid').toEqual([10_000, sold[0] || 1_000, 0])
    expect(totals(thisMonth)).toEqual([-9_000, ...refunded])
  },
)

test('the receipt of an item knows what its buyer has paid since, and its voucher what the supplier got', async () => {
  const { shop, calls, payment, source } = await testAgency()
  const values = { date: source.time, supplier, soldTo: agent, item: 'Visa', detail: '', ref: '', mode: 'Cash' }
  accepted(await calls.addBuy('buy_1', { ...values, buy: 3_000, sale: 5_000, paid: 0, received: 1_000 }))
  const buy = shop.docs.get(buys, 'buy_1')!
  const stamps = () => [true, false].map((isSale) => itemDocument(shop, buy, isSale).receipt?.stamp)
  expect(stamps()).toEqual(['PARTIAL', 'UNPAID'])
  accepted(await calls.addPayment('pay_1', payment({ amount: 4_000 })))
  accepted(await calls.addPayment('pay_2', payment({ dir: 'out', party: supplier, amount: 2_000 })))
  expect(stamps()).toEqual(['PAID', 'PARTIAL'])
  const [items] = fullDataSheets(shop).filter(({ name }) => name === 'Saman (Buys)')
  expect(items.rows[0][items.header!.indexOf('Paid')]).toBe('2000')
})

test('the statement of past days names its last day, and asks for nothing that was paid since', async () => {
  const { shop, source, calls, issue, payment } = await testAgency()
  await issue('tix_1')
  const lastDay = { start: 0, end: source.time }
  source.time += 40 * 86_400_000
  accepted(await calls.addPayment('pay_1', payment({ amount: 10_000 })))
  const paper = statementDocument(shop, agent, 'agent', lastDay)
  expect(paper.subtitle).toContain(dateText(lastDay.end))
  expect(paper.receipt).toMatchObject({ total: 10_000, paidRows: [['Aaj ka balance', 'Rs 0']], stamp: 'CLEAR' })
  expect(paper.text).toContain('Aaj ka balance: Rs 0')
  const pdf = () => JSON.stringify(statementDocument(shop, agent, 'agent', lastDay).pdf?.())
  expect(pdf()).toContain('Aaj ka balance')
  expect(pdf()).not.toMatch(/PLEASE PAY TO|BALANCE DUE/)
  accepted(await calls.editPayment('pay_1', { amount: 4_000 }))
  expect(pdf()).toContain('PLEASE PAY TO')
})

test('a receipt that is given again tells the balance that the payment left, and a long statement begins with what it leaves out', async () => {
  const { calls, shop, payment, source } = await testAgency()
  const pay = async (at: number) => accepted(await calls.addPayment(`pay_${at}`, payment({ amount: 10 })))
  const first = await pay(1)
  for (let at = 2; at <= 61; at++) {
    source.time += 1000
    await pay(at)
  }
  const again = paymentDocument(shop, first)
  expect(again.receipt?.summaryRows).toEqual([['Ab balance', 'Rs 10 Dena']])
  expect(again.text, 'a message tells what is owed today').toContain('Ab balance: Rs 610 Dena')
  const { tableRows = [] } = statementDocument(shop, agent, '').receipt ?? {}
  expect(tableRows.slice(0, 2).map((row) => row.slice(2))).toEqual([
    ['Opening balance', '', '', '10 Dena'],
    ['Payment received (Cash)', '', '10', '20 Dena'],
  ])
})

test('a ticket whose party was deleted meanwhile is refused, and a party with entries is not deleted', async () => {
  const { calls, issue, ticket, ledger } = await testAgency()
  await issue('tix_1', { supplier: agent })
  await issue('tix_1', { supplier: agent })
  expect(isRefused(await calls.deleteParty(agent))).toBe(true)
  accepted(await calls.deleteParty(supplier))
  expect(isRefused(await calls.addTicket('tix_2', ticket()))).toBe(true)
  expect(ledger().records.tickets.rows).toHaveLength(1)
})

test('an entry that is restored after its party was deleted brings him back', async () => {
  const { calls, issue, ledger } = await testAgency()
  await issue('tix_1', { sell: 10_000 })
  accepted(await calls.softDeleteDoc('ticket', 'tix_1'))
  accepted(await calls.deleteParty(agent))
  accepted(await calls.restoreDeletedDoc('ticket', 'tix_1'))
  expect(ledger().accountOf(agent)).toMatchObject({ party: { name: 'Al-Noor' }, balance: 10_000 })
})

test('records without a stored number get the free ones, and new records come after them', async () => {
  const numbers = (...stored: number[]) => [
    ...assignDocNumbers(stored.map((no, at) => ({ id: `id${at}`, at, no }))).values(),
  ]
  expect([numbers(0, 5, 0), numbers(0, 0, 2)]).toEqual([
    [1, 5, 6],
    [1, 3, 2],
  ])
  const { shop, issue, ticket, ledger } = await testAgency()
  accepted(await shop.db.upsertDoc(tickets.write(ticket(), 'tix_old')))
  await issue('tix_new')
  expect(
    ledger()
      .records.tickets.rows.map((one) => ledger().invoiceNo(one))
      .sort(),
  ).toEqual(['INV-0001', 'INV-0002'])
})

/** The days, months and year up to a moment, as the pages offer them. */
function periodsBefore(now: number): DateRange[] {
  const date = new Date(now)
  const [year, month] = [date.getFullYear(), date.getMonth()]
  const span = (from: Date, next: Date) => ({ start: from.getTime(), end: next.getTime() - 1 })
  const months = [0, 1, 2, 3].map((back) => span(new Date(year, month - back), new Date(year, month - back + 1)))
  const lastDays = months.map(({ end }) => ({ start: midnight(end), end }))
  return [...months, ...lastDays, span(new Date(year, 0), new Date(year + 1, 0))]
}

const cashOf = (ledger: AgencyLedger, range: DateRange): number => {
  const { incoming, outgoing } = cashFlow(ledger, recordsIn(ledger, range))
  return roundMoney(incoming - outgoing)
}

/** Every figure of a period that stands in more than one place. */
function checkFigures(ledger: AgencyLedger, range: DateRange): void {
  const { netSales, ticketProfit, itemSales, itemProfit, expenses, net } = periodSummary(ledger, range)
  const sections = (key: ReportKey) => buildAgencyReport(key, { ledger, range, seesProfit: true }).sections
  const column = ({ headers, total }: ReportSection, name: string) => Number(total?.[headers.indexOf(name)])
  const near = (actual: number, expected: number, what: string) => expect(actual, what).toBeCloseTo(expected, 1)

  for (const grouping of ['ticket', 'day', 'month', 'airline', 'route', 'agent', 'supplier'] as const) {
    const groups = groupTickets(ledger, grouping, range)
    near(
      roundedSum(groups, ({ sale }) => sale),
      netSales,
      grouping,
    )
    near(
      roundedSum(groups, ({ profit }) => profit),
      ticketProfit,
      grouping,
    )
  }
  const [[sold, items], [profit], [loss], [dayBook]] = (['sale', 'profit', 'pnl', 'all'] as const).map(sections)
  near(column(sold, 'Sale'), netSales, 'sale report')
  if (range === allTime) near(column(sold, 'Received') + column(sold, 'Pending'), netSales, 'received and pending')
  near(column(items, 'Sale'), itemSales, 'items of the sale report')
  near(column(profit, 'Profit'), ticketProfit, 'profit report')
  near(column(loss, 'Amount'), net, 'profit and loss')
  near(roundMoney(ticketProfit + itemProfit - expenses), net, 'expenses')
  near(column(dayBook, 'Profit'), net, 'profit of the day book')
  near(column(dayBook, 'Sale'), netSales + itemSales, 'sale of the day book')
  near(column(dayBook, 'In') - column(dayBook, 'Out'), cashOf(ledger, range), 'money of the day book')
}

test.each([1, 2, 3, 4, 5, 6])('the books stay right through random work (seed %i)', async (seed) => {
  const agency = await testAgency()
  const { calls, ledger, source, ticket, payment } = agency
  const dice = new Random(seed)
  const pick = (count: number) => dice.below(count)
  const oneOf = <T>(list: readonly T[]) => list[pick(list.length)]
  const amount = (most: number) => pick(most * 100) / 100
  const party = () => oneOf([agent, supplier])
  const dir = () => oneOf(['in', 'out'] as const)
  const sale = () =>
    ticket({
      supplier: party(),
      sell: 500 + amount(900),
      cost: amount(1_200),
      received: amount(500),
      date: source.time - pick(90) * dayLength,
    })
  const owners = new Map<string, string>()
  await agency.issue('tix_first')
  accepted(await calls.addPayment('pay_first', payment()))

  for (let step = 0; step < 200; step++) {
    source.time += pick(40) * 3_600_000
    const { records } = ledger()
    const someTicket = oneOf([...records.tickets.rows.slice(0, 8), ...records.tickets.deleted.slice(0, 2)]) ?? {
      uid: 'tix_none',
    }
    const paymentId =
      oneOf([...records.payments.rows.slice(0, 3), ...records.payments.deleted.slice(0, 2)])?.uid ?? 'pay_none'
    const [kind, uid] = oneOf([
      ['ticket', someTicket.uid],
      ['payment', paymentId],
    ] as const)
    const buy = {
      date: source.time,
      supplier: party(),
      soldTo: oneOf(['', agent]),
      item: 'Visa',
      detail: '',
      ref: '',
      mode: 'Bank',
    }
    const answer = await oneOf<() => Promise<unknown>>([
      () => calls.addTicket(`tix_${step}`, sale()),
      () => calls.addTicket(`tix_${step}`, sale()),
      () => calls.editTicket(someTicket.uid, { sell: 500 + amount(900), cost: amount(600), supplier: party() }),
      () => calls.saveTicketReissue(someTicket.uid, `tix_${step}`, sale()),
      () =>
        agency.refund(someTicket, {
          status: oneOf(['void', 'refunded', 'part_refund'] as const),
          rfCust: 100 + amount(500),
          rfSup: amount(500),
          rfPaid: amount(100),
        }),
      () => calls.revertTicketToIssued(someTicket.uid),
      () => calls.addPayment(`pay_${step}`, payment({ dir: dir(), party: party(), amount: amount(2_000) })),
      () => calls.editPayment(paymentId, { dir: dir(), party: party(), amount: amount(2_000) }),
      () =>
        calls.addBuy(`buy_${step}`, {
          ...buy,
          buy: amount(300),
          sale: pick(3) > 0 ? amount(400) : 0,
          paid: amount(200),
          received: buy.soldTo ? amount(200) : 0,
        }),
      () => calls.editBuy(oneOf(records.buys.rows)?.uid ?? '', { buy: 200 + amount(300), sale: 200 + amount(300) }),
      () =>
        calls.addExpense(`exp_${step}`, {
          date: source.time - pick(40) * dayLength,
          category: oneOf(['Rent', 'Tea']),
          desc: '',
          paidFrom: 'Cash',
          amount: 1 + amount(90),
          paid: pick(2) > 0,
        }),
      () => calls.editParty(party(), { opening: amount(900) - 450 }),
      () => calls.softDeleteDoc(kind, uid),
      () => calls.restoreDeletedDoc(kind, uid),
      () => calls.purgeDeletedDoc(kind, uid),
    ])()
    if (isRefused(answer)) continue

    const now = ledger()
    const clerks = new AgencyLedger({ ...now.records, seesCosts: false })
    for (const id of [agent, supplier]) {
      for (const side of sides) {
        const { balance, receivable, payable } = now.accountOf(id, side)
        for (const one of [now, clerks]) expect(ledgerRows(one, id, side).at(-1)?.balance ?? 0).toBeCloseTo(balance, 2)
        expect(receivable.total - receivable.advance - payable.total + payable.advance).toBeCloseTo(balance, 2)
      }
      expect(new AgencyLedger(now.records).accountOf(id).balance).toBe(now.accountOf(id).balance)
    }
    const [whole, asBuyer, asSupplier] = sides.map((side) => now.accountOf(agent, side).balance)
    expect(asBuyer + asSupplier).toBeCloseTo(whole, 2)
    const numbered = [
      ...now.records.tickets.rows.flatMap((one) => [
        [now.invoiceNo(one), one.uid],
        [now.creditNoteNo(one), one.uid],
      ]),
      ...now.records.payments.rows.map((one) => [now.voucherNo(one), one.uid]),
    ]
    const givenTwice = numbered.filter(
      ([number, owner]) => number && (owners.get(number) ?? owner) !== owners.set(number, owner).get(number),
    )
    expect(givenTwice).toEqual([])
  }
  for (const range of [allTime, ...periodsBefore(source.time)]) checkFigures(ledger(), range)
  expect(cashOf(ledger(), allTime)).toBe(roundedSum([...cashByMode(ledger()).values()], (sum) => sum))
  expect(owners.size).toBeGreaterThan(30)
  expect(agency.tx(wrongTallies)).toEqual([])
})
