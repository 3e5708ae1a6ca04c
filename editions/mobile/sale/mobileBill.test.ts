import { expect, it } from 'vitest'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import { emptyMobileBill, phoneSaleInput, withHeldBill, withUnit } from './mobileBill.ts'

const unit = (uid: string, status = 'stock') =>
  imeiUnits.read({ collection: 'imei', uid, updatedAt: 0, data: { status, salePrice: 1000 } })

it('takes a unit once, and brings a held bill back without what was sold meanwhile', () => {
  const held = {
    ...withUnit(withUnit(withUnit(emptyMobileBill(), unit('a')), unit('b'), '900'), unit('c')),
    customerName: 'Ali',
    at: 0,
  }
  const bill = withHeldBill(withUnit(emptyMobileBill(), unit('a'), '1100'), held, (uid) =>
    unit(uid, uid === 'c' ? 'sold' : 'stock'),
  )
  expect(bill.units.map((line) => [line.unit.uid, line.price])).toEqual([
    ['a', '1100'],
    ['b', '900'],
  ])
  expect(bill.customerName).toBe('Ali')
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
])('counts only the fields that are shown: %o', (typed, stored) => {
  const bill = { ...withUnit(emptyMobileBill(), unit('a')), oldPrice: '400', ...typed }
  expect(phoneSaleInput(bill, false)).toMatchObject(stored)
})
