import { expect, it } from 'vitest'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { localLink } from '#core/database/localLink.ts'
import { outbox } from '#core/database/outbox.ts'
import { products } from '#core/products/product.ts'
import { stockValue } from '#core/products/stock/stockFigures.ts'
import { purchaseBills, purchaseLineOf } from '#core/purchases/purchaseBill.ts'
import { unitStock } from '#core/serials/imeiRecord.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { phoneShop } from '../testPhoneShop.ts'

it.each([
  // 1,000 on udhaar; the correction moves the account and the bill, and a return settles it
  ['on udhaar', { supplierUdhaar: 1000 }, { purchasePrice: 700 }, { owed: 700, paid: 0, total: 700, afterReturn: 0 }],
  ['in cash', {}, { purchasePrice: 700 }, { owed: 0, paid: 700, total: 700, afterReturn: -700 }],
  [
    'partly',
    { supplierUdhaar: 600 },
    { purchasePrice: 1300 },
    { owed: 900, paid: 400, total: 1300, afterReturn: -400 },
  ],
  [
    'partly, for less than was paid',
    { supplierUdhaar: 600 },
    { purchasePrice: 300 },
    { owed: -100, paid: 400, total: 300, afterReturn: -400 },
  ],
])('a price corrected after a purchase %s is what was bought for', (_how, payment, edit, after) => {
  const shop = phoneShop()
  shop.takeIn('b', { imei: '1', supplier: 'Bashir', ...payment })
  shop.do.editImeiUnit('1', edit)
  expect(shop.owed()).toBe(after.owed)
  expect(shop.unit('1')).toMatchObject({ paidCash: after.paid, supplierUdhaar: after.owed })
  expect(shop.bill('b')).toMatchObject({ paid: after.paid, total: after.total, lines: [{ r: edit.purchasePrice }] })
  shop.do.returnUnitToSupplier('1')
  expect(shop.owed()).toBe(after.afterReturn)
  expect(shop.do.editImeiUnit('1', { purchasePrice: 5 })).toHaveProperty('refused')
})

it('a mistyped price that is put right leaves what was paid and owed, also with another supplier, and nothing when the phone is deleted', () => {
  const shop = phoneShop()
  shop.takeIn('b', { imei: '1', supplier: 'Bashir', supplierUdhaar: 600 })
  shop.do.editImeiUnit('1', { purchasePrice: 100 })
  shop.do.editImeiUnit('1', { supplier: 'Noor' })
  expect([shop.owed(), shop.owed('Noor')]).toEqual([0, -300])
  shop.do.editImeiUnit('1', { purchasePrice: 1000 })
  expect([shop.owed('Noor'), shop.unit('1')!.paidCash]).toEqual([600, 400])
  shop.do.editImeiUnit('1', { purchasePrice: 100 })
  shop.do.deleteImeiUnit('1')
  expect(shop.owed('Noor')).toBe(0)
})

it.each([
  ['on udhaar', 1000, 0],
  ['partly', 600, 400],
])('a phone bought %s owes the same after its price was for once what had been paid', (_how, supplierUdhaar, paid) => {
  const shop = phoneShop()
  shop.takeIn('b', { imei: '1', supplier: 'Bashir', supplierUdhaar })
  shop.do.editImeiUnit('1', { purchasePrice: paid })
  expect(shop.owed()).toBe(0)
  shop.do.editImeiUnit('1', { purchasePrice: 1000 })
  expect([shop.owed(), shop.unit('1')!.paidCash, shop.bill('b')!.paid]).toEqual([supplierUdhaar, paid, paid])
})

it('what was paid for some of a bill stays paid when one of its phones was never bought or has cost less', () => {
  const shop = phoneShop()
  const bought = { supplier: 'Bashir', boughtOnUdhaar: true }
  shop.takeIn('b', { ...bought, imei: '1' }, { ...bought, imei: '2' }, { ...bought, imei: '3', supplierUdhaar: 1000 })
  shop.do.editImeiUnit('1', { purchasePrice: 900 })
  expect([shop.owed(), shop.bill('b')!.paid]).toEqual([900, 2000])
  shop.do.deleteImeiUnit('2')
  expect([shop.owed(), shop.bill('b')!.paid, shop.unit('3')!.paidCash]).toEqual([-100, 2000, 1000])
})

it('a phone that came from another supplier stands on his bill and account, on the day it was bought', () => {
  const shop = phoneShop()
  const at = shop.source.time
  shop.takeIn('b', ...['1', '2'].map((imei) => ({ imei, supplier: 'Bashir', supplierUdhaar: 1000 })))
  shop.source.time += 86_400_000
  shop.do.editImeiUnit('2', { supplier: 'Noor', purchasePrice: 900, imei: '22' })
  expect([shop.owed(), shop.owed('Noor')]).toEqual([1000, 900])
  const bills = shop.tx((tx) => liveDocs(tx, purchaseBills)).sort((a, b) => a.total - b.total)
  expect(bills.map(({ supplierName, total, at, lines }) => [supplierName, total, at, lines[0].n])).toEqual([
    ['Noor', 900, at, 'Nova 5 (IMEI 22)'],
    ['Bashir', 1000, at, 'Nova 5 (IMEI 1)'],
  ])
  shop.do.deleteImeiUnit('2')
  expect(shop.owed('Noor')).toBe(0)
})

it('a new sale rate of a phone sends nothing of its purchase bill, which another counter may be correcting', () => {
  const shop = phoneShop()
  const queued = () => shop.tx((tx) => tx.query<{ id: number; refUid: string }>('SELECT id, refUid FROM pending_sync'))
  shop.takeIn('b', { imei: '1' }, { imei: '2' })
  for (const { id } of queued()) shop.tx((tx) => tx.remove(outbox, id))
  shop.do.editImeiUnit('1', { salePrice: 1300 })
  expect(queued().map(({ refUid }) => refUid)).toEqual(['1'])
})

it('a phone whose model is corrected is in stock under that one, and a product with no other phone takes the name', () => {
  const shop = phoneShop()
  const rows = () => shop.tx((tx) => tx.query('SELECT * FROM products').map(products.read))
  const stock = () => Object.fromEntries(rows().map(({ name, stockQuantity }) => [name, stockQuantity]))
  shop.takeIn('b', { imei: '1', model: 'Nvoa 5' })
  shop.do.editImeiUnit('1', { model: 'Nova 5' })
  expect(stock()).toEqual({ 'Nova 5': 1 })
  shop.takeIn('c', { imei: '2' }, { imei: '3' })
  shop.do.editImeiUnit('2', { model: 'Nova 7' })
  expect(stock()).toEqual({ 'Nova 5': 2, 'Nova 7': 1 })
  expect(shop.bill('c')!.lines).toMatchObject([
    { u: shop.model('Nova 7').uid, n: 'Nova 7 (IMEI 2)' },
    { u: shop.model().uid },
  ])
  shop.do.editImeiUnit('2', { model: 'nova 5' })
  expect(stock()).toEqual({ 'Nova 5': 3, 'Nova 7': 0 })
  // a sold one comes back to its right model
  const sale = shop.sell({ units: [{ uid: '3', price: 1200 }] })
  shop.do.editImeiUnit('3', { model: 'Nova 7' })
  expect(stock()).toEqual({ 'Nova 5': 2, 'Nova 7': 0 })
  shop.do.returnBill(sale.id)
  expect(stock()).toEqual({ 'Nova 5': 2, 'Nova 7': 1 })
})

it('the price of a phone that was never paid for, or taken in exchange, moves no money', () => {
  const shop = phoneShop()
  shop.takeIn(undefined, { imei: '1', supplier: 'Bashir', paidCash: 0 }, { imei: '2', source: 'tradein' })
  for (const imei of ['1', '2']) shop.do.editImeiUnit(imei, { purchasePrice: 700 })
  expect([shop.owed(), shop.unit('1')!.paidCash, shop.unit('2')!.paidCash]).toEqual([0, 0, 1000])
})

it('the phones in stock go with a new price of their model, and those with a price of their own do not', () => {
  const shop = phoneShop()
  shop.takeIn(undefined, ...['1', '2', '3'].map((imei) => ({ imei })), { imei: '4', salePrice: 900 })
  shop.sell({ units: [{ uid: '3', price: 1200 }] })
  shop.do.saveProductEntry({ product: { id: shop.model().id, salePrice: 1300 } })
  shop.do.bulkUpdatePrices([shop.model().id], { rate: 'sale', percent: 10, rounding: 10 })
  expect(['1', '2', '3', '4'].map((uid) => shop.unit(uid)!.salePrice)).toEqual([1430, 1430, 1200, 900])
})

it('a phone that was stolen leaves the stock once, and is owed and paid for as before', () => {
  const shop = phoneShop()
  shop.takeIn('b', ...['1', '2'].map((imei) => ({ imei, supplier: 'Bashir', supplierUdhaar: 600 })))
  const [bill, owed] = [shop.bill('b'), shop.owed()]
  expect(shop.do.writeOffImeiUnit('1')).toBeUndefined()
  expect(shop.do.writeOffImeiUnit('1')).toHaveProperty('refused')
  expect([shop.model().stockQuantity, shop.bill('b'), shop.owed()]).toEqual([1, bill, owed])
  expect(shop.sell({ units: [{ uid: '1', price: 1 }] })).toHaveProperty('refused')
})

it('a phone goes back to its supplier by its number, and only pieces without one go back as goods', () => {
  const shop = phoneShop()
  shop.do.saveProductEntry({ product: { name: 'Nova 5', purchasePrice: 900, stockQuantity: 1 } })
  shop.takeIn('b', { imei: '1', supplier: 'Bashir', supplierUdhaar: 1000 })
  const sendBack = (uid: string) =>
    shop.do.savePurchaseBill({ uid, isReturn: true, lines: [purchaseLineOf(shop.model(), 1, 900)], paid: 0 })
  expect(sendBack('a')).toMatchObject({ total: -900 })
  expect(sendBack('b')).toHaveProperty('refused')
  expect(shop.model().stockQuantity).toBe(1)
})

it('the phones are worth the same among the products as in the list of numbers', async () => {
  const shop = phoneShop()
  shop.do.saveProductEntry({ product: { name: 'Cover', purchasePrice: 50, stockQuantity: 4 } })
  shop.takeIn(undefined, { imei: '1', purchasePrice: 900 }, { imei: '2', purchasePrice: 1100 }, { imei: '3' })
  shop.do.editImeiUnit('2', { purchasePrice: 1300 })
  shop.sell({ units: [{ uid: '3', price: 1200 }] })
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  expect(stockValue(page.products.rows, page.tallies).purchase).toBe(900 + 1300 + 200)
  expect(page.tallies.get(unitStock.totals, 'cost')).toBe(2200)
})
