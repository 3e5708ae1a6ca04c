/*
 * Runs the voucher operations on a test agency and checks what they leave behind: ledger lines,
 * balances and the records of parties and suppliers. Keys such as `1100|id` stand for a party's
 * account and `2001|id` for a supplier's. A refused call returns an object with `refused`, so the
 * tests compare results and do not catch errors.
 */
import { expect, test } from 'vitest'
import { listAgencyRecords } from '../../access/record.ts'
import { parties, partyReceipts } from '../../parties/party.ts'
import { supplierPayments, supplierPurchases, suppliers } from '../../parties/supplier.ts'
import { accountLines, accountStatement } from '../../posting/accountLines.ts'
import { ledgerLines } from '../../posting/ledgerLine.ts'
import { testAgency } from '../../testAgency.ts'
import { pricedLine } from '../../travel/lineDocuments/testLines.ts'

/**
 * Either helper leaves the other side at 0, so a row is a debit or a credit, not both.
 */
const dr = (acc: string, amount: number, desc = '') => ({ acc, desc, dr: amount, cr: 0 })
const cr = (acc: string, amount: number, desc = '') => ({ acc, desc, dr: 0, cr: amount })

test('debit and credit rows are matched in their order', () => {
  const agency = testAgency()
  // Rent of 1,000 takes the whole 400 and then 600 of the 1,100; the 500 left of that meets
  // `5003`. The row of 0 is dropped and posts nothing.
  const rows = [dr('5001', 1_000, 'rent'), dr('5003', 500), cr('1001', 400), cr('1002', 1_100, 'cheque'), dr('4007', 0)]
  agency.do.saveJournal({ type: 'JV', narration: 'January', rows })
  // The sides are 0.005 apart, which is still accepted. The smaller amount, 499.995, is what gets
  // posted.
  agency.do.saveJournal({ type: 'JV', narration: 'rounding', rows: [dr('1001', 500), cr('4007', 499.995)] })
  // The text is the debit row's, else the credit row's, as with "cheque", and else the narration,
  // as with "rounding".
  expect(agency.lines()).toEqual([
    ['5001', '1001', 400, 'JV-0001: rent'],
    ['5001', '1002', 600, 'JV-0001: rent'],
    ['5003', '1002', 500, 'JV-0001: cheque'],
    ['1001', '4007', 499.995, 'JV-0002: rounding'],
  ])
})

// The first case loses two rows and is left with one, and the second has no debit at all. The last
// two name a party and an account that do not exist.
test.each([
  [[dr('1001', 500), cr('', 500), cr('4007', 0)], 'Kam az kam 2 lines (Debit aur Credit) zaroori hain'],
  [[cr('1001', 500), cr('4007', 500)], 'Kam az kam 2 lines (Debit aur Credit) zaroori hain'],
  [[dr('1001', 500), cr('4007', 500.01)], 'Voucher balanced nahi — Difference -0.01'],
  [[dr('1001', 500), cr('1100|cli_gone', 500)], 'Account select karein'],
  [[dr('7777', 500), cr('4007', 500)], 'Account select karein'],
])('a voucher is refused: %#', (rows, refused) => {
  expect(testAgency().do.saveJournal({ type: 'JV', rows })).toEqual({ refused })
})

test("a voucher's records for parties and suppliers keep the other account, and go with each new save", () => {
  const agency = testAgency()
  const [party, supplier] = [agency.addParty('Madni'), agency.addSupplier('Al Haram')]
  // Three lists in a fixed order: supplier payments, supplier purchases, party receipts.
  const records = () =>
    agency.tx((tx) => [
      listAgencyRecords(tx, supplierPayments).map((one) => [one.amount_paid, one.pay_acc, one.mode]),
      listAgencyRecords(tx, supplierPurchases).map((one) => [one.cost_amount, one.acc]),
      listAgencyRecords(tx, partyReceipts).map((one) => [one.amount_received, one.acc]),
    ])
  // A debit to a supplier makes a payment record that keeps `1002` as its other account. The mode
  // is "Bank Transfer" because the type starts with B.
  const id = agency.do.saveJournal({ type: 'BP', rows: [dr(`2001|${supplier}`, 50_000), cr('1002', 50_000)] })
  expect(records()).toEqual([[[50_000, '1002', 'Bank Transfer']], [], []])

  // Reversed from the supplier's khata, the money is back in the bank, and it does not come back twice.
  agency.do.deleteSupplierPayment(agency.tx((tx) => listAgencyRecords(tx, supplierPayments)[0].uid))
  expect(agency.balances()).toEqual({})
  // Saved under the same id, the voucher now credits the supplier 700, which makes a purchase
  // against `5001`, and the party 300, which makes a receipt into `1002`.
  const rows = [dr('5001', 700), cr(`2001|${supplier}`, 700), dr('1002', 300), cr(`1100|${party}`, 300)]
  agency.do.saveJournal({ type: 'BP', rows }, id)
  expect(records()).toEqual([[], [[700, '5001']], [[300, '1002']]])
  // Deleted alone, the receipt would come back with the voucher's next save.
  const [receipt] = agency.tx((tx) => listAgencyRecords(tx, partyReceipts))
  expect(agency.do.deleteClientReceipt(receipt.uid)).toHaveProperty('refused')
  // The refused deletion changed nothing. Credits count as negative, so the supplier's 700 shows
  // as -700.
  expect(agency.balances()).toMatchObject({ 1002: 300, 2001: -700 })
  agency.do.deleteEntryVoucher(id)
  expect([agency.lines(), ...records()]).toEqual([[], [], [], []])
})

test('whoever was deleted with a settled khata is there again when the voucher that settled it goes', () => {
  const agency = testAgency()
  const party = agency.do.saveClient({ name: 'Madni', opening: 900 })
  const supplier = agency.do.saveSupplier({ name: 'Al Haram', opening_payable: 700 })
  // The amounts match the openings of 900 and 700, so both khatas come to zero before their owners
  // are deleted.
  const rows = [dr(`2001|${supplier}`, 700), dr('1002', 200), cr(`1100|${party}`, 900)]
  const id = agency.do.saveJournal({ type: 'JV', rows })
  agency.do.deleteClient(party)
  agency.do.deleteSupplier(supplier)
  const listed = () => agency.tx((tx) => [...listAgencyRecords(tx, parties), ...listAgencyRecords(tx, suppliers)])
  expect(listed()).toEqual([])
  // Without the voucher the openings are unsettled again, so `correctEntry` has to bring both
  // back.
  agency.do.deleteEntryVoucher(id)
  expect(listed()).toMatchObject([{ name: 'Madni' }, { name: 'Al Haram' }])
})

test('of single lines only a manual entry or a receipt can be deleted, and its record goes with it', () => {
  const agency = testAgency()
  const [party, supplier] = [agency.addParty('Madni'), agency.addSupplier('Al Haram')]
  agency.do.saveDocument({ prefix: 'vt_', values: { customer_id: party, lines: [pricedLine('visa', 900, 0)] } })
  agency.do.receivePartyPayment(party, { amount: 400 })
  agency.do.postManualEntry({ debit: `2001|${supplier}`, credit: '1001', amount: 250, desc: 'advance' })
  const lines = agency.tx((tx) => listAgencyRecords(tx, ledgerLines))
  // Tries to delete each line in turn. The document's own line comes last in the listing and is
  // the one refused.
  expect(lines.map(({ uid }) => agency.do.deleteLedgerEntry(uid))).toEqual([
    undefined,
    undefined,
    { refused: 'Ye entry apne record ke saath hi delete hoti hai.' },
  ])
  // Only the document's 900 is left, under the main account `1100` as well as under the party's
  // own key.
  expect(agency.balances()).toEqual({ 1100: 900, [`1100|${party}`]: 900, 4005: -900 })
  expect(
    agency.tx((tx) => [...listAgencyRecords(tx, partyReceipts), ...listAgencyRecords(tx, supplierPayments)]),
  ).toEqual([])
})

test("a party's statement has only its own lines, and what lies before the period is its opening", () => {
  const agency = testAgency()
  const [own, other] = ['Madni', 'Qadri'].map((name) => `1100|${agency.addParty(name)}`)
  // The dates are out of order on purpose, so the statement has to sort the lines itself.
  for (const [debit, credit, amount, date] of [
    ['1001', own, 50, '2024-04-01'],
    ['1001', own, 400, '2024-03-31'],
    [own, '4007', 1_000, '2024-02-10'],
    [other, '4007', 70, '2024-03-06'],
    [own, other, 30, '2024-03-01'],
  ] as const)
    agency.do.postManualEntry({ debit, credit, amount, date, desc: 'entry' })
  const march = (key: string) => {
    const lines = accountLines(
      agency.tx((tx) => listAgencyRecords(tx, ledgerLines)),
      key,
    )
    const { rows, ...sums } = accountStatement(lines, '2024-03-01', '2024-03-31')
    return { ...sums, balances: rows.map(({ balance }) => balance) }
  }
  // February's 1,000 is the opening. The 30 of 1 March makes 1,030, and the 400 received on 31
  // March, the last day of the period and still inside it, leaves 630. April's 50 stays out.
  expect(march(own)).toEqual({ opening: 1_000, debit: 30, credit: 400, closing: 630, balances: [1_030, 630] })
  // The main account takes in both parties, so the entry between them counts twice: 1,000 + 30 =
  // 1,030, then back to 1,000. Then come +70 and -400.
  expect(march('1100').balances).toEqual([1_030, 1_000, 1_070, 670])
})
