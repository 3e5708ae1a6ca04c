/*
 * Builds the chart of a test agency and compares it by sub head, with rows as code, debit and
 * credit. Accounts, parties, documents and groups are put in through the agency's own actions or a
 * batch, and the tree is read in a transaction afterwards. The cases cover where an account is
 * filed, which side a balance takes, control accounts, the next free code and repeated seeding.
 */
import { expect, test } from 'vitest'
import { parties } from '../../parties/party.ts'
import { supplierPayments, suppliers } from '../../parties/supplier.ts'
import { stampRecord } from '../../posting/batch.ts'
import { type TestAgency, testAgency } from '../../testAgency.ts'
import { pricedLine } from '../../travel/lineDocuments/testLines.ts'
import { buildAccountTree, headGroups, nextAccountCode } from './accountTree.ts'

/** By sub head: code, debit and credit of each row. */
function chart(agency: TestAgency, agents = true) {
  const heads = agency.tx((tx) =>
    headGroups.flatMap((section) => buildAccountTree(tx, section, { agents, inventory: true })),
  )
  // The result is keyed by name, so of two sub heads with the same name the later one would
  // replace the earlier.
  const subHeads = heads.flatMap((head) => head.subHeads)
  return Object.fromEntries(
    subHeads.map(({ name, rows }) => [name, rows.map(({ code, debit, credit }) => `${code} ${debit} ${credit}`)]),
  )
}

test('every account stands once, under its head and on the side of its balance', () => {
  const agency = testAgency()
  agency.do.createAccount({ code: '1003', name: 'Till', head: 'Assets', nature: 'Dr', l2: 'v:cash', opening: 800 })
  agency.do.createAccount({
    code: '2100',
    name: 'Loan',
    head: 'Liabilities',
    nature: 'Cr',
    l2: 'coh_gone',
    opening: 500,
  })
  // 1003 lands under its own `l2`; 2100 names a head that does not exist and, as an added account,
  // goes to the unassigned. The openings are balanced in 3001: 800 debit against 500 credit leaves
  // 300 credit.
  const rows = chart(agency)
  expect(rows).toMatchObject({
    'Cash In Hand': ['1001 0 0', '1003 800 0'],
    'Bank Accounts': ['1002 0 0'],
    'Other Assets (Control / Forex)': ['1100 0 0', '1200 0 0'],
    'Unassigned Accounts': ['2100 0 500'],
    'Office & Operating Expenses': ['5001 0 0', '5003 0 0'],
    'Owner Equity': ['3001 0 300'],
  })
  expect(Object.values(rows).flat()).toHaveLength(20)
})

test('agents have a head while their module is on, and a supplier who was paid too much is a debit', () => {
  const agency = testAgency()
  agency.inBatch((batch) => {
    stampRecord(batch, parties, { name: 'Noor Travels', party_type: 'Agent', code: 'AG-001' })
    stampRecord(batch, parties, { name: 'Aslam' })
    const { uid } = stampRecord(batch, suppliers, { name: 'Dar Hotel', sup_type: 'Hotel' })
    stampRecord(batch, supplierPayments, { supplier_id: uid, amount_paid: 900 })
  })
  expect(chart(agency)).toMatchObject({
    'Agents (Sub-agents)': ['AG-001 0 0'],
    Customers: ['CL-2 0 0'],
    'Hotel Suppliers': ['SUP-1 900 0'],
  })
  // One list now holds both, agents first, and is named Customer instead of Customers.
  expect(chart(agency, false)).toMatchObject({ Customer: ['AG-001 0 0', 'CL-2 0 0'] })
  expect(chart(agency, false)).not.toHaveProperty(['Agents (Sub-agents)'])
})

test('a control account has the balance of its statement, and is not added to its parties', () => {
  const agency = testAgency()
  const customer_id = agency.addParty('Noor')
  // The second invoice has no customer, so its 100 is in the control account but with no party.
  for (const [sell, values] of [
    [900, { customer_id }],
    [100, {}],
  ] as const)
    agency.do.saveDocument({ prefix: 'inv_', values: { ...values, lines: [pricedLine('visa', sell, 0)] } })
  // A ticket enters the ledger only when it is paid.
  agency.do.saveTicket({ passenger_name: 'Ali', markup: 50, client_id: customer_id })
  const heads = agency.tx((tx) => buildAccountTree(tx, headGroups[0], { agents: true, inventory: true }))
  const rows = heads.flatMap((head) => head.subHeads.flatMap((subHead) => subHead.rows))
  const owed = rows.filter(({ debit }) => debit > 0).map(({ name, debit, isControl }) => [name, debit, !!isControl])
  // Noor owes 900 for the invoice and 50 for the unpaid ticket. The control account has 900 + 100
  // from the ledger, without the ticket, and what no party holds is 1000 − 900 = 100.
  expect(owed).toEqual([
    ['Noor', 950, false],
    ['Client Receivables', 1000, true],
    ['Client Receivables — walk-in / others', 100, false],
  ])
})

test('a group has its price and its cost beside each other, paid or not', () => {
  const agency = testAgency()
  agency.do.saveGroup({ name: 'Ramzan', buy_price: 700, sale_price: 1000 }, '', 400)
  expect(chart(agency)).toMatchObject({ 'Umrah & Hajj Group Accounts': ['GRP-1 1000 700'] })
})

test.each([
  ['v:bank', 'Assets', '1003'],
  ['v:oas', 'Assets', '1301'],
  ['coh_own', 'Expenses', '5100'],
] as const)('the first code under %s of %s is %s', (id, group, code) => {
  // On a fresh agency 1300 is taken, so the search under v:oas goes on to 1301; 1003 and 5100 are
  // the free starts of their ranges.
  expect(testAgency().tx((tx) => nextAccountCode(tx, { id, group, name: '' }))).toBe(code)
})

test('seeding adds the usual heads once', () => {
  const agency = testAgency()
  expect([agency.do.seedAccountHeads(), agency.do.seedAccountHeads()]).toEqual([7, 0])
  expect(chart(agency)).toMatchObject({ 'Staff Advances': [], 'Other Income': [], 'Consultant Accounts': [] })
})
