/*
 * Runs whole operations on a fresh test agency and compares the ledger rows, balances and derived
 * figures with amounts worked out by hand. Expected rows read debit, credit, amount, text; an
 * account key such as 1100|id is the khata of one party within account 1100. Balances are debits
 * less credits, so sales and supplier costs still owed come out negative. The two fixtures return
 * closures that read the books anew, which lets a test call them before and after a change.
 */
import { expect, test } from 'vitest'
import { listAgencyRecords } from '../../access/record.ts'
import { parties, partyReceipts } from '../../parties/party.ts'
import { supplierPayableTotal, supplierPurchases, suppliers } from '../../parties/supplier.ts'
import { profitFrom } from '../../posting/profit.ts'
import { type TestAgency, testAgency } from '../../testAgency.ts'
import { documentPending } from '../payments/openDues.ts'
import { findDocument } from './documentFamilies.ts'
import { documentBalanceDue, documentReceivedTotal } from './lineDocument.ts'
import { pricedLine } from './testLines.ts'

/**
 * Sells for 62,000 what costs 52,000 and takes 20,000. The type alone decides the direction, so
 * the invoice and refund tests share these amounts.
 */
function withInvoice(type: string) {
  const agency = testAgency()
  const [party, supplier] = [agency.addParty('Madni Travels'), agency.addSupplier('Al Haram')]
  const lines = [pricedLine('hotel', 50_000, 42_000, supplier), pricedLine('visa', 12_000, 10_000, supplier)]
  const values = { type, customer_id: party, lead_pax: 'Usman', date: '2026-01-10', lines }
  const id = agency.do.saveDocument({ prefix: 'inv_', values }, '', { amount: 20_000, account: '1002', note: 'chq 7' })
  const figures = () =>
    agency.tx((tx) => {
      // The document must still be found here, so figures is for use before a deletion.
      const document = findDocument(tx, id)!
      return {
        received: documentReceivedTotal(tx, document),
        due: documentBalanceDue(tx, document),
        receivable: documentPending(tx, document),
        payable: supplierPayableTotal(tx, supplier),
        profit: profitFrom(tx, 'documents', '2026-01'),
      }
    })
  return { agency, id, lines, figures, customer: `1100|${party}`, seller: `2001|${supplier}` }
}

test('an invoice posts its price by category, its cost by supplier, and the money received', () => {
  const { agency, id, figures, customer, seller } = withInvoice('general')
  expect(agency.lines()).toEqual([
    [customer, '4004', 50_000, 'Sale: GINV-0001 — Usman'],
    [customer, '4005', 12_000, 'Sale: GINV-0001 — Usman'],
    ['5002', seller, 52_000, 'Al Haram cost: GINV-0001 — Usman'],
    ['1002', customer, 20_000, 'Received: GINV-0001 • chq 7'],
  ])
  // Both lines have the same supplier and so make one purchase. Slicing off "2001" leaves "|" and
  // the supplier id, which makes the source id document|supplier.
  expect(agency.tx((tx) => listAgencyRecords(tx, supplierPurchases))).toMatchObject([
    { package_title: 'GINV-0001 hotel, visa', purchase_date: '2026-01-10', source_id: id + seller.slice(4) },
  ])
  // Due is 62,000 - 20,000 = 42,000, and profit is 62,000 - 52,000 = 10,000.
  expect(figures()).toEqual({ received: 20_000, due: 42_000, receivable: 42_000, payable: 52_000, profit: 10_000 })
})

test('a refund turns every posting round, and is nothing that the customer owes', () => {
  const { agency, figures, customer, seller } = withInvoice('refund')
  expect(agency.lines()).toEqual([
    ['4004', customer, 50_000, 'Refund: TKT-RF-0001 — Usman'],
    ['4005', customer, 12_000, 'Refund: TKT-RF-0001 — Usman'],
    [seller, '5002', 52_000, 'Refund from Al Haram: TKT-RF-0001 — Usman'],
    [customer, '1002', 20_000, 'Paid back: TKT-RF-0001 • chq 7'],
  ])
  // Received and due keep their positive sign and mean paid back and still to be paid back.
  // Receivable is 0 because the agency owes this money, while payable is negative because the
  // supplier owes the agency.
  expect(figures()).toEqual({ received: 20_000, due: 42_000, receivable: 0, payable: -52_000, profit: -10_000 })
})

test('a new save replaces revenue and cost and keeps the money; a deletion takes out everything', () => {
  const { agency, id, lines, figures, customer } = withInvoice('general')
  // Values left out keep what is stored, so each call names just what it changes.
  const resave = (values: object) => agency.do.saveDocument({ prefix: 'inv_', values }, id)
  // The price is now 50,000 + 500, less 20,000 received, which leaves 30,500. Laundry has no
  // revenue account of its own and falls to service sales, 4007. Its cost of 300 has no supplier:
  // it counts in the 42,300 of account 2001 but not in the supplier's 42,000.
  resave({ lines: [lines[0], pricedLine('laundry', 500, 300)] })
  expect(agency.balances()).toMatchObject({ [customer]: 30_500, 4007: -500, 2001: -42_300 })
  // Without lines in the values the totals come from the stored lines; otherwise this save would
  // empty the price and cost.
  resave({ notes: 'the lines are not sent' })
  expect(figures()).toMatchObject({ due: 30_500, payable: 42_000, profit: 8_200 })
  // Either mark alone takes a document out of the ledger. The second round clears the status, so
  // that posted_off is tested by itself. The 20,000 stays as credit of the customer.
  for (const stop of [{ status: 'Cancelled' }, { status: '', posted_off: true }]) {
    resave(stop)
    expect(agency.balances()).toEqual({ 1002: 20_000, 1100: -20_000, [customer]: -20_000 })
    expect(figures()).toMatchObject({ due: 0, payable: 0, profit: 0 })
  }
  agency.do.deleteDocument(id)
  expect(agency.lines()).toEqual([])
  expect(resave({ posted_off: false })).toEqual({ refused: 'Ye record ab maujood nahi.' })
})

/** An invoice of 30,000 to Madni: 10,000 were taken on it, and 5,000 came by a receipt voucher of his. */
function withPaidInvoice() {
  const agency = testAgency()
  const [madni, noor] = [agency.addParty('Madni'), agency.addParty('Noor')]
  const values = { customer_id: madni, lines: [pricedLine('hotel', 30_000, 0)] }
  const id = agency.do.saveDocument({ prefix: 'inv_', values }, '', { amount: 10_000, account: '1002' })
  agency.do.receivePartyPayment(madni, { amount: 5000 })
  // A khata that has no entry in the balances counts as 0.
  const owed = () => [madni, noor].map((party) => agency.balances()[`1100|${party}`] ?? 0)
  const vouchers = () =>
    agency
      .tx((tx) => listAgencyRecords(tx, partyReceipts))
      .map(({ rv, client_id, apply, amount_received }) => [rv, client_id === madni, apply, amount_received])
  return { agency, id, noor, owed, vouchers }
}

test('money taken on an invoice goes with it to another customer, and a share of his own receipt stays with the first', () => {
  const { agency, id, noor, owed, vouchers } = withPaidInvoice()
  expect(owed()).toEqual([15_000, 0])
  // Noor takes over 30,000 - 10,000 = 20,000. Madni's own receipt of 5,000 no longer has an
  // invoice to settle and leaves him in credit.
  agency.do.saveDocument({ prefix: 'inv_', values: { customer_id: noor } }, id)
  expect(owed()).toEqual([-5000, 20_000])
  expect(vouchers()).toEqual([[1, true, 'advance', 5000]])
  // Without a customer the open 20,000 stands in account 1100 under no khata. With Madni's credit
  // of 5,000 the account comes to 15,000.
  agency.do.saveDocument({ prefix: 'inv_', values: { customer_id: '' } }, id)
  expect(agency.balances()).toMatchObject({ 1001: 5000, 1002: 10_000, 1100: 15_000 })
  expect(owed()).toEqual([-5000, 0])
})

test('a share of a receipt voucher is an advance when its invoice is deleted', () => {
  const { agency, id, owed, vouchers } = withPaidInvoice()
  // The 30,000 and the 10,000 taken on the invoice both go; the receipt voucher's 5,000 stays in
  // account 1001.
  agency.do.deleteDocument(id)
  expect(owed()).toEqual([-5000, 0])
  expect(agency.balances()).toMatchObject({ 1001: 5000 })
  expect(vouchers()).toEqual([[1, true, 'advance', 5000]])
})

test('numbers run by kind and invoice type, and that of a deleted document is not given again', () => {
  const agency = testAgency()
  // Deletes each document as soon as its number is read, so a count based on surviving documents
  // would give 0001 again.
  const add = (prefix: 'inv_' | 'hbk_', type?: string) => {
    const id = agency.do.saveDocument({ prefix, values: { type } })
    const number = agency.tx((tx) => findDocument(tx, id)?.doc_no)
    agency.do.deleteDocument(id)
    return number
  }
  expect([add('inv_', 'visa'), add('inv_', 'ticket'), add('hbk_'), add('inv_', 'visa'), add('hbk_')]).toEqual([
    'VIS-INV-0001',
    'TKT-INV-0001',
    'HB-0001',
    'VIS-INV-0002',
    'HB-0002',
  ])
})

test('a second press on a new document takes the money once, and none beyond its price is taken', () => {
  const agency = testAgency()
  const values = { lines: [pricedLine('hotel', 900, 0)] }
  // Both saves carry the same new id, so the second is recognised as a repeat and posts nothing.
  for (const _ of [1, 2])
    agency.do.saveDocument({ prefix: 'hbk_', values }, { newId: 'hbk_1' }, { amount: 400, account: '1001' })
  // 500 of the 900 is still open, so 5,000 is refused and the balances stay as they were.
  expect(agency.do.receiveDocumentPayment('hbk_1', { amount: 5000, account: '1001' })).toHaveProperty('refused')
  expect(agency.balances()).toEqual({ 1001: 400, 1100: 500, 4004: -900 })
})

/** An invoice or a hotel voucher, which has a form and an operation of its own. */
const saved = (agency: TestAgency, kind: string, values: object, id = '', amount = 0) => {
  const receipt = amount ? { amount, account: '1001' } : undefined
  return kind === 'invoice'
    ? agency.do.saveDocument({ prefix: 'inv_', values }, id, receipt)
    : agency.do.saveHotelVoucher({ family_head: 'Ali', ...values }, id, receipt)
}

test.each(['invoice', 'hotel voucher'])('what comes back to a walk-in needs an account to stand in: %s', (kind) => {
  const agency = testAgency()
  const id = saved(agency, kind, { lines: [pricedLine('hotel', 900, 0)] }, '', 400)
  const resave = (changes: object) => saved(agency, kind, changes, id)
  // A cancelled document has no price to set against the 400 taken, so all of it would belong to
  // nobody. A price of 300 would leave 100 over; a price of 400 leaves nothing and is accepted.
  expect(resave({ status: 'Cancelled' })).toHaveProperty('refused')
  expect(resave({ lines: [pricedLine('hotel', 300, 0)] })).toHaveProperty('refused')
  expect(resave({ lines: [pricedLine('hotel', 400, 0)] })).toBe(id)
  const noor = agency.addParty('Noor')
  // Naming a customer in the same save gives the 400 a khata, so the cancellation goes through.
  resave({ status: 'Cancelled', customer_id: noor })
  expect(agency.balances()).toMatchObject({ 1001: 400, [`1100|${noor}`]: -400 })
})

test.each(['invoice', 'hotel voucher'])('whom a correction leaves with money in his khata is not gone: %s', (kind) => {
  const agency = testAgency()
  const [noor, sky] = [agency.addParty('Noor'), agency.addSupplier('Sky')]
  const id = saved(agency, kind, { customer_id: noor, lines: [pricedLine('hotel', 900, 700, sky)] }, '', 900)
  // With 900 received and 700 paid, both khatas are level before their owners are deleted.
  agency.do.paySupplier(sky, { amount: 700 })
  agency.do.deleteClientRecord(noor)
  agency.do.deleteSupplier(sky)
  const listed = () => agency.tx((tx) => [...listAgencyRecords(tx, parties), ...listAgencyRecords(tx, suppliers)])
  expect(listed()).toEqual([])
  // Price and cost each fall by 100, so Noor has 100 to his credit and Sky has been paid 100 too
  // much. Both must be listed again for these balances to be seen.
  saved(agency, kind, { lines: [pricedLine('hotel', 800, 600, sky)] }, id)
  expect(listed()).toMatchObject([{ name: 'Noor' }, { name: 'Sky' }])
})
