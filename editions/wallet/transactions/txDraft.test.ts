import { expect, it } from 'vitest'
import { defaultChargesTable } from '#editions/shared/wallet/chargesTable.ts'
import { khataOf, type WalletTx, walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { walletAccounts } from '../accounts/walletAccount.ts'
import { testBook } from '../book/testBook.ts'
import { walletCustomers } from '../customers/walletCustomer.ts'
import { parseWalletReceipt } from '../receiptFill/parseWalletReceipt.ts'
import {
  draftOf,
  draftValues,
  emptyDraft,
  type TxDraft,
  withCustomer,
  withKind,
  withPhone,
  withReceipt,
} from './txDraft.ts'

const stored = (data: Partial<WalletTx>) => walletTxs.read({ collection: '', uid: 'old', updatedAt: 1, data })
const ali = { customerName: 'Ali', phone: '0300-1112223', cnic: '3630212345671', custBank: 'HBL', custAcc: '777888' }
const account = walletAccounts.read({ collection: '', uid: 'a', updatedAt: 1, data: { name: 'JazzCash', code: 'JC' } })
const book = testBook([account], [stored(ali)])
const table = { ...defaultChargesTable, customerBankDetails: true }
const sale = { ...emptyDraft('sale', 'a'), amount: '5000' }

it.each<[Partial<TxDraft>, Partial<WalletTx>]>([
  [
    { isUdhaar: true, paidNow: '3000' },
    { charges: 100, udhaar: 2100 },
  ],
  [{ isUdhaar: true, paidNow: '9000' }, { udhaar: 0 }],
  [
    { isUdhaar: true, typedCharges: 0 },
    { charges: 0, udhaar: 5000 },
  ],
  [{ isUdhaar: true, type: 'buy' }, { udhaar: 0 }],
  [
    { type: 'load', typedCharges: 10, custBank: 'HBL' },
    { charges: 10, commission: 125, custBank: '' },
  ],
  [
    { type: 'purchase', cost: '30', phone: '0300' },
    { charges: 0, cost: 30, phone: '' },
  ],
])('a form of 5,000 with %o stores %o', (typed, values) => {
  expect(draftValues({ ...sale, ...typed }, book, table)).toMatchObject(values)
})

it('quotes again for another kind', () => {
  expect(draftValues(withKind({ ...sale, typedCharges: 1 }, 'bill'), book, table).charges).toBe(20)
})

it('leaves an edited transaction its figures and its deleted account, until the amount changes', () => {
  const old = { type: 'load', accountId: 'gone', accountName: 'Old', amount: 1000, charges: 5, cost: 2, commission: 40 }
  const edit = (typed: Partial<TxDraft>) => draftValues({ ...draftOf(stored(old)), ...typed }, book, table, stored(old))
  expect(edit({ phone: '0301' })).toMatchObject(old)
  expect(edit({ amount: '2000', accountId: 'a' })).toMatchObject({
    charges: 5,
    cost: 0,
    commission: 50,
    accountName: 'JazzCash',
  })
})

it('fills in a known customer, and does not hand his details on to the next number', () => {
  const known = withPhone(sale, '03001112223', book)
  expect(known).toMatchObject({ ...ali, phone: '03001112223' })
  expect(withPhone(known, '0300111222', book)).toEqual({ ...sale, phone: '0300111222' })
  // correcting the number of a stored transaction loses nothing
  expect(withPhone(draftOf(stored(ali)), '0301', book)).toMatchObject({ ...ali, phone: '0301' })
  expect(withPhone({ ...sale, customerName: 'Typed' }, ali.phone, book).customerName).toBe('Typed')
})

it('who had no number keeps his khata when his number is typed', () => {
  const known = testBook([account], [stored({ customerName: 'Ali', udhaar: 500 })])
  const chosen = withCustomer({ ...sale, isUdhaar: true }, walletCustomers(known)[0])
  const values = draftValues(withPhone(chosen, '0300-5555555', known), known, table)
  expect(values).toMatchObject({ customerName: 'Ali', phone: '0300-5555555', khata: 'ali' })
})

it('an entry that is corrected to somebody else leaves the khata that it was on', () => {
  const ali = { customerName: 'Ali', phone: '0300-1111111', accountId: 'a', amount: 500, udhaar: 500 }
  const [his, wrong] = [stored(ali), { ...stored(ali), uid: 'wrong' }]
  const known = testBook([account], [his, wrong])
  const correct = (typed: Partial<TxDraft>) =>
    khataOf(draftValues({ ...draftOf(wrong), ...typed }, known, table, wrong))
  expect(correct({ customerName: 'Umar', phone: '0333-2222222' })).toBe('3332222222')
  expect(correct({ customerName: 'Umar', phone: '' })).toBe('umar')
  // who keeps his name or his number is still he
  for (const typed of [{ customerName: 'Ali Raza' }, { phone: '0300-1111112' }, { phone: '' }])
    expect(correct(typed)).toBe(khataOf(his))
})

it('a number whose last owner was corrected opens a khata of its own', () => {
  const known = testBook([account], [stored({ customerName: 'Ali', khata: '3001111111', udhaar: 500 })])
  const { khata } = draftValues({ ...sale, customerName: 'Zain', phone: '0300-1111111' }, known, table)
  expect(khata).not.toBe('')
})

it('takes from a receipt only what was found', () => {
  const read = parseWalletReceipt('JazzCash bill paid. Consumer No 0412345678901 Rs 700', book.accounts)
  const start = { ...sale, accountId: '', tid: 'mine', typedCharges: 3 }
  const filled = { type: 'bill', accountId: 'a', amount: '700', typedCharges: undefined, note: 'Ref 0412345678901' }
  expect(withReceipt(start, read, book, table)).toEqual({ ...start, ...filled })
  expect(withReceipt({ ...start, note: 'Own' }, read, book, table).note).toBe('Own')
})
