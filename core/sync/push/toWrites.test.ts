import { expect, test } from 'vitest'
import { outbox } from '../../database/outbox.ts'
import { accepted } from '../../database/refusal.ts'
import { testShop } from '../../database/testShop.ts'
import { customers } from '../../khata/party.ts'
import { photoToCome, products } from '../../products/product.ts'
import { testBill } from '../../sales/checkout/testBill.ts'
import { toWrites } from './toWrites.ts'

test('a bill and its return change stock and khata on the other devices as they do here', () => {
  const shop = testShop()
  const sugar = shop.do.saveProductEntry({ product: { name: 'Sugar', salePrice: 40, stockQuantity: 10 } })
  const ali = shop.do.addCustomer({ name: 'Ali', balanceToGet: 100 })
  const figures = () =>
    shop.tx((tx) => {
      const { stockQuantity } = tx.get(products, sugar.id)!
      const { balanceToGet, totalPurchases } = tx.get(customers, ali.id)!
      return { stockQuantity, balanceToGet, totalPurchases }
    })
  const opening = figures()
  /** what the other devices have when they take in everything that waits to be sent */
  const sent = () =>
    shop.tx((tx) => {
      const waiting = tx.query('SELECT * FROM pending_sync ORDER BY id').map(outbox.read)
      const added = { stockQuantity: 0, balanceToGet: 0, totalPurchases: 0 }
      for (const { inc = {} } of waiting.flatMap((row) => toWrites(tx, row)))
        for (const [figure, amount] of Object.entries(inc)) added[figure as keyof typeof added] += amount
      return added
    })
  const onKhata = { customer: 'Ali', paymentMethod: 'Udhaar', cashReceived: 20, discount: 5 }
  const bill = accepted(shop.do.checkout(testBill('bill', [[sugar, 2.5]], onKhata)))
  expect(figures()).not.toEqual(opening)
  expect(sent()).toEqual(figures())
  shop.do.returnBill(bill.id)
  expect([figures(), sent()]).toEqual([opening, opening])
})

test('a good that is changed before its photo has come keeps the photo on the other devices', () => {
  const shop = testShop()
  shop.do.saveProductEntry({ product: { name: 'Sugar', imageUrl: photoToCome } })
  const [write] = shop.tx((tx) =>
    tx.query('SELECT * FROM pending_sync').flatMap((row) => toWrites(tx, outbox.read(row))),
  )
  expect(write.set).toMatchObject({ name: 'Sugar' })
  expect(write.set).not.toHaveProperty('imageUrl')
})
