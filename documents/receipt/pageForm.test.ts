/*
 * Checks what a receipt is called on paper and in the choice of styles. Each table row lays a few
 * changed fields over a test receipt and compares the title, the party and the stamp that pageForm
 * derives from them. The last test covers receiptStyleLabel, where business type, template and
 * language together pick the wording.
 */
import { expect, test } from 'vitest'
import type { ReceiptData } from '#core/receipts/receipt.ts'
import { testReceipt } from '../testReceipt.ts'
import { pageForm } from './pageForm.ts'
import { receiptStyleLabel } from './receiptStyleLabel.ts'

/**
 * pageForm looks only at whether there are headings, so a single one is enough to turn a bill into
 * a khata.
 */
const table = { tableHeader: ['Tareekh'] }

// Each row holds the test's name, the changed fields, then title, caption, party name and stamp.
// The distributor's khata, for example, has headings, so its title is KHATA and its stamp DUE, and
// the caption is the first word of its subtitle. The settled quotation gets no stamp because its
// page is set.
test.each<[string, Partial<ReceiptData>, string, string, string, string | undefined]>([
  ['a bill', {}, 'INVOICE', 'Bill to', 'Haji Saleem', 'BAQI'],
  ['a paid bill of nobody', { settled: true, customerName: '' }, 'INVOICE', 'Bill to', 'Walk-in Customer', 'PAID'],
  ['a cancelled bill', { returned: true }, 'INVOICE', 'Bill to', 'Haji Saleem', undefined],
  ['an estimate', { title: 'ESTIMATE', page: 'quotation' }, 'ESTIMATE', 'Bill to', 'Haji Saleem', undefined],
  ['a payment', { kind: 'receipt', title: 'UDHAAR WASOOLI' }, 'UDHAAR WASOOLI', 'Bill to', 'Haji Saleem', 'BAQI'],
  ['a wallet slip', { kind: 'slip' }, 'SLIP', 'Bill to', 'Haji Saleem', 'BAQI'],
  [
    'a quotation',
    { kind: 'statement', title: 'QUOTATION', page: 'quotation', settled: true },
    'QUOTATION',
    'Bill to',
    'Haji Saleem',
    undefined,
  ],
  ['a khata', table, 'KHATA', 'Customer', 'Haji Saleem', 'DUE'],
  [
    'a distributor’s khata',
    { ...table, subtitle: 'Distributor Statement' },
    'KHATA',
    'Distributor',
    'Haji Saleem',
    'DUE',
  ],
  ['a supplier’s khata', { ...table, subtitle: 'Supplier Statement' }, 'KHATA', 'Supplier', 'Haji Saleem', 'DUE'],
  [
    'a hardware store’s closing',
    { page: 'report', title: 'DAY CLOSING', customerName: '' },
    'DAY CLOSING',
    'Bill to',
    'Rehmat Super Store',
    undefined,
  ],
  [
    'a wallet agent’s closing',
    { ...table, page: 'report', title: 'DAILY CLOSING', customerName: '' },
    'DAILY CLOSING',
    'Report',
    'Rehmat Super Store',
    undefined,
  ],
  [
    'an account’s ledger',
    { ...table, page: 'report', title: 'LEDGER', customerName: 'Cash' },
    'LEDGER',
    'Report',
    'Cash',
    undefined,
  ],
  ['a challan', { page: 'challan', title: 'Challan', qtyOnly: true }, 'CHALLAN', 'Bill to', 'Haji Saleem', undefined],
  [
    'an agency’s report',
    { page: 'document', title: 'Sales', customerName: '', stamp: '' },
    'SALES',
    'Report',
    'Sales',
    undefined,
  ],
])('%s', (_, changed, title, caption, name, stamp) => {
  const form = pageForm(testReceipt(1, changed))
  expect([form.title, form.party.caption, form.party.name, form.stamp]).toEqual([title, caption, name, stamp])
})

test('an agency reads of its styles in its own language, all others in Roman Urdu', () => {
  const ticket = testReceipt(1, { businessType: 'airvane' })
  const voucher = testReceipt(1, { businessType: 'airvane', templateId: 'zv3' })
  expect(receiptStyleLabel('a4', ticket)).toBe('A4 invoice (page)')
  // A voucher has no names of its own for thermal paper, so the ordinary English ones apply.
  expect(receiptStyleLabel('thermal80', voucher)).toBe('Slip 80mm (picture)')
  // The voucher names are chosen before the language is looked at, so inUrdu changes nothing here.
  expect(receiptStyleLabel('digital', { ...voucher, inUrdu: true })).toBe('Modern voucher (WhatsApp)')
  expect(receiptStyleLabel('a4', { ...ticket, inUrdu: true })).toBe(receiptStyleLabel('a4', testReceipt(1)))
})
