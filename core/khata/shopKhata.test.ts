import { expect, it } from 'vitest'
import { localLink } from '../database/localLink.ts'
import { accepted } from '../database/refusal.ts'
import { testShop } from '../database/testShop.ts'
import { billOnPaper } from '../receipts/billOnPaper.ts'
import { changeCart } from '../sales/cart/cart.ts'
import { productInfoLine } from '../sales/cart/productInfoLine.ts'
import { testBill } from '../sales/checkout/testBill.ts'
import type { Ports } from '../shop/ports.ts'
import { ShopController } from '../shop/ShopController.ts'
import { shopSettings, shopSettingsUid } from '../shop/shopSettings.ts'
import { creditLimitWarning, hasOwnCreditLimit } from './creditLimit.ts'
import { billNow } from './openBills.ts'
import { customerKhata, supplierKhata } from './shopKhata.ts'

it('knows what a deleted customer had paid by then, also when his goods come back', async () => {
  const { do: press, tx, store } = testShop()
  const egg = press.saveProductEntry({ product: { name: 'Egg', salePrice: 1, stockQuantity: 200 } })
  press.checkout(testBill('1', [[egg, 90]], { customer: 'Ali', paymentMethod: 'Udhaar' }))
  press.receiveCustomerPayment({ uid: 'r', customerId: 1, amount: 90, note: '' })
  press.deleteCustomer(1)
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  const [bill] = shop.sales.rows
  expect(billNow(shop, bill).balanceDue).toBe(0)
  press.returnBill(bill.id)
  const balances = tx((tx) => tx.query('SELECT name, balanceToGet FROM customers'))
  expect(balances).toEqual([{ name: 'Ali', balanceToGet: -90 }])
})

it('names on a bill who bought it, also when he was renamed and another has his name', async () => {
  const { do: press, store } = testShop()
  const egg = press.saveProductEntry({ product: { name: 'Egg', salePrice: 1, stockQuantity: 9 } })
  press.checkout(testBill('1', [[egg, 1]], { customer: 'Ali', paymentMethod: 'Udhaar' }))
  press.updateCustomer(1, { name: 'Ali Gali 5', phone: '0300-1112223' })
  press.addCustomer({ name: 'Ali', phone: '0300-0000000' })
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  const { customerName, customerPhone } = billOnPaper(shop, shop.sales.rows[0])
  expect([customerName, customerPhone]).toEqual(['Ali Gali 5', '0300-1112223'])
  const withNumber = { ...shop.sales.rows[0], customerPhone: '0333-9999999' }
  expect(billOnPaper(shop, withNumber).customerPhone).toBe('0333-9999999')
  const lastRates = ['Ali', 'Ali Gali 5'].map((customer) => {
    changeCart(shop, { customer })
    return /Pichli \d+/.exec(productInfoLine(shop, egg))?.[0]
  })
  expect(lastRates).toEqual([undefined, 'Pichli 1'])
})

it('follows each press: khata rows, balances and udhaar limits', async () => {
  const { do: press, store, source } = testShop()
  const shop = new ShopController(localLink(store), {} as Ports)
  const egg = press.saveProductEntry({ product: { name: 'Egg', salePrice: 1, stockQuantity: 200 } })
  press.checkout(testBill('1', [[egg, 50]], { customer: 'ali' }))
  press.checkout(testBill('2', [[egg, 9]]))
  press.addCustomer({ name: 'Ali' })
  press.upsertDoc(shopSettings.write({ defaultLimit: 100 }, shopSettingsUid))
  await shop.readLists().all
  const customer = () => shop.customers.rows[0]
  source.time += 1000

  await shop.db.checkout(testBill('3', [[egg, 90]], { customer: 'Ali', paymentMethod: 'Udhaar' }))
  await shop.db.receiveCustomerPayment({ uid: 'r', customerId: customer().id, amount: 30, note: '' })
  expect(customerKhata(shop, customer()).map((row) => [row.kind, row.balance])).toEqual([
    ['bill', 0],
    ['bill', 90],
    ['pay', 60],
  ])
  expect([creditLimitWarning(shop, 'ALI', 40), creditLimitWarning(shop, 'Naya', 40)]).toEqual([undefined, undefined])
  expect(creditLimitWarning(shop, 'ALI', 41)).toMatch(/limit PKR 100 hai.\nPehle se baqi 60/)
  await shop.db.setCustomerCreditLimit(customer().id, 0)
  expect([hasOwnCreditLimit(shop, customer()), creditLimitWarning(shop, 'ALI', 41)]).toEqual([true, undefined])

  await shop.db.recordSupplierBill({
    uid: 'b',
    supplierId: press.addSupplier({ name: 'Noor' }).id,
    bill: 80,
    payment: 20,
    note: '',
  })
  const supplier = accepted(await shop.db.updateSupplier(1, {}))
  expect(supplierKhata(shop, supplier!).map((row) => [row.kind, row.balance])).toEqual([
    ['pbill', 80],
    ['spay', 60],
  ])
})
