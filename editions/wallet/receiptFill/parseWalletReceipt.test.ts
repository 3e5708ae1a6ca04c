/*
 * Checks the receipt parser against two tables. The shared samples cover whole layouts, and the
 * second table holds short texts that each pin down one rule or a few, such as a balance beside an
 * amount or the shop's own number. Expectations list just the fields that matter to a case, and
 * toMatchObject leaves the others unchecked.
 */
import { expect, it } from 'vitest'
import { parseWalletReceipt, type WalletReceiptFields } from './parseWalletReceipt.ts'
import { sampleAccounts, sampleReceipts } from './sampleReceipts.ts'

it.each(sampleReceipts)('reads %s', (_layout, text, fields) => {
  expect(parseWalletReceipt(text, sampleAccounts)).toMatchObject(fields)
})

// "Fee Rs 40" yields amount 0 because its score of -6 does not beat the starting score of -6.
// "Mobile recharge Rs 300" keeps its amount, as "charge" inside a word is no fee. An id equal to
// the account number is dropped, so "TID 12345678" beside "Account 12345678" leaves tid empty.
it.each<[string, Partial<WalletReceiptFields>]>([
  ['Amount Rs 2,000\r\nFee Rs 40\r\nAvailable balance Rs 15,230', { amount: 2000, fee: 40 }],
  ['Available balance Rs 15,230\nAmount Rs 2,000\nFee Rs 40', { amount: 2000, fee: 40 }],
  ['You have successfully recharged Rs 300 to 03331234567', { amount: 300, fee: 0, type: 'load' }],
  ['Mobile recharge Rs 300', { amount: 300, fee: 0 }],
  ['Recharged Rs 500 • Charges Rs 10', { amount: 500, fee: 10 }],
  ['Your balance is Rs 900', { amount: 0 }],
  ['Fee Rs 40', { amount: 0, fee: 40 }],
  ['Opening hours 9 to 5, Pakistan 20240101', { amount: 0, tid: '', type: '' }],
  ['Rs 10 sent and received', { type: 'buy' }],
  ['TID PENDING Ref No 03001112223 STAN 445566', { tid: '445566' }],
  ['TID 12345678\nAccount 12345678', { tid: '', accountNo: '12345678' }],
  ['IBAN pk36 scbl 0000 0011 2345 6702', { accountNo: 'PK36SCBL0000001123456702' }],
  ['PK36 SCBL 0000 0011\n2345 6702', { accountNo: '' }],
  ['from your account 1111222 to account 3333444', { accountNo: '3333444' }],
  ['Rs 900 credited to your HBL A/C ****1234', { accountNo: '' }],
  ['Your payment to A/C 3333444 is done', { accountNo: '3333444' }],
  ['A/C 923450000001', { accountNo: '', mobile: '', shopAccountId: 'ep' }],
  ['Sent to HBL Bank', { name: '', bankCode: 'HBL', type: 'transfer' }],
  ['PKR 500 transferred\nFrom\nRehmat Store\nTo\nSana Malik', { name: 'Sana Malik' }],
  ['PKR 500 received\nReceiver: Rehmat Store\nSender: Sana Malik', { name: 'Sana Malik' }],
  ['Sent to Ali Raza. Thank you', { name: 'Ali Raza', type: 'sale' }],
  ['Name: Mr. Syed Ali Raza Shah Bukhari', { name: 'Syed Ali Raza Shah' }],
  ['paid 03001112223 (Sana Malik) into MCB Islamic', { name: 'Sana Malik', bankCode: 'MIB' }],
])('reads %j', (text, fields) => {
  expect(parseWalletReceipt(text, sampleAccounts)).toMatchObject(fields)
})
