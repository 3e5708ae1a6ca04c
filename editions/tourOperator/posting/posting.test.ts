/*
 * Drives the agency's operations against a test agency and reads back the stored records, ledger
 * lines and tallies. The first three tests walk through fixed cases: what an edit may overwrite,
 * which settings can be saved, and which rights a save or a deletion asks for. The last one is a
 * property test: `save` turns random steps into operations, `expectSoundLedger` checks the books
 * after each step, and at the end the records are deleted. Two maps carry state through such a
 * run, the ids stored so far and the text of each ledger line seen.
 */
import fc from 'fast-check'
import { expect, test } from 'vitest'
import { talliesOf, wrongTallies } from '#core/database/documents/tallies.ts'
import { isRefused } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { listAgencyRecords, recordsWhere } from '../access/record.ts'
import { parties } from '../parties/party.ts'
import { type TestAgency, testAgency } from '../testAgency.ts'
import { allDocuments } from '../travel/lineDocuments/documentFamilies.ts'
import {
  directionOf,
  documentReceivedTotal,
  documentSellTotal,
  isPosted,
} from '../travel/lineDocuments/lineDocument.ts'
import { pricedLine } from '../travel/lineDocuments/testLines.ts'
import { findAccount } from './accounts.ts'
import { activities } from './activity.ts'
import { softDelete, stampRecord } from './batch.ts'
import { unpostedBook } from './expectedPostings.ts'
import { ledgerLines } from './ledgerLine.ts'
import { periodProfit } from './profit.ts'

test('a record keeps its number and maker through edits, and a deleted one keeps its number to itself', () => {
  const agency = testAgency()
  const first = agency.inBatch((batch) => stampRecord(batch, parties, { name: 'Madni', city: 'Multan' }))
  agency.workWith()
  // The whole old record is passed back with a forged `no` of 9, which the types forbid, hence the
  // cast. The stored number 1 and the maker must win, although another user is at work by now.
  const edited = agency.inBatch((batch) =>
    stampRecord(batch, parties, { ...first, no: 9, name: 'Qadri' } as never, first.uid),
  )
  expect(edited).toMatchObject({
    name: 'Qadri',
    city: 'Multan',
    no: 1,
    created_by: 'Admin',
    updated_at: first.created_at,
  })
  agency.inBatch((batch) => softDelete(batch, parties, first.uid))
  agency.addParty('Noor')
  // Madni had number 1 and is deleted, so Noor gets 2: numbering must not fall back to the count
  // of listed records.
  expect(agency.tx((tx) => listAgencyRecords(tx, parties))).toMatchObject([{ no: 2, created_by: 'Bilal' }])
  // The deletion is soft: the document can still be fetched by its id and names who deleted it.
  expect(agency.tx((tx) => tx.getDoc('jd_cfg', first.uid)?.data)).toMatchObject({ k: 'cli', deleted_by: 'Bilal' })
})

test('the settings operation is no way to a password, and for staff only to the flyer', () => {
  const agency = testAgency()
  agency.do.saveSettings({ sar_rate: '76', usd_rate: '280' })
  expect(agency.tx((tx) => listAgencyRecords(tx, activities))).toMatchObject([{ detail: 'sar_rate, usd_rate' }])
  expect(isRefused(agency.do.saveSettings({ admin_pass: 'mine' } as never))).toBe(true)
  agency.workWith('social:v', 'settings:e')
  // `social_post` alone needs "social:v", which this user has. Adding `sar_rate` makes the
  // operation ask for the owner, so even "settings:e" does not help.
  const answers = [{ social_post: {} }, { social_post: {}, sar_rate: '1' }].map((values) =>
    agency.do.saveSettings(values),
  )
  expect(answers.map(isRefused)).toEqual([false, true])
})

test('the right to create is not the right to change or delete', () => {
  const agency = testAgency()
  agency.workWith('quick:c', 'invoices:c', 'ledger:c')
  const { do: calls } = agency
  // The voucher has to balance: 5 debit on 1001 against 5 credit on 4007.
  const rows = ['1001', '4007'].map((acc, at) => ({ acc, desc: '', dr: at ? 0 : 5, cr: at ? 5 : 0 }))
  const saves = [
    [(id: string) => calls.saveExpense({ amount: 5 }, id), calls.deleteExpense],
    [
      (id: string) => calls.saveForexDeal({ type: 'Buy', currency: 'SAR', amount: 5, rate: 5 }, id),
      calls.deleteForexDeal,
    ],
    [(id: string) => calls.saveDocument({ prefix: 'inv_', values: {} }, id), calls.deleteDocument],
    [(id: string) => calls.saveJournal({ type: 'JV', rows }, id), calls.deleteEntryVoucher],
  ] as const
  for (const [save, remove] of saves) {
    const id = save('')
    // The elements run in order: the record is created, then an edit and a deletion of that same
    // id must both be refused.
    expect([id, save(id), remove(id)].map(isRefused)).toEqual([false, true, true])
  }
  expect(isRefused(calls.saveDocument({ prefix: 'hbk_', values: {} }))).toBe(true)
})

/**
 * Dividing by 999 gives amounts from 0 to about 9009 with long fractions, such as 1000 / 999 =
 * 1.001001…, so rounding is put to the test as well.
 */
const anyAmount = fc.integer({ min: 0, max: 9_000_000 }).map((tenthsOfPaisa) => tenthsOfPaisa / 999)
const anyStep = fc.record({
  kind: fc.constantFrom('general', 'refund', 'journal', 'expense', 'deal'),
  /** steps with the same kind and slot edit one record */
  slot: fc.nat(1),
  amounts: fc.tuple(anyAmount, anyAmount, anyAmount),
  flag: fc.boolean(),
})
type Step = typeof anyStep extends fc.Arbitrary<infer S> ? S : never

/**
 * With an empty `id` the step makes a new record, otherwise it edits that one. The answer is the
 * record's id or a refusal.
 */
function save(
  { do: calls }: TestAgency,
  [party, supplier]: string[],
  { kind, amounts: [a, b, c], flag }: Step,
  id = '',
) {
  if (kind === 'expense') return calls.saveExpense({ amount: a, payment_mode: flag ? 'Cash' : 'Cheque' }, id)
  if (kind === 'deal')
    return calls.saveForexDeal({ type: flag ? 'Buy' : 'Sale', currency: 'SAR', amount: a, rate: b }, id)
  // The credit is the sum of both debits: with a = 2 and b = 3 the rows are 2 and 3 against 5. The
  // flag decides whether a party's receivable or account 3001 is credited.
  const rows = [
    { acc: `2001|${supplier}`, desc: '', dr: a, cr: 0 },
    { acc: '1002', desc: '', dr: b, cr: 0 },
    { acc: flag ? `1100|${party}` : '3001', desc: '', dr: 0, cr: a + b },
  ]
  if (kind === 'journal') return calls.saveJournal({ type: 'JV', rows }, id)
  const lines = [pricedLine('visa', a, b, supplier), pricedLine('hotel', b, c)]
  const values = { type: kind, customer_id: party, lines, posted_off: flag && a < b }
  return calls.saveDocument({ prefix: 'inv_', values }, id, { amount: c, account: '1001' })
}

/**
 * `written` must be the same map throughout a run, since a line is compared with its text from the
 * first check that saw it. Lines that have gone are not missed, because deleting is allowed and
 * changing is not.
 */
function expectSoundLedger(agency: TestAgency, written: Map<string, string>): void {
  agency.tx((tx) => {
    for (const line of listAgencyRecords(tx, ledgerLines)) {
      expect(line.amount > 0 && findAccount(tx, line.dr) && findAccount(tx, line.cr)).toBeTruthy()
      if (!written.has(line.uid)) written.set(line.uid, JSON.stringify(line))
      expect(JSON.stringify(line)).toBe(written.get(line.uid))
    }
    for (const document of allDocuments(tx)) {
      const lines = recordsWhere(tx, ledgerLines, 'src', document.uid)
      // Net debit on the receivables: a sale of 100 with 30 received leaves 100 - 30 = 70, which
      // must equal the document's total less its receipts.
      const owed = sumOf(lines, ({ dr, cr, amount }) => (dr === '1100' ? amount : cr === '1100' ? -amount : 0))
      const total = isPosted(document) ? documentSellTotal(document) : 0
      // One decimal place allows a difference below 0.05, enough for the fractions that rounding
      // leaves.
      expect(owed).toBeCloseTo(directionOf(document) * (total - documentReceivedTotal(tx, document)), 1)
    }
    // An entry left here would mean that a record asks for a posting without a line, or the
    // reverse.
    expect(talliesOf(tx, unpostedBook).size).toBe(0)
  })
}

test('whatever is saved, no line changes and documents agree with their lines; deleting it all leaves nothing', () => {
  const property = fc.property(fc.array(anyStep, { maxLength: 14 }), (steps) => {
    const agency = testAgency()
    const people = [agency.addParty('Madni'), agency.addSupplier('Al Haram')]
    const [ids, written] = [new Map<string, string>(), new Map<string, string>()]
    for (const step of steps) {
      const id = save(agency, people, step, ids.get(step.kind + step.slot))
      // After a refusal the earlier id stays, so later steps of this kind and slot go on editing
      // the record that is stored.
      if (!isRefused(id)) ids.set(step.kind + step.slot, id)
      expectSoundLedger(agency, written)
    }
    const { deleteDocument, deleteEntryVoucher, deleteExpense, deleteForexDeal } = agency.do
    // Keyed by what stands before the underscore in an id; general and refund documents share
    // "inv".
    const remove = { inv: deleteDocument, ev: deleteEntryVoucher, exp: deleteExpense, fx: deleteForexDeal }
    // A purchase of currency can only go once its sales have gone.
    for (const id of [...ids.values(), ...ids.values()]) remove[id.split('_')[0] as keyof typeof remove](id)
    expectSoundLedger(agency, written)
    // No balance, no profit, and no tally that differs from a fresh count may remain.
    expect([agency.balances(), agency.tx((tx) => periodProfit(tx, '')), agency.tx(wrongTallies)]).toEqual([{}, 0, []])
    agency.store.close()
  })
  fc.assert(property, { numRuns: 40 })
}, 60_000)
