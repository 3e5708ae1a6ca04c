import { expect, it } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { foundOpenBill, heldMobileBills, keepMobileBill } from './heldMobileBills.ts'
import { emptyMobileBill, phoneSaleInput, staysApart, withGoods, withHeldBill, withUnit } from './mobileBill.ts'

const unit = (uid: string, status = 'stock') =>
  imeiUnits.read({ collection: 'imei', uid, updatedAt: 0, data: { status, salePrice: 1000 } })

it('brings a held bill back as it was agreed, without what was sold meanwhile', async () => {
  const shop = new ShopController(localLink(testShop().store), {} as Ports)
  const agreed = {
    ...{ customerName: 'Ali', cnic: '36302', guarantor: 'Haji', discount: '100', paidNow: '300' },
    ...{ payment: 'qist', months: 3, warrantyMonths: 12, hasExchange: true, oldModel: 'Nova 2', oldPrice: '50' },
  }
  const units = ['a', 'b', 'c'].reduce((bill, uid) => withUnit(bill, unit(uid), '900'), emptyMobileBill())
  await keepMobileBill(shop, { ...units, ...agreed })

  // a phone was scanned before the bill is asked for
  const open = withUnit(emptyMobileBill(), unit('a'), '1100')
  const [held] = heldMobileBills(shop, open)
  const now = (uid: string) => unit(uid, uid === 'c' ? 'sold' : 'stock')
  const bill = withHeldBill(open, held, now, () => undefined)
  expect(bill).toMatchObject({ ...agreed, uid: units.uid })
  expect(bill.units.map((line) => [line.unit.uid, line.price])).toEqual([
    ['a', '1100'],
    ['b', '900'],
  ])
  expect([staysApart(open, held), staysApart({ ...open, customerName: 'Bashir' }, held)]).toEqual([false, true])
})

it('gives the next phone no discount that was agreed on for one that left the bill', () => {
  const agreed = { ...withUnit(emptyMobileBill(), unit('a')), customerName: 'Ali', discount: '2000', paidNow: '9000' }
  expect(withGoods(agreed, { units: [] })).toMatchObject({ customerName: 'Ali', discount: '', paidNow: '' })
})

it('tells of a bill that was left open once, and only whoever had it open', async () => {
  const shop = new ShopController(localLink(testShop().store), {} as Ports)
  await keepMobileBill(shop, withUnit(emptyMobileBill(), unit('a')), true)
  const left = shop.prefs.text('mob_hold_v1')
  expect([foundOpenBill(shop), foundOpenBill(shop)]).toEqual([true, false])
  await shop.prefs.set({ mob_hold_v1: left.replace('"account":""', '"account":"another"') })
  expect(foundOpenBill(shop)).toBe(false)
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
