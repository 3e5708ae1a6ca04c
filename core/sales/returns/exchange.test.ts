import { expect, test } from 'vitest'
import { liveDoc, upsertDoc } from '../../database/documents/documents.ts'
import { accepted, type Refused } from '../../database/refusal.ts'
import { testShop } from '../../database/testShop.ts'
import { customers } from '../../khata/party.ts'
import { type Product, products } from '../../products/product.ts'
import { shopProfiles } from '../../shop/shopProfile.ts'
import { shopSettings, shopSettingsUid } from '../../shop/shopSettings.ts'
import { type BillLine, linesTotal } from '../billLine.ts'
import { testBill } from '../checkout/testBill.ts'
import { offers } from '../offers/offer.ts'
import { type Sale, saleItems, sales } from '../sale.ts'
import { exchangesOf, saleExtras } from '../saleExtras.ts'
import { addSale } from '../saleWrites.ts'
import type { ExchangeInput, ExchangeResult } from './exchange.ts'

const line = (product: Product, quantity: number, price = product.salePrice): BillLine => ({
  productId: product.id,
  productUid: product.uid,
  productName: product.name,
  quantity,
  salePrice: price,
  purchasePrice: product.purchasePrice,
  totalPrice: price * quantity,
})

/** A shop that sold two shirts of 1,000 with a discount of 200. */
function garmentShop(values: Partial<Sale> = {}) {
  const shop = testShop()
  const shirt = shop.do.saveProductEntry({
    product: { name: 'Shirt', purchasePrice: 600, salePrice: 1000, stockQuantity: 5 },
  })
  const coat = shop.do.saveProductEntry({
    product: { name: 'Coat', purchasePrice: 1000, salePrice: 1500, stockQuantity: 5 },
  })
  const lines = [line(shirt, 2)]
  const paid = { amountPaid: 1800, ...values }
  const old = shop.tx((tx) =>
    addSale(
      tx,
      { billNumber: 'A1B-00001', totalAmount: linesTotal(lines), discountAmount: 200, grandTotal: 1800, ...paid },
      lines,
    ),
  )
  const [item] = shop.tx((tx) => tx.list(saleItems, 'saleId', old.id))
  const exchange = (input: Partial<ExchangeInput>): ExchangeResult => {
    const answer: ExchangeResult | Refused = shop.do.completeExchange({
      uid: 'new',
      oldSaleId: old.id,
      returned: {},
      newLines: [],
      onKhata: false,
      paidNow: 0,
      refundMode: 'cash',
      ...input,
    })
    if ('refused' in answer) throw new Error(answer.refused)
    return answer
  }
  const stock = () => [shirt, coat].map(({ id }) => shop.tx((tx) => tx.get(products, id)!.stockQuantity))
  const saleOf = (id?: number) => shop.tx((tx) => tx.get(sales, id!)!)
  const extrasOf = (uid: string) => shop.tx((tx) => liveDoc(tx, saleExtras, `sx_${uid}`))
  return { shop, shirt, coat, old, item, exchange, stock, saleOf, extrasOf }
}

test('one of two shirts comes back at the price after the discount, as a credit note', () => {
  const { shop, old, item, exchange, stock, saleOf, extrasOf } = garmentShop()
  const result = exchange({ returned: { [item.id]: 1 }, refundMode: 'credit' })
  expect(result).toMatchObject({ toPay: 0, cashBack: 0, creditNote: { amount: 900, cashPart: 900 } })
  expect(saleOf(result.newSaleId)).toMatchObject({ grandTotal: 900, amountPaid: 900, paymentMethod: 'Exchange' })
  expect(saleOf(old.id).isReturned).toBe(true)
  expect(stock()).toEqual([4, 5])
  expect(extrasOf('new')).toMatchObject({ exFrom: 'A1B-00001', exCredit: 1800, cnIssued: result.creditNote!.code })
  expect(exchange({ returned: { [item.id]: 1 }, refundMode: 'credit' })).toEqual(result)
  expect(shop.tx((tx) => tx.listDocs('offers', 'cn_'))).toHaveLength(1)
})

test('goods that stay are worth what was paid for them, however small the price of a piece', () => {
  const { shop, shirt, coat, exchange, saleOf } = garmentShop()
  const screws = shop.do.saveProductEntry({ product: { name: 'Screws', salePrice: 0.8333, stockQuantity: 5000 } })
  const lines = [{ ...line(screws, 1200), totalPrice: 1000 }, line(shirt, 1)]
  const sold = { uid: 'box', billNumber: 'B', totalAmount: 2000, discountAmount: 7, grandTotal: 1993, amountPaid: 1993 }
  const { id } = shop.tx((tx) => addSale(tx, sold, lines))
  const result = exchange({ oldSaleId: id, newLines: [line(coat, 1)] })
  expect(result.toPay).toBe(1500)
  expect(saleOf(result.newSaleId).grandTotal).toBe(3493)
})

test('goods with GST and a discount are worth what was paid for them, also when they come back from an exchange', () => {
  const { shop, exchange } = garmentShop()
  shop.do.upsertDoc(shopProfiles.write({ businessType: 'general' }, 'main'))
  shop.do.upsertDoc(shopSettings.write({ gstOn: true }, shopSettingsUid))
  const add = (name: string, salePrice: number, gst: number) =>
    shop.do.saveProductEntry({ product: { name, salePrice, stockQuantity: 9 }, extras: { gst } })
  const [soap, pen, bulb] = [add('Soap', 100, 18), add('Pen', 50, 0), add('Bulb', 100, 18)]
  const lines = [line(soap, 1), line(pen, 1)]
  const { id } = accepted(shop.do.checkout(testBill('gst', [], { lines, discount: 30, gst: 14.4 })))
  const itemOf = (saleId: number, name: string) =>
    shop.tx((tx) => tx.list(saleItems, 'saleId', saleId)).find(({ productName }) => productName === name)!.id
  const pens = { oldSaleId: id, returned: { [itemOf(id, 'Pen')]: 1 }, newLines: [line(bulb, 1)] }
  const { toPay, newSaleId } = exchange(pens)
  const soaps = { uid: 'next', oldSaleId: newSaleId, returned: { [itemOf(newSaleId!, 'Soap')]: 1 } }
  expect([toPay, exchange(soaps).cashBack]).toEqual([78, 94.4])
})

test('a blocking limit stops an exchange that adds udhaar, but not one that lessens it', () => {
  const { shop, coat, item, exchange, stock } = garmentShop({ customerName: 'Ali', amountPaid: 0, balanceDue: 1800 })
  shop.tx((tx) => upsertDoc(tx, shopSettings.write({ defaultLimit: 500, blockOverLimit: true }, shopSettingsUid)))
  expect(() => exchange({ newLines: [line(coat, 1)], onKhata: true })).toThrow('baqi 1800, is bill ke baad 3300')
  expect(stock()).toEqual([3, 5])
  expect(exchange({ returned: { [item.id]: 1 }, onKhata: true }).toPay).toBe(900)
})

test('new goods raise the bill; what is not paid at once goes on the khata of the same customer', () => {
  const { shop, coat, item, exchange, stock, saleOf } = garmentShop({ customerName: 'Ali', balanceDue: 0.001 })
  const ali = shop.tx((tx) => tx.find(customers, 'name', 'Ali')!)
  shop.do.updateCustomer(ali.id, { name: 'Ali Khan' })
  const choice = { returned: { [item.id]: 1 }, newLines: [line(coat, 1)], onKhata: true, paidNow: 200 }
  const result = exchange(choice)
  expect(result.toPay).toBe(600)
  expect(saleOf(result.newSaleId)).toMatchObject({
    grandTotal: 2400,
    amountPaid: 2000,
    balanceDue: 400,
    paymentMethod: 'Udhaar',
    customerUid: ali.uid,
  })
  expect(shop.tx((tx) => tx.get(customers, ali.id)!.balanceToGet)).toBeCloseTo(400)
  expect(stock()).toEqual([4, 4])
})

test.each([{}, { onKhata: true, paidNow: 3000 }])('udhaar paid since is not taken once more: %o', (way) => {
  const { shop, coat, exchange, saleOf } = garmentShop({ customerName: 'Ali', amountPaid: 0, balanceDue: 1800 })
  const { id } = shop.tx((tx) => tx.find(customers, 'name', 'Ali')!)
  shop.do.receiveCustomerPayment({ uid: 'paid', customerId: id, amount: 1000, note: '' })
  const { newSaleId } = exchange({ newLines: [line(coat, 1)], paidSince: 1000, ...way })
  expect(saleOf(newSaleId)).toMatchObject({ grandTotal: 3300, amountPaid: 2300 })
  expect(shop.tx((tx) => tx.get(customers, id)!.balanceToGet)).toBe(0)
})

test('what a paid bill of a mere name leaves open goes on the khata that the name means', () => {
  const { shop, coat, exchange, saleOf } = garmentShop({ customerName: 'Bilal' })
  const known = shop.do.addCustomer({ name: 'Bilal Ahmed' })
  const { newSaleId } = exchange({ newLines: [line(coat, 1)], onKhata: true, customerName: 'Bilal Ahmed' })
  expect(saleOf(newSaleId)).toMatchObject({ customerName: 'Bilal Ahmed', balanceDue: 1500 })
  expect(shop.tx((tx) => tx.get(customers, known.id))).toMatchObject({ balanceToGet: 1500 })
})

test('a running offer comes off new goods at the shelf rate, and not off a wholesale rate besides', () => {
  const toPay = (uid: string, price: number, offerWithout: (coat: Product) => string[]) => {
    const { shop, coat, exchange } = garmentShop()
    shop.do.upsertDoc(offers.write({ title: 'Eid', kind: 'percent', percent: 10 }, uid))
    return exchange({ newLines: [line(coat, 1, price)], offerWithout: offerWithout(coat) }).toPay
  }
  expect([toPay('a', 1500, () => []), toPay('b', 1300, ({ uid }) => [uid])]).toEqual([1350, 1300])
})

test('goods that were sold before an offer began come back at their own price, also from a bill with goods on offer', () => {
  const { shop, coat, exchange } = garmentShop({ discountAmount: 0, grandTotal: 2000, amountPaid: 2000 })
  shop.do.upsertDoc(offers.write({ title: 'Eid', kind: 'percent', percent: 50 }, 'eid'))
  const { toPay, newSaleId } = exchange({ newLines: [line(coat, 1)] })
  const [shirts] = shop.tx((tx) => tx.list(saleItems, 'saleId', newSaleId!))
  const { cashBack } = exchange({ uid: 'next', oldSaleId: newSaleId, returned: { [shirts.id]: 1 } })
  expect([toPay, cashBack]).toEqual([750, 1000])
})

test('goods that were taken after an offer had ended come back at their own price, also from a bill with goods on offer', () => {
  const { shop, old, shirt, coat, exchange } = garmentShop()
  shop.do.upsertDoc(saleExtras.write({ offer: 'Eid', discountOn: { [shirt.uid]: 200 } }, `sx_${old.uid}`))
  const { newSaleId } = exchange({ newLines: [line(coat, 1)] })
  const items = shop.tx((tx) => tx.list(saleItems, 'saleId', newSaleId!))
  const { id } = items.find(({ productName }) => productName === 'Coat')!
  expect(exchange({ uid: 'next', oldSaleId: newSaleId, returned: { [id]: 1 } }).cashBack).toBe(1500)
})

test('when everything comes back there is no new bill, and the old one still tells how it was paid', () => {
  const { shop, old, item, exchange, extrasOf } = garmentShop()
  shop.do.upsertDoc(saleExtras.write({ cnUsed: 'CN-000009', cnAmt: 300 }, `sx_${old.uid}`))
  const result = exchange({ returned: { [item.id]: 99 }, refundMode: 'credit' })
  expect(result).toMatchObject({ newSaleId: undefined, creditNote: { amount: 1800, cashPart: 1500 } })
  expect(extrasOf(old.uid)).toMatchObject({
    cnUsed: 'CN-000009',
    cnAmt: 300,
    exFrom: old.billNumber,
    exCredit: 1800,
    refund: 0,
    cnIssued: result.creditNote!.code,
  })
  expect(() => exchange({ returned: { [item.id]: 1 } })).toThrow('pehle hi wapas')
})

test('a bill made by an exchange still tells of it when all its goods come back', () => {
  const { shop, coat, old, item, exchange, saleOf, extrasOf } = garmentShop()
  const second = saleOf(exchange({ returned: { [item.id]: 2 }, newLines: [line(coat, 1)] }).newSaleId)
  const [coatItem] = shop.tx((tx) => tx.list(saleItems, 'saleId', second.id))
  exchange({ uid: 'third', oldSaleId: second.id, returned: { [coatItem.id]: 1 } })
  expect(exchangesOf(extrasOf(second.uid))).toMatchObject([
    { exFrom: old.billNumber, exCredit: 1800, refund: 300 },
    { exFrom: second.billNumber, exCredit: 1500, refund: 1500 },
  ])
})

test('a refused exchange leaves the old bill as it was', () => {
  const { coat, old, exchange, stock, saleOf } = garmentShop()
  expect(() => exchange({})).toThrow('chunein')
  expect(() => exchange({ newLines: [line(coat, 1)], onKhata: true })).toThrow('customer ka naam')
  expect(saleOf(old.id).isReturned).toBe(false)
  expect(stock()).toEqual([3, 5])
})

test('a phone that is kept stays sold, the one that comes back can be sold again', () => {
  const shop = testShop()
  const phone = shop.do.saveProductEntry({ product: { name: 'Nova', salePrice: 100, stockQuantity: 2 } })
  const [kept, back] = shop.do.writeDocs(
    ['111', '222'].map((imei) => ({ collection: 'imei', data: { imei, status: 'sold', saleUid: 'old', soldAt: 5 } })),
  )
  const lines = [{ ...line(phone, 2), productName: 'Nova (IMEI 111, 222)' }]
  const sold = { uid: 'old', billNumber: 'X', totalAmount: 200, grandTotal: 200, amountPaid: 200 }
  const old = shop.tx((tx) => addSale(tx, sold, lines))
  const [item] = shop.tx((tx) => tx.list(saleItems, 'saleId', old.id))
  const input: ExchangeInput = {
    uid: 'new',
    oldSaleId: old.id,
    returned: { [item.id]: 1 },
    newLines: [],
    onKhata: false,
    paidNow: 0,
    refundMode: 'cash',
  }
  expect(shop.do.completeExchange(input)).toEqual({ refused: 'Wapas aane wale IMEI / serial chunein.' })
  expect(shop.do.completeExchange({ ...input, returnedUnits: [back] })).toMatchObject({ cashBack: 100 })
  const unit = (uid: string) => shop.tx((tx) => tx.getDoc('imei', uid)!.data)
  expect(unit(kept)).toMatchObject({ status: 'sold', saleUid: 'new', soldAt: 5 })
  expect(unit(back)).toMatchObject({ status: 'stock', saleUid: '' })
  expect(shop.tx((tx) => tx.find(saleItems, 'saleUid', 'new')!.productName)).toBe('Nova (IMEI 111)')
})
