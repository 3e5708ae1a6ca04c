import { expect, test } from 'vitest'
import { wrongTallies } from '#core/database/documents/tallies.ts'
import { accepted, isRefused } from '#core/database/refusal.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { AgencyLedger } from '#editions/ticketAgency/ledger/AgencyLedger.ts'
import { agingBuckets } from '#editions/ticketAgency/ledger/account.ts'
import { assignDocNumbers } from '#editions/ticketAgency/ledger/documentNumbers.ts'
import { allTime, roundedSum } from '#editions/ticketAgency/ledger/entries.ts'
import { ledgerRows } from '#editions/ticketAgency/ledger/ledgerRows.ts'
import { cashByMode, periodSummary } from '#editions/ticketAgency/ledger/periodFigures.ts'
import { dayBookRows } from '#editions/ticketAgency/reports/dayBook.ts'
import { tickets } from '#editions/ticketAgency/tickets/ticket.ts'
import { Random } from '../simulation/random.ts'
import { agent, supplier, testAgency } from './testAgency.ts'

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

test('a ticket whose party was deleted meanwhile is refused, and a party with entries is not deleted', async () => {
  const { calls, issue, ticket, ledger } = await testAgency()
  await issue('tix_1', { supplier: agent })
  await issue('tix_1', { supplier: agent })
  expect(isRefused(await calls.deleteParty(agent))).toBe(true)
  accepted(await calls.deleteParty(supplier))
  expect(isRefused(await calls.addTicket('tix_2', ticket()))).toBe(true)
  expect(ledger().records.tickets.rows).toHaveLength(1)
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
    source.time += 3_600_000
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
      () => calls.editPayment(paymentId, { dir: dir(), party: party() }),
      () =>
        calls.addBuy(`buy_${step}`, {
          ...buy,
          buy: amount(300),
          sale: amount(400),
          paid: amount(200),
          received: buy.soldTo ? amount(200) : 0,
        }),
      () => calls.editParty(party(), { opening: amount(900) - 450 }),
      () => calls.softDeleteDoc(kind, uid),
      () => calls.restoreDeletedDoc(kind, uid),
      () => calls.purgeDeletedDoc(kind, uid),
    ])()
    if (isRefused(answer)) continue

    const now = ledger()
    for (const id of [agent, supplier]) {
      const { balances, receivable, payable } = now.accountOf(id)
      expect(ledgerRows(now, id).at(-1)?.balance ?? 0).toBeCloseTo(balances[''], 2)
      expect(receivable.total - receivable.advance - payable.total + payable.advance).toBeCloseTo(balances[''], 2)
      expect(new AgencyLedger(now.records).accountOf(id).balances).toEqual(balances)
    }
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
  const dayBook = dayBookRows(ledger(), allTime)
  expect(roundedSum(dayBook, ({ profit }) => profit)).toBe(periodSummary(ledger(), allTime).net)
  expect(roundedSum(dayBook, ({ moneyIn, moneyOut }) => moneyIn - moneyOut)).toBe(
    roundedSum([...cashByMode(ledger()).values()], (sum) => sum),
  )
  expect(owners.size).toBeGreaterThan(30)
  expect(agency.tx(wrongTallies)).toEqual([])
})
