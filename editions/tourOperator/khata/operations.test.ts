/*
 * Plays whole khata stories through the agency's calls and checks what is left: balances, open
 * dues, posted lines and listed records. Many cases concern one person who is client and supplier
 * at once, joined by `sup_link`, whose two accounts are set off against each other. Writes go
 * through `agency.do`, while `agency.tx` mostly reads the state between them. The order of calls
 * within a test matters, because receipts, codes and reversals depend on what was saved before.
 */
import { expect, test } from 'vitest'
import { refusalOf } from '#core/database/refusal.ts'
import { listAgencyRecords, requireRecord } from '../access/record.ts'
import { repostAfterPull } from '../accounts/repostAfterPull.ts'
import { parties, partyReceipts } from '../parties/party.ts'
import { remainingPayable, supplierPayments, suppliers } from '../parties/supplier.ts'
import { type TestAgency, testAgency } from '../testAgency.ts'
import { findDocument } from '../travel/lineDocuments/documentFamilies.ts'
import { documentLeft, openDues, ticketRefundDue } from '../travel/payments/openDues.ts'
import { partyBalanceOf } from '../travel/payments/partyBalance.ts'
import { ticketPayments, tickets } from '../travel/tickets/ticket.ts'

/**
 * One visa sold for 15,000 with no cost, so each invoice that uses it amounts to 15,000.
 */
const line = { cat: 'visa', sup: '', buy: 0, sell: 15_000, desc: '', detail: '', qty: 1, rate: '' }

// The refund of 15,000 covers the opening of 5000 and 10,000 of the ticket, which has 12,000 left
// after the 8000 paid. The receipt of 40,000 then pays 2000 on the ticket and 15,000 on the visa,
// and 23,000 remains as an advance. The ticket comes first by its date, although it was saved
// last.
test('a receipt pays what a refund has left of the opening and the oldest bills, and the rest is an advance', () => {
  const agency = testAgency()
  const id = agency.do.saveClient({ name: 'Noor', opening: 5000 })
  const invoice = (type: string, date: string) =>
    agency.do.saveDocument({ prefix: 'inv_', values: { type, date, customer_id: id, lines: [line] } })
  invoice('visa', '2025-01-10')
  invoice('refund', '2025-01-01')
  agency.do.saveTicket({ passenger_name: 'Ali', markup: 20_000, client_id: id, posting_date: '2025-01-05' }, '', 8000)
  const payment = { amount: 40_000, key: 'once' }
  expect(agency.do.receivePartyPayment(id, payment)).toEqual({ rv: 2, count: 3 })
  // The same key again must post nothing: a second receipt would add further lines and lower the
  // balance by another 40,000.
  agency.do.receivePartyPayment(id, payment)
  expect(agency.lines().slice(4)).toEqual([
    ['1001', `4001|${id}`, 2000, 'RV-2 Noor: ticket #1'],
    ['1001', `1100|${id}`, 15_000, 'RV-2 Noor: VIS-INV-0001'],
    ['1001', `1100|${id}`, 23_000, 'RV-2 Noor: advance'],
  ])
  expect(agency.tx((tx) => partyBalanceOf(tx, requireRecord(tx, parties, id)))).toBe(-23_000)
})

test('an opening that changes sides is reversed and posted anew; an unchanged one posts nothing', () => {
  const agency = testAgency()
  const id = agency.do.saveClient({ name: 'Noor', opening: 10_000 })
  // Dr repeats what the first save had already posted and so adds no line. Cr then takes the old
  // opening back and posts it on the other side.
  for (const opening_side of ['Dr', 'Cr'] as const) agency.do.saveClient({ opening: 10_000, opening_side }, id)
  expect(agency.lines()).toEqual([
    [`1100|${id}`, '3001', 10_000, 'Opening balance (Lena): Noor'],
    ['3001', `1100|${id}`, 10_000, 'Reversal: opening of Noor edited'],
    ['3001', `2001|${id}`, 10_000, 'Opening balance (Dena): Noor'],
  ])
})

test('a code is never given twice, and a namesake needs a city or a phone of its own', () => {
  const agency = testAgency()
  const agent = { name: 'Noor', party_type: 'Agent' } as const
  // The deleted agent has used up AG-001, so the next one gets AG-002. The third save is refused
  // as a namesake and takes no number, which leaves AG-003 for the one in Multan.
  agency.do.deleteClient(agency.do.saveClient(agent))
  agency.do.saveClient(agent)
  expect(agency.do.saveClient(agent)).toHaveProperty('refused')
  agency.do.saveClient({ ...agent, city: 'Multan' })
  expect(agency.tx((tx) => listAgencyRecords(tx, parties)).map(({ code }) => code)).toEqual(['AG-003', 'AG-002'])
})

test('no short form opens a second khata for a known name, which only a phone of its own tells apart', () => {
  const agency = testAgency()
  // The small letter and the trailing space must not hide that this is the known name.
  const typed = { name: 'noor ', contact: '' }
  const saves = [
    agency.do.saveClientDetails,
    agency.do.quickClient,
    (values: typeof typed) => agency.do.quickSupplier({ ...values, service_type: 'Hotel' }),
  ]
  agency.addParty('Noor')
  agency.addSupplier('Noor')
  for (const save of saves) expect(refusalOf(save(typed))).toContain('pehle se mojood')
  // `at` ends each phone with another digit, so the three saves do not collide with one another.
  for (const [at, save] of saves.entries())
    expect(refusalOf(save({ ...typed, contact: `0300-123456${at}` }))).toBe(undefined)
})

test('a client who is made a supplier is the one of his name and phone, or his own of before, and nobody else', () => {
  const agency = testAgency()
  const supplier = agency.do.saveSupplier({ name: 'Noor', contact: '0300-1234567', city: 'Multan' })
  const client = agency.do.saveClient({ name: 'noor' })
  // The name alone fits, but the client has no phone yet to prove that he is the same person.
  expect(agency.do.ensureSupplierForClient(client)).toHaveProperty('refused')
  // The two spellings of the phone count as one number, so the client is joined with the existing
  // supplier and takes over his city.
  agency.do.saveClient({ contact: '+92 300 1234567' }, client, true)
  expect(agency.tx((tx) => requireRecord(tx, parties, client))).toMatchObject({ sup_link: supplier, city: 'Multan' })

  // This Noor gives no phone, so he gets a supplier of his own instead of the one in Multan. After
  // saving him with false, asking again must return that same supplier and not create another.
  const other = agency.do.saveClient({ name: 'Noor', city: 'Lahore' })
  const own = agency.do.ensureSupplierForClient(other)
  agency.do.saveClient({}, other, false)
  expect([own === supplier, agency.do.ensureSupplierForClient(other)]).toEqual([false, own])
})

test('a supplier who is sold something is the client of his name and phone, and gets no second khata beside him', () => {
  const agency = testAgency()
  const client = agency.do.saveClient({ name: 'noor', contact: '+92 300 1234567' })
  // Two suppliers share name and phone and differ only by city. The one asked for, in Lahore, must
  // be linked to the existing client.
  const [supplier] = ['Lahore', 'Multan'].map((city) =>
    agency.do.saveSupplier({ name: 'Noor', contact: '0300-1234567', city }),
  )
  expect(agency.do.addClientForSupplier(supplier)).toBe(client)
  expect(agency.tx((tx) => requireRecord(tx, parties, client))).toMatchObject({ sup_link: supplier })
  agency.addParty('Madni')
  expect(agency.do.addClientForSupplier(agency.addSupplier('Madni'))).toHaveProperty('refused')
})

// Both clients are saved with the same name and phone, the second after the first was deleted. The
// refund of 900 brings the first back with -900, and the supplier's 500 counts for the second
// alone; counted for both, the first would stand at -1400.
test('a supplier who was joined with a new client is not also that of the deleted one who comes back', () => {
  const agency = testAgency()
  const noor = { name: 'Noor', contact: '0300-1234567' }
  const first = agency.do.saveClient(noor, '', true)
  const ticket = agency.do.saveTicket({ passenger_name: 'Ali', markup: 900, client_id: first }, '', 900)
  agency.do.deleteClientRecord(first)
  const second = agency.do.saveClient(noor, '', true)
  const { sup_link } = agency.tx((tx) => requireRecord(tx, parties, second))
  agency.do.saveSupplier({ opening_payable: 500 }, sup_link)
  agency.do.refundTicket(ticket, { status: 'Refunded', customerRefund: 900, payNow: 0 })
  const balances = [first, second].map((id) => agency.tx((tx) => partyBalanceOf(tx, requireRecord(tx, parties, id))))
  expect(balances).toEqual([-900, -500])
})

// The payment record comes from a voucher, so removing it as a khata entry is refused. Once it is
// deleted as a supplier payment, deleting the voucher too must not put the 50,000 back a second
// time.
test("a voucher's payment goes back into the bank it came from, and only once", () => {
  const agency = testAgency()
  const rows = [
    { acc: `2001|${agency.addSupplier('Sky')}`, dr: 50_000, cr: 0, desc: '' },
    { acc: '1002', dr: 0, cr: 50_000, desc: '' },
  ]
  const voucher = agency.do.saveJournal({ type: 'BP', rows })
  const [{ uid }] = agency.tx((tx) => listAgencyRecords(tx, supplierPayments))
  expect(agency.do.deleteKhataEntry([uid])).toHaveProperty('refused')
  agency.do.deleteSupplierPayment(uid)
  expect(agency.balances()).toEqual({})
  agency.do.deleteEntryVoucher(voucher)
  expect(agency.balances()).toEqual({})
})

// He is owed 1000 + 2000 + 9000 = 12,000 in all. Paying 4000 settles the 1000 and the 2000 and
// takes 1000 off the refund, leaving 8000. One rupee more than the total stays wholly on the
// supplier's side, 1000 - 12,001 = -11,001, and the refund remains open.
test.each([
  { amount: 12_000, payable: 0, refund: 0 },
  { amount: 4000, payable: 0, refund: 8000 },
  { amount: 12_001, payable: -11_001, refund: 9000 },
])('a supplier who is owed 1000, and as a client 2000 and a refund of 9000, is paid $amount', ({ amount, ...left }) => {
  const agency = testAgency()
  const client_id = agency.do.saveClient({ name: 'Noor', opening: 2000, opening_side: 'Cr' }, '', true)
  const { sup_link } = agency.tx((tx) => requireRecord(tx, parties, client_id))
  agency.do.saveSupplier({ opening_payable: 1000 }, sup_link)
  const id = agency.do.saveTicket({ passenger_name: 'Ali', markup: 9000, client_id }, '', 9000)
  agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 9000, payNow: 0 })
  // The button is pressed twice with one key, and the cash check below expects a single payment:
  // 9000 came in for the ticket and `amount` went out once.
  for (const _press of [1, 2]) agency.do.paySupplier(sup_link, { amount, key: 'once' })
  const refund = agency.tx((tx) => ticketRefundDue(tx, requireRecord(tx, tickets, id)))
  expect({ refund, payable: agency.tx((tx) => remainingPayable(tx, sup_link)) }).toEqual(left)
  expect(agency.balances()[1001]).toBe(9000 - amount)
})

// Nothing is owed to him as a supplier, so the whole 5000 goes against his refund invoice of
// 15,000 and 10,000 is left.
test('what a supplier is paid beyond his account pays the refund invoice that he has as a client', () => {
  const agency = testAgency()
  const customer_id = agency.do.saveClient({ name: 'Noor' }, '', true)
  const { sup_link } = agency.tx((tx) => requireRecord(tx, parties, customer_id))
  const id = agency.do.saveDocument({ prefix: 'inv_', values: { type: 'refund', customer_id, lines: [line] } })
  agency.do.paySupplier(sup_link, { amount: 5000 })
  const left = agency.tx((tx) => [documentLeft(tx, findDocument(tx, id)!), remainingPayable(tx, sup_link)])
  expect(left).toEqual([10_000, 0])
})

/** Noor is an agent and a supplier; each time his khata is settled in the end. */
const settled: [string, (calls: TestAgency['do'], client_id: string, supplier_id: string) => unknown][] = [
  [
    'he pays what he owes less what he is owed',
    (calls, client_id, supplier_id) => {
      calls.saveTicket({ passenger_name: 'Ali', markup: 900, client_id })
      // Sana's ticket has no client and is paid in full, so all it leaves open is the 300 for the
      // supplier. Against Ali's 900 that makes 600 to receive.
      calls.saveTicket({ passenger_name: 'Sana', net_fare: 300, supplier_id }, '', 300)
      calls.receivePartyPayment(client_id, { amount: 600 })
    },
  ],
  [
    'he is paid what he is owed less what he owes',
    (calls, client_id, supplier_id) => {
      // The sides are swapped: 300 owed by him against 900 owed to him, so 600 is paid out.
      calls.saveTicket({ passenger_name: 'Ali', markup: 300, client_id })
      calls.saveTicket({ passenger_name: 'Sana', net_fare: 900, supplier_id }, '', 900)
      calls.paySupplier(supplier_id, { amount: 600 })
    },
  ],
  [
    'the same by a ledger entry',
    (calls, client_id, supplier_id) => {
      calls.saveTicket({ passenger_name: 'Ali', markup: 300, client_id })
      calls.saveTicket({ passenger_name: 'Sana', net_fare: 900, supplier_id }, '', 900)
      calls.postManualEntry({ debit: `2001|${supplier_id}`, credit: '1001', amount: 600, desc: 'Hisab' })
    },
  ],
  [
    'his advance goes back',
    (calls, client_id, supplier_id) => {
      // No bill exists here, so the 900 is purely an advance, and paying it out as to a supplier
      // must clear it.
      calls.receiveClientPayment(client_id, { amount: 900 })
      calls.paySupplier(supplier_id, { amount: 900 })
    },
  ],
  [
    'he gives back what he was paid too much',
    (calls, client_id, supplier_id) => {
      calls.paySupplier(supplier_id, { amount: 900 })
      calls.receivePartyPayment(client_id, { amount: 900 })
    },
  ],
]

test.each(settled)('one who is both owes nothing on either side, and then his next ticket: %s', (_, play) => {
  const agency = testAgency()
  const client_id = agency.do.saveClient({ name: 'Noor' }, '', true)
  const noor = agency.tx((tx) => requireRecord(tx, parties, client_id))
  play(agency.do, client_id, noor.sup_link)
  // The next ticket shows whether anything was left over: a forgotten advance would make its due
  // smaller than 400, and an unsettled bill would add a second due.
  agency.do.saveTicket({ passenger_name: 'Hira', markup: 400, client_id })
  const [payable, dues] = agency.tx((tx) => [remainingPayable(tx, noor.sup_link), openDues(tx, noor)])
  expect([payable, dues.map(({ amount }) => amount)]).toEqual([0, [400]])
})

// He owes 900 and is owed 300, so 600 settles both sides. Taking the payment back must reopen
// both, first for a receipt and then for a voucher with the same amounts.
test('what a payment has set off on both sides of a khata goes with it', () => {
  const agency = testAgency()
  const client_id = agency.do.saveClient({ name: 'Noor', opening: 900 }, '', true)
  const noor = agency.tx((tx) => requireRecord(tx, parties, client_id))
  agency.do.saveSupplier({ opening_payable: 300 }, noor.sup_link)
  const open = () => agency.tx((tx) => [partyBalanceOf(tx, noor, true), remainingPayable(tx, noor.sup_link)])
  // Only receipts with an empty `src` are deleted by hand here.
  const receipts = () => agency.tx((tx) => listAgencyRecords(tx, partyReceipts)).filter(({ src }) => !src)
  const rows = [
    { acc: '1001', desc: '', dr: 600, cr: 0 },
    { acc: `1100|${client_id}`, desc: '', dr: 0, cr: 600 },
  ]

  agency.do.receivePartyPayment(client_id, { amount: 600 })
  expect(open()).toEqual([0, 0])
  agency.do.deleteKhataEntry(receipts().map(({ uid }) => uid))
  expect(open()).toEqual([900, 300])
  const voucher = agency.do.saveJournal({ type: 'CR', rows })
  expect(open()).toEqual([0, 0])
  agency.do.deleteEntryVoucher(voucher)
  expect(open()).toEqual([900, 300])
})

// The supplier is owed 100 + 800, so he cannot be deleted until the 900 is paid. Renaming the
// passenger and reposting must change no balance and not bring him back. A fare of 850 instead of
// 800 leaves 50 owed, and with it his record returns.
test('a supplier is deleted once he is paid, which stays in the books, and comes back when he is owed again', () => {
  const agency = testAgency()
  const supplier_id = agency.addSupplier('Sky')
  agency.do.saveSupplier({ opening_payable: 100 }, supplier_id)
  const ticket = agency.do.saveTicket({ passenger_name: 'Ali', net_fare: 800, supplier_id })
  expect(agency.do.deleteSupplier(supplier_id)).toHaveProperty('refused')
  agency.do.paySupplier(supplier_id, { amount: 900 })
  const paid = agency.balances()
  agency.do.deleteSupplier(supplier_id)
  agency.do.saveTicket({ passenger_name: 'Ali Khan' }, ticket)
  agency.tx(repostAfterPull)
  expect(agency.balances()).toEqual(paid)
  expect(agency.tx((tx) => listAgencyRecords(tx, suppliers))).toEqual([])
  agency.do.saveTicket({ net_fare: 850 }, ticket)
  expect(agency.tx((tx) => remainingPayable(tx, requireRecord(tx, suppliers, supplier_id).uid))).toBe(50)
})

// The ticket of 900 is covered by 400 paid with it and 500 received later, so the client can be
// deleted. Removing the payments of either family leaves him owing again, which must put him back
// on the list.
test.each([ticketPayments, partyReceipts])(
  'a client owes again, and is there again, once his payment is deleted',
  (family) => {
    const agency = testAgency()
    const client_id = agency.addParty('Noor')
    agency.do.saveTicket({ passenger_name: 'Ali', markup: 900, client_id }, '', 400)
    agency.do.receiveClientPayment(client_id, { amount: 500 })
    agency.do.deleteClientRecord(client_id)
    const listed = () => agency.tx((tx) => listAgencyRecords(tx, parties)).map(({ name }) => name)
    expect(listed()).toEqual([])
    agency.do.deleteKhataEntry(agency.tx((tx) => listAgencyRecords<unknown>(tx, family)).map(({ uid }) => uid))
    expect(listed()).toEqual(['Noor'])
  },
)
