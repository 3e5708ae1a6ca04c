/*
 * Runs the ticket operations against a small agency of its own for each test and compares what
 * they leave behind. `agency.do` carries out a write and gives back its result or an object with
 * `refused`; it does not throw, so a refusal that a test does not look at shows only in the
 * figures after it. `agency.tx` reads records and the sums worked out from them: dues, party
 * balances, profit. In the balances a debit is positive and a credit negative. Most tests are a
 * sequence in which each expectation rests on the steps before it, so the order of calls is part
 * of what they check.
 */
import { expect, test } from 'vitest'
import { savedMeanwhile } from '#core/database/documents/savedMeanwhile.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { listAgencyRecords, recordsWhere, requireRecord } from '../../access/record.ts'
import { parties as clients } from '../../parties/party.ts'
import { periodProfit } from '../../posting/profit.ts'
import { testAgency } from '../../testAgency.ts'
import { invoices } from '../lineDocuments/documentFamilies.ts'
import { pricedLine } from '../lineDocuments/testLines.ts'
import { documentLeft, ticketPending, ticketRefundDue } from '../payments/openDues.ts'
import { partyBalanceOf } from '../payments/partyBalance.ts'
import { proposedRefund } from './proposedRefund.ts'
import { binEntries, type Ticket, ticketCredits, ticketPayments, tickets } from './ticket.ts'
import { ticketPassengers } from './ticketFacts.ts'

/**
 * Sells for 100,000 + 20,000 + 5000 = 125,000 and costs 120,000 without the markup, so an
 * untouched ticket earns 5000. The sums in the tests below build on these figures.
 */
const fare = { passenger_name: 'Ali', pnr_code: 'X7K2', net_fare: 100_000, taxes: 20_000, markup: 5000 }

/**
 * `ticket` reads the record anew at each call, so a test can hold an older reading next to the
 * current one. `payable` is the supplier's own line under account 2001. The source is given in
 * lower case with a space before it, to show that the operation trims and capitalises it.
 */
function withTicket(advance = 0) {
  const agency = testAgency()
  const supplier_id = agency.addSupplier('Sky')
  const route = { source: ' khi', destination: 'jed', trip_type: 'Return' }
  const terms = { pay_type: 'Credit', terms: 15, posting_date: '2025-01-20' }
  const id = agency.do.saveTicket({ ...fare, ...route, ...terms, supplier_id }, '', advance)
  const ticket = () => agency.tx((tx) => requireRecord(tx, tickets, id))
  return { agency, id, ticket, payable: `2001|${supplier_id}` }
}

test('a new ticket gets its price, sector and due date, and posts its advance and its cost', () => {
  const { agency, ticket, payable } = withTicket(50_000)
  // A return trip ends where it began, hence the third stop. The due date is the posting date plus
  // the 15 days of credit: 20 January + 15 = 4 February.
  expect(ticket()).toMatchObject({ sale_price: 125_000, sector: 'KHI-JED-KHI', due_date: '2025-02-04' })
  // The first account of a line is debited, the second credited. The sale price has no line of its
  // own: only the money received and the supplier's purchase are posted.
  expect(agency.lines()).toEqual([
    ['1001', '4001', 50_000, 'Ticket #1 advance'],
    ['5002', payable, 120_000, 'Supplier Sky purchase: Ticket X7K2 — Ali'],
  ])
})

test('a refund leaves the penalties, which a later correction of the name does not touch', () => {
  const { agency, id, ticket, payable } = withTicket(125_000)
  const refund = { status: 'Refunded', customerRefund: 90_000, supplierRefund: 90_000, mode: 'Bank Transfer' } as const
  // Both rounds carry the same key, so the second is recognised as a repeat and 60,000 goes out
  // once, not twice.
  for (const _ of [1, 2]) agency.do.refundTicket(id, { ...refund, payNow: 60_000, key: 'once' })
  // Only the name is passed. The due date is worked out anew only when the changes hold a
  // `pay_type`, so this save must leave it alone, as the last line of the test checks.
  agency.do.saveTicket({ passenger_name: 'Ali Raza' }, id)
  // The supplier is owed 120,000 - 90,000 = 30,000, the bank account has paid out 60,000, and of
  // the 125,000 received 65,000 is left on 4001.
  expect(agency.balances()).toMatchObject({ [payable]: -30_000, 1002: -60_000, 4001: -65_000 })
  expect(agency.tx((tx) => ticketRefundDue(tx, requireRecord(tx, tickets, id)))).toBe(30_000)
  // 90,000 credited less 60,000 paid leaves 30,000. An excess of 0.6 is already more than the
  // tolerance for rounding lets pass.
  expect(agency.do.payCreditNote(id, { amount: 30_000.6 })).toEqual({ refused: 'Amount 1 se Rs. 30,000 tak.' })
  // A second refund without the key is a new one: it replaces status and amounts but takes over
  // the number of the existing credit note, so `cn_no` stays 1.
  agency.do.refundTicket(id, { ...refund, status: 'Void', payNow: 0 })
  expect(ticket()).toMatchObject({ status: 'Void', cn_no: 1, due_date: '2025-02-04' })
})

test('of two who refund one passenger each, neither replaces the refund of the other', () => {
  const { agency, id, ticket } = withTicket(0)
  const [seen, refund] = [ticket(), { status: 'Refunded', customerRefund: 40_000, payNow: 0 } as const]
  agency.do.refundTicket(id, refund, seen)
  // `seen` was read before any refund, while the stored ticket has one by now. The differing
  // number of refund totals is what gives the stale form away.
  expect(agency.do.refundTicket(id, { ...refund, customerRefund: 30_000 }, seen)).toHaveProperty('refused')
  // The amount is the new total, not an addition: 40,000 for the first passenger and 30,000 for
  // the second make 70,000, sent with a fresh reading.
  agency.do.refundTicket(id, { ...refund, customerRefund: 70_000 }, ticket())
  expect(ticket()).toMatchObject({ rf_cust: 70_000 })
})

test('a customer is paid back no more than he has paid, though it came as an advance', () => {
  const agency = testAgency()
  const client_id = agency.addParty('Noor')
  // The money comes in before the ticket exists, so it reaches the ticket from the party's account
  // and not as an advance taken on the sale.
  agency.do.receivePartyPayment(client_id, { amount: 10_000 })
  const id = agency.do.saveTicket({ passenger_name: 'Ali', markup: 10_000, client_id })
  const refund = { status: 'Refunded', customerRefund: 8000 } as const
  expect(agency.tx((tx) => proposedRefund(tx, requireRecord(tx, tickets, id), 8000).payNow)).toBe(8000)
  const refused = { refused: 'Pay Now received raqam (Rs. 10,000) se zyada nahi ho sakta.' }
  expect(agency.do.refundTicket(id, { ...refund, payNow: 10_000.6 })).toEqual(refused)
  agency.do.refundTicket(id, { ...refund, payNow: 5000 })
  agency.do.payCreditNote(id, { amount: 3000 })
  // 10,000 - 5000 - 3000 = 2000 stays in cash. That equals the part of the price that was not
  // refunded, 10,000 - 8000, so the customer's balance is 0.
  expect(agency.balances()).toMatchObject({ 1001: 2000 })
  expect(agency.tx((tx) => partyBalanceOf(tx, requireRecord(tx, clients, client_id)))).toBe(0)
})

test('a ticket whose receipt was deleted after a refund was paid out is refunded further', () => {
  const agency = testAgency()
  const client_id = agency.addParty('Noor')
  const id = agency.do.saveTicket({ passenger_name: 'Ali', markup: 10_000, client_id })
  agency.do.receivePartyPayment(client_id, { amount: 10_000 })
  agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 5000, payNow: 5000 })
  // Money paid back is a payment of the ticket too, but carries a `pv` number. The filter on `rv`
  // picks the receipt alone, so the payout of 5000 stays.
  const receipts = agency.tx((tx) => recordsWhere(tx, ticketPayments, 'ticket_id', id)).filter(({ rv }) => rv > 0)
  agency.do.deleteKhataEntry(receipts.map(({ uid }) => uid))
  // With the receipt gone, what was paid for the ticket can come out below zero. `refundTicket`
  // counts that as 0; without this floor even a `payNow` of 0 would be over the limit.
  agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 10_000, payNow: 0 })
  expect(agency.tx((tx) => requireRecord(tx, tickets, id)).rf_cust).toBe(10_000)
})

test('what comes back to a walk-in from a cheaper ticket needs an account to stand in', () => {
  const agency = testAgency()
  const id = agency.do.saveTicket({ passenger_name: 'Ali', markup: 5000 }, '', 4500)
  // At 4000 the 4500 already received would leave 500 over, and a ticket without a party has no
  // account to hold it. At 4500 nothing is left over, so the next save passes.
  expect(agency.do.saveTicket({ markup: 4000 }, id)).toHaveProperty('refused')
  expect(agency.do.saveTicket({ markup: 4500 }, id)).toBe(id)
  const noor = agency.addParty('Noor')
  expect(agency.do.saveTicket({ markup: 4000, client_id: noor }, id)).toBe(id)
  // With Noor on the ticket the extra 500 stood in her account. Taking her off would make it
  // nobody's money again, so this is refused although the price does not change.
  expect(agency.do.saveTicket({ client_id: '' }, id)).toHaveProperty('refused')
})

test('a second refund leaves the day of the first as it was', () => {
  const { agency, id } = withTicket()
  const profits = ['2025-01-20', '2026-01-10', '2026-01-11']
  const earned = () => profits.map((date) => agency.tx((tx) => periodProfit(tx, date)))
  const refund = (day: string, customerRefund: number, supplierRefund: number) => {
    // The refund is dated by the agency's clock, so the test moves the clock to the wanted day
    // before each refund.
    agency.source.time = Date.parse(`${day}T12:00`)
    agency.do.refundTicket(id, { status: 'Refunded', customerRefund, supplierRefund, payNow: 0 })
    return earned()
  }
  // The sale earns 125,000 - 120,000 = 5000 on its own day. The first refund gives back 60,000 and
  // recovers 50,000, a loss of 10,000 on the day it is made.
  expect(refund(profits[1], 60_000, 50_000)).toEqual([5000, -10_000, 0])
  // Only the difference to the earlier totals falls on the second day: 70,000 more from the
  // supplier less 65,000 more to the customer gives 5000. The day before keeps its -10,000.
  expect(refund(profits[2], 125_000, 120_000)).toEqual([5000, -10_000, 5000])
  expect(agency.tx((tx) => ticketCredits(tx, requireRecord(tx, tickets, id)))).toEqual([
    { date: profits[1], credit: 60_000 },
    { date: profits[2], credit: 65_000 },
  ])
  // no refund comes before its sale
  agency.do.saveTicket({ posting_date: profits[2] }, id)
  // Sale and both refunds now count on the last day, where 5000 - 10,000 + 5000 makes 0.
  expect(earned()).toEqual([0, 0, 0])
})

test('what was received for a refunded ticket is owed back until it is paid, whatever else the customer owes', () => {
  const agency = testAgency()
  const client_id = agency.addParty('Noor')
  const sell = (markup: number, advance = 0) =>
    agency.do.saveTicket({ passenger_name: 'Ali', markup, client_id }, '', advance)
  const first = sell(100_000, 100_000)
  agency.do.refundTicket(first, { status: 'Refunded', customerRefund: 100_000, payNow: 0 })
  const values = { type: 'refund', customer_id: client_id, lines: [pricedLine('ticket', 5000, 0)] }
  const note = agency.do.saveDocument({ prefix: 'inv_', values })
  const due = () =>
    agency.tx((tx) => [
      ticketRefundDue(tx, requireRecord(tx, tickets, first)),
      documentLeft(tx, requireRecord(tx, invoices, note)),
    ])
  // Two debts to the same customer: 100,000 received for the refunded ticket, and 5000 on a refund
  // note that belongs to no paid ticket. The new sale that follows tells them apart.
  expect(due()).toEqual([100_000, 5000])
  const second = sell(60_000)
  // a refund note names no ticket that was paid
  expect(due()).toEqual([100_000, 0])
  // The note's 5000 is set against the new ticket, 60,000 - 5000 = 55,000. The 100,000 is not used
  // for it and must be paid out.
  expect(agency.tx((tx) => ticketPending(tx, requireRecord(tx, tickets, second)))).toBe(55_000)
  agency.do.payCreditNote(first, { amount: 100_000 })
  agency.do.receivePartyPayment(client_id, { amount: 55_000 })
  expect(due()).toEqual([0, 0])
  expect(agency.tx((tx) => partyBalanceOf(tx, requireRecord(tx, clients, client_id)))).toBe(0)
})

test('money is paid back on the refunded ticket for which it was paid, not on a newer one', () => {
  const agency = testAgency()
  const client_id = agency.addParty('Noor')
  // Two tickets of equal price, both refunded in full, but only the first was paid. Sharing the
  // money out by age or amount alone could put the 10,000 on the wrong one.
  const ids = [10_000, 0].map((advance) => {
    const id = agency.do.saveTicket({ passenger_name: 'Ali', markup: 10_000, client_id }, '', advance)
    agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 10_000, payNow: 0 })
    return id
  })
  const due = ids.map((id) => agency.tx((tx) => ticketRefundDue(tx, requireRecord(tx, tickets, id))))
  expect(due).toEqual([10_000, 0])
  // The price may not drop below the refund already granted: 9000 is less than 10,000.
  expect(agency.do.saveTicket({ markup: 9000 }, ids[0])).toHaveProperty('refused')
})

test('a form that was open while somebody else added a passenger or a flight does not undo it', () => {
  const { agency, id, ticket } = withTicket()
  const alone = ticket()
  // Copies the passenger row of the old reading and changes just the name, so the lists differ in
  // nothing but who travels.
  const family = (...names: string[]) => ({
    pax: ['Ali', ...names].map((name) => ({ ...ticketPassengers(alone)[0], name })),
  })
  const segs = [{ flight: 'SV701', from: 'KHI', to: 'JED', date: '', time: '' }]
  const save = (changes: object, seen: Ticket) =>
    refusalOf(agency.do.saveTicket(changes, id, 0, seen) as unknown as object)
  // Plays the other user. Without a `seen` reading the check for newer rows is skipped, so this
  // save goes through.
  agency.do.saveTicket({ ...family('Sana'), segs }, id)
  // A passport number counts as a change to the passengers, whose list has grown since. The
  // description further down touches neither list, so the same old reading is good enough for it.
  expect(save({ passport_no: 'AB1234567' }, alone)).toBe(savedMeanwhile)
  expect(save(family('Bilal'), alone)).toBe(savedMeanwhile)
  expect(save({ segs: [...segs, ...segs] }, alone)).toBe(savedMeanwhile)
  expect(save({ description: 'Aisle' }, alone)).toBe(undefined)
  expect(save(family('Sana', 'Bilal'), ticket())).toBe(undefined)
  expect(ticket()).toMatchObject({
    description: 'Aisle',
    segs,
    pax: [{ name: 'Ali' }, { name: 'Sana' }, { name: 'Bilal' }],
  })
})

test('a ticket set to "Void" by hand earns what was received for it', () => {
  const { agency, id } = withTicket(7000)
  agency.do.saveTicket({ status: 'Void' }, id)
  // The status was set by a plain save, so there is no refund to subtract, and neither price nor
  // cost counts any more: the 7000 received is the whole profit of the month.
  expect(agency.tx((tx) => periodProfit(tx, '2025-01'))).toBe(7000)
})

test('a restored ticket has its payments under their old numbers, which were not given out again meanwhile', () => {
  const { agency, id } = withTicket(50_000)
  agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 100_000, supplierRefund: 0, payNow: 10_000 })
  const before = agency.balances()
  agency.do.deleteTicket(id)
  expect(agency.balances()).toEqual({})
  const [entry] = agency.tx((tx) => listAgencyRecords(tx, binEntries))
  // Uses up receipt number 2 and deletes its ticket at once. The payment made later must therefore
  // get 3, not 2 and not the restored ticket's 1.
  agency.do.deleteTicket(agency.do.saveTicket(fare, '', 1))
  const restored = agency.do.restoreTicket(entry.uid)
  // The first restore takes the entry out of the bin, so a second one cannot bring the same
  // payments back twice.
  expect(agency.do.restoreTicket(entry.uid)).toHaveProperty('refused')
  expect(agency.balances()).toEqual(before)
  agency.do.receiveTicketPayment(agency.do.saveTicket(fare), { amount: 5 })
  expect(agency.tx((tx) => listAgencyRecords(tx, ticketPayments))).toMatchObject([
    { rv: 3 },
    { ticket_id: restored, pv: 1, amount_received: -10_000 },
    { ticket_id: restored, rv: 1, amount_received: 50_000 },
  ])
})

test('money taken on a ticket goes with it to another party, and a share of a voucher stays with its payer', () => {
  const agency = testAgency()
  const parties = [agency.addParty('Madni'), agency.addParty('Noor')]
  const id = agency.do.saveTicket({ passenger_name: 'Ali', markup: 30_000, client_id: parties[0] }, '', 10_000)
  // Paid by cheque, this goes to account 1002, which keeps it apart from the advance of 10,000 on
  // 1001.
  agency.do.receivePartyPayment(parties[0], { amount: 5000, mode: 'Cheque' })
  const owed = () => agency.tx((tx) => parties.map((party) => partyBalanceOf(tx, requireRecord(tx, clients, party))))
  agency.do.saveTicket({ client_id: parties[1] }, id)
  // The advance moves with the ticket, so Noor owes 30,000 - 10,000 = 20,000. Madni keeps the 5000
  // of his voucher as credit.
  expect(owed()).toEqual([-5000, 20_000])
  const [payment] = agency.tx((tx) => listAgencyRecords(tx, ticketPayments))
  expect(payment).toMatchObject({ client_id: parties[1], amount_received: 10_000 })
  agency.do.deleteTicket(id)
  // The advance was taken on the ticket itself and is withdrawn with it, leaving Noor at 0. The
  // voucher does not depend on the ticket and stays.
  expect(owed()).toEqual([-5000, 0])
  const [entry] = agency.tx((tx) => listAgencyRecords(tx, binEntries))
  agency.do.restoreTicket(entry.uid)
  expect(owed()).toEqual([-5000, 20_000])
  expect(agency.balances()).toMatchObject({ 1001: 10_000, 1002: 5000 })
})

test('of a deleted ticket its payer keeps what his receipt voucher paid for it and has not come back to him', () => {
  const agency = testAgency()
  const client_id = agency.addParty('Noor')
  const id = agency.do.saveTicket({ passenger_name: 'Ali', markup: 12_000, client_id })
  agency.do.receivePartyPayment(client_id, { amount: 12_000 })
  agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 12_000, payNow: 5000 })
  const figures = () => [
    agency.balances()['1001'],
    agency.tx((tx) => partyBalanceOf(tx, requireRecord(tx, clients, client_id))),
  ]
  // Sale and refund cancel out, so the customer has 12,000 - 5000 = 7000 to his credit, and the
  // same sum lies in cash. Neither deleting nor restoring the ticket may shift this.
  expect(figures()).toEqual([7000, -7000])
  agency.do.deleteTicket(id)
  expect(figures()).toEqual([7000, -7000])
  agency.do.restoreTicket(agency.tx((tx) => listAgencyRecords(tx, binEntries))[0].uid)
  expect(figures()).toEqual([7000, -7000])
})

test.each(['before', 'after'])(
  'what a party had paid %s it bought a ticket, and got back for it, stays booked when the ticket is deleted',
  (when) => {
    const agency = testAgency()
    const client_id = agency.addParty('Noor')
    // Receipt and payout use different accounts, so each can be seen to survive on its own: 1000
    // in 1002, -600 in 1001, and 600 - 1000 = -400 for the party.
    const receive = () => agency.do.receivePartyPayment(client_id, { amount: 1000, mode: 'Cheque' })
    if (when === 'before') receive()
    const id = agency.do.saveTicket({ passenger_name: 'Ali', markup: 1000, client_id })
    if (when === 'after') receive()
    agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 1000, payNow: 600 })
    const expectBooked = () => {
      expect(agency.balances()).toMatchObject({ 1001: -600, 1002: 1000 })
      expect(agency.tx((tx) => partyBalanceOf(tx, requireRecord(tx, clients, client_id)))).toBe(-400)
    }
    agency.do.deleteTicket(id)
    expectBooked()
    agency.do.restoreTicket(agency.tx((tx) => listAgencyRecords(tx, binEntries))[0].uid)
    expectBooked()
  },
)

test('also who was deleted meanwhile keeps it, and is there again', () => {
  const agency = testAgency()
  const client_id = agency.addParty('Noor')
  const id = agency.do.saveTicket({ passenger_name: 'Ali', markup: 12_000, client_id })
  agency.do.receivePartyPayment(client_id, { amount: 12_000 })
  agency.do.deleteClient(client_id)
  agency.do.deleteTicket(id)
  // Deleting the ticket gives the 12,000 back to its payer as credit, so his deleted record has to
  // return; otherwise `requireRecord` would not find him.
  expect(agency.tx((tx) => partyBalanceOf(tx, requireRecord(tx, clients, client_id)))).toBe(-12_000)
})

test('a reissue is one step: refused, it leaves the old ticket as it was', () => {
  const { agency, id, ticket } = withTicket()
  const charges = { passenger_name: 'Ali', net_fare: 3000, markup: 1000 }
  const as = { newId: tickets.newId() }
  // The charges come to 4000. The new ticket is stored before this check refuses, so the refusal
  // has to undo it: were it still there, the next call with the same id would take the reissue as
  // done and leave the old ticket "Issued".
  expect(agency.do.reissueTicket(id, charges, as, 4000.6)).toEqual({ refused: 'Received amount sale se zyada hai.' })
  expect(ticket().status).toBe('Issued')
  // The second round finds a ticket under `newId` and returns at once, so the 4000 is taken once.
  // A different id, as in the next call, is a second reissue and is refused.
  for (const _ of [1, 2]) agency.do.reissueTicket(id, charges, as, 4000)
  expect(agency.do.reissueTicket(id, charges, { newId: tickets.newId() })).toHaveProperty('refused')
  expect(ticket()).toMatchObject({ status: 'Reissued', reissued_to: as.newId })
  agency.do.deleteTicket(as.newId)
  expect(ticket()).toMatchObject({ status: 'Issued', reissued_to: '' })
  const [entry] = agency.tx((tx) => listAgencyRecords(tx, binEntries))
  // The restored ticket has a new key, so `as` must follow it for the steps below.
  as.newId = String(agency.do.restoreTicket(entry.uid))
  expect(ticket()).toMatchObject({ status: 'Reissued', reissued_to: as.newId })
  const next = { newId: tickets.newId() }
  expect(agency.do.reissueTicket(as.newId, { passenger_name: 'Ali' }, next)).toEqual({ refused: 'Sale price likhein.' })
  agency.do.reissueTicket(as.newId, { passenger_name: 'Ali', markup: 500 }, next)
  expect(agency.balances()).toMatchObject({ 1001: 4000, 5002: 120_000 })
  // deleted and restored, a ticket has another key, by which its reissue finds it
  agency.do.deleteTicket(as.newId)
  const again = String(agency.do.restoreTicket(agency.tx((tx) => listAgencyRecords(tx, binEntries))[0].uid))
  // Works only if restoring rewrote `reissued_from` on the later ticket to the new key. Otherwise
  // the restored ticket would not be found as its predecessor and would stay "Reissued".
  agency.do.deleteTicket(next.newId)
  expect(agency.tx((tx) => requireRecord(tx, tickets, again)).status).toBe('Issued')
})

test('of a ticket that was reissued twice the middle one is deleted and comes back, and the first stays reissued', () => {
  const { agency, id } = withTicket()
  const reissue = (old: string) =>
    String(agency.do.reissueTicket(old, { passenger_name: 'Ali', markup: 500 }, { newId: tickets.newId() }))
  const middle = reissue(id)
  const last = reissue(middle)
  // Follows the reissues from the first ticket and counts a link only when both ends name each
  // other, so a link mended on one side alone cuts the list short.
  const chain = () =>
    agency.tx((tx) => {
      const found = listAgencyRecords(tx, tickets)
      const after = ({ uid, reissued_to }: Ticket): string[] => {
        const next = found.find((ticket) => ticket.uid === reissued_to && ticket.reissued_from === uid)
        return next ? [next.status, ...after(next)] : []
      }
      const first = requireRecord(tx, tickets, id)
      return [first.status, ...after(first)]
    })
  expect(chain()).toEqual(['Reissued', 'Reissued', 'Issued'])
  agency.do.deleteTicket(middle)
  // Deleting the middle ticket joins its neighbours directly; restoring it puts it back between
  // them.
  expect(chain()).toEqual(['Reissued', 'Issued'])
  agency.do.restoreTicket(agency.tx((tx) => listAgencyRecords(tx, binEntries))[0].uid)
  expect(chain()).toEqual(['Reissued', 'Reissued', 'Issued'])
  agency.do.deleteTicket(last)
  expect(chain()).toEqual(['Reissued', 'Issued'])
})

test('a refunded ticket comes back refunded, though its reissue is gone', () => {
  const { agency, id } = withTicket()
  const later = tickets.newId()
  agency.do.reissueTicket(id, { passenger_name: 'Ali', markup: 500 }, { newId: later })
  agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 125_000, payNow: 0 })
  // The reissue goes first, so when the original is restored its `reissued_to` leads nowhere. That
  // resets a ticket to "Issued" only if its status is "Reissued", and this one is "Refunded".
  for (const one of [later, id]) agency.do.deleteTicket(one)
  const copies = agency.tx((tx) => listAgencyRecords(tx, binEntries))
  // The bin holds both tickets; the price tells the original, 125,000, from its reissue, 500.
  const copy = copies.find(({ data }) => data.sale_price === 125_000)!
  const restored = String(agency.do.restoreTicket(copy.uid))
  expect(agency.tx((tx) => requireRecord(tx, tickets, restored).status)).toBe('Refunded')
})

test('staff get no further than their rights, and only an Admin empties the bin', () => {
  const { agency, id } = withTicket(125_000)
  // Seeing and deleting are allowed, saving and refunding are not. Deleting a ticket needs just
  // `tickets:d`, while emptying the bin asks for the owner, so that right does not reach it.
  agency.workWith('tickets:v', 'tickets:d')
  const refund = { status: 'Void', customerRefund: 1, payNow: 0 } as const
  for (const answer of [agency.do.saveTicket(fare), agency.do.refundTicket(id, refund)])
    expect(answer).toEqual({ refused: 'Aap ko is ki ijazat nahi' })
  agency.do.deleteTicket(id)
  const [entry] = agency.tx((tx) => listAgencyRecords(tx, binEntries))
  expect(agency.do.purgeBinEntry(entry.uid)).toEqual({ refused: 'Yeh kaam sirf Admin kar sakta hai' })
})
