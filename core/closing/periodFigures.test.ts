import { expect, test } from 'vitest'
import { localLink } from '../database/localLink.ts'
import { testShop } from '../database/testShop.ts'
import { dayKey, daysLaterAt } from '../formats/dates.ts'
import { purchaseLineOf } from '../purchases/purchaseBill.ts'
import type { Ports } from '../shop/ports.ts'
import { ShopController } from '../shop/ShopController.ts'
import { dayClosings, dayClosingUid, storeClosings } from './dayClosing.ts'
import { closingDifference, openingCashFor } from './periodFigures.ts'

test('cash that moves after the count is in the difference of its day, and in the next morning', async () => {
  const data = testShop()
  const at = data.source.time
  data.do.saveExpense({ title: 'Chai', amount: 300, dateTimestamp: at - 1 })
  const closing = { k: 'dclose', opening: 1000, counted: 690, closed: true, at } as const
  data.do.upsertDoc(dayClosings.write(closing, dayClosingUid(dayKey(at))))
  data.do.saveExpense({ title: 'Petrol', amount: 100, dateTimestamp: at + 1 })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  expect(closingDifference(shop, storeClosings(shop)[0])).toBe(90)
  expect(openingCashFor(shop, daysLaterAt(at, 1, 0))).toBe(590)
})

test('what is typed anew for a closed day changes neither its difference nor the next morning', async () => {
  const data = testShop()
  const at = data.source.time
  const closing = { k: 'dclose', opening: 1000, counted: 1000 - 300 + 50 - 20, closed: true, at } as const
  data.do.upsertDoc(dayClosings.write(closing, dayClosingUid(dayKey(at))))
  const supplier = data.do.addSupplier({ name: 'Noor' })
  const customer = data.do.addCustomer({ name: 'Ali', balanceToGet: 50 })
  const rice = data.do.saveProductEntry({ product: { name: 'Chawal' } })
  data.source.time = daysLaterAt(at, 1, 10)
  const entry = { uid: 'x', at: at - 1, note: '' }
  data.do.savePurchaseBill({ ...entry, supplierUid: supplier.uid, lines: [purchaseLineOf(rice, 10, 30)], paid: 300 })
  data.do.receiveCustomerPayment({ ...entry, customerId: customer.id, amount: 50 })
  data.do.recordSupplierBill({ ...entry, uid: 'y', supplierId: supplier.id, bill: 0, payment: 20 })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  expect(closingDifference(shop, storeClosings(shop)[0])).toBe(0)
  expect(openingCashFor(shop, daysLaterAt(at, 1, 0))).toBe(730)
})
