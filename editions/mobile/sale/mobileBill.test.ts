import { expect, it } from 'vitest'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import { emptyMobileBill, phoneSaleInput, withGoods, withHeldBill, withUnit } from './mobileBill.ts'

const unit = (uid: string, status = 'stock') =>
  imeiUnits.read({ collection: 'imei', uid, updatedAt: 0, data: { status, salePrice: 1000 } })

it('brings a held bill back into the open one, without what was sold or deleted meanwhile', () => {
  const units = ['a', 'b', 'c', 'd'].map((uid) => ({ unit: unit(uid), price: '900' }))
  const held = { units, extras: [], customerName: 'Ali', phone: '0300', at: 0 }
  // a phone was scanned and a number typed before the bill is asked for
  const open = { ...withUnit(emptyMobileBill(), unit('a'), '1100'), phone: '0333' }
  const now = (uid: string) => (uid === 'd' ? undefined : unit(uid, uid === 'c' ? 'sold' : 'stock'))
  const bill = withHeldBill(open, held, now)
  expect(bill).toMatchObject({ uid: open.uid, customerName: 'Ali', phone: '0333' })
  expect(bill.units.map((line) => [line.unit.uid, line.price])).toEqual([
    ['a', '1100'],
    ['b', '900'],
  ])
})

it('gives the next phone no discount that was agreed on for one that left the bill', () => {
  const agreed = { ...withUnit(emptyMobileBill(), unit('a')), customerName: 'Ali', discount: '2000', paidNow: '9000' }
  expect(withGoods(agreed, { units: [] })).toMatchObject({ customerName: 'Ali', discount: '', paidNow: '' })
})

it.each([
  [{ discount: '5000' }, { discount: 1000, paidNow: 0, method: undefined, tradeIn: undefined }],
  [
    { hasExchange: true, paidNow: '300' },
    { paidNow: 400, method: 'Cash + Exchange', onUdhaar: false },
  ],
  [
    { hasExchange: true, paidNow: '300', payment: 'udhaar' },
    { paidNow: 700, method: 'Udhaar + Exchange', plan: undefined },
  ],
  [
    { hasExchange: true, method: 'bank' },
    { byBank: true, method: 'Online + Exchange' },
  ],
])('counts only the fields that are shown: %o', (typed, stored) => {
  const bill = { ...withUnit(emptyMobileBill(), unit('a')), oldPrice: '400', ...typed }
  expect(phoneSaleInput(bill, false)).toMatchObject(stored)
})
