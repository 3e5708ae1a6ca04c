/*
 * Checks cash book rows, outstanding amounts and the ageing of debts. Lines and invoices are saved
 * into a test agency first, and pageOf then gives the shop that the functions read; ageing needs
 * no agency and gets plain values. Expected balances are running sums in date order.
 */
import { expect, test } from 'vitest'
import { agingBuckets, receivables } from '../../khata/receivable.ts'
import { postLedgerLine } from '../../posting/ledgerLine.ts'
import { pageOf, type TestAgency, testAgency } from '../../testAgency.ts'
import { buildLedgerViewRows, filterLedgerRows, type LedgerViewRow, rowProfit } from './ledgerView.ts'

const post = (agency: TestAgency, day: string, debit: string, credit: string, amount: number) =>
  agency.inBatch((batch) => postLedgerLine(batch, { debit, credit, amount }, { desc: '', dt: `${day} 10:00:00` }))

function invoice(agency: TestAgency, values: { type?: string; date?: string; status?: string }, received = 0) {
  const lines = [{ cat: 'visa', sup: '', buy: 700, sell: 1000, desc: 'Visa', detail: '', qty: 1, rate: '' }]
  const draft = { prefix: 'inv_', values: { type: 'visa', customer_name: 'Sana', lines, ...values } } as const
  agency.do.saveDocument(draft, '', { amount: received, account: '1001', note: '' })
}

const brief = (rows: readonly LedgerViewRow[]) => rows.map((row) => [row.category, row.status, row.amount, row.balance])

test('the cash book runs up to the present balance; a waiting invoice and a transfer to the bank do not move it', async () => {
  const agency = testAgency()
  post(agency, '2025-03-01', '1001', '4001', 5000)
  post(agency, '2025-03-03', '1002', '1001', 2000)
  post(agency, '2025-03-04', '5001', '1001', 300)
  // Saved last but dated 2 March, so its row has to land between the lines of 1 and 3 March.
  invoice(agency, { date: '2025-03-02' })
  const shop = await pageOf(agency)

  const all = buildLedgerViewRows(shop)
  expect(brief(all)).toEqual([
    ['Tickets', 'Received', 5000, 5000],
    ['Sana', 'Unreceived', 1000, 5000],
    ['Office Expenses', 'Disbursed', 300, 4700],
  ])
  expect(all.map((row) => rowProfit(shop, row))).toEqual([0, 300, 0])
  // In account 1001 alone the transfer counts: 5000 − 2000 = 3000, then 2700. Dates are cut after
  // the balances are built, so the 5000 from before `from` stays in them.
  expect(brief(filterLedgerRows(shop, all, { group: 'cash:1001', from: '2025-03-03', to: '2025-03-04' }))).toEqual([
    ['Contra (Cash ↔ Bank)', 'Disbursed', 2000, 3000],
    ['Office Expenses', 'Disbursed', 300, 2700],
  ])
})

test.each([
  ['partly paid', {}, 400, [600]],
  ['paid but for 40 paisa', {}, 999.6, []],
  ['cancelled', { status: 'Cancelled' }, 0, []],
  ['a refund, which the agency owes', { type: 'refund' }, 0, []],
])('what is outstanding of an invoice that is %s', async (_, values, received, outstanding) => {
  const agency = testAgency()
  invoice(agency, values, received)
  expect(receivables(await pageOf(agency)).map((open) => open.outstanding)).toEqual(outstanding)
})

test('debts age after 15 and after 30 days', () => {
  const days = ['2025-03-31', 'unreadable', '2025-03-16', '2025-03-15', '2025-03-01', '2025-02-28']
  // Powers of ten show which days fell into which sum: 111 is age 0, the unreadable date and age
  // 15, while ages 16 and 30 make 11,000 and age 31 is the 100,000.
  const open = days.map((day, at) => ({ dateTime: `${day} 23:00:00`, outstanding: 10 ** at }))
  expect(agingBuckets(open, '2025-03-31')).toEqual([111, 11_000, 100_000])
})
