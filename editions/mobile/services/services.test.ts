import { expect, it } from 'vitest'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { localLink } from '#core/database/localLink.ts'
import { accepted } from '#core/database/refusal.ts'
import { testShop } from '#core/database/testShop.ts'
import { customers, suppliers } from '#core/khata/party.ts'
import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import { saleItems, sales } from '#core/sales/sale.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { mobileData } from '../data.ts'
import { serviceNow, serviceRecords } from './services.ts'

const service = {
  uid: 'svc_1',
  saleUid: 'sale',
  type: ' ',
  detail: 'FRP',
  customerName: 'Ali',
  phone: '',
  device: 'Nova',
  charge: 2000,
  cost: 800,
  costMode: 'udhaar',
  supplierName: 'Server',
  note: '',
  paid: 500,
}

it('bills a service once, puts both sides on their khatas, and takes all of it back', () => {
  const shop = testShop(mobileData)
  const owed = () =>
    shop.tx((tx) => [
      tx.find(customers, 'name', 'Ali')?.balanceToGet,
      tx.find(suppliers, 'name', 'Server')?.balanceToGive,
    ])
  shop.do.saveService(service)
  expect(shop.do.saveService(service)).toMatchObject({ grandTotal: 2000, totalProfit: 1200 })
  expect(owed()).toEqual([1500, 800])
  expect(shop.tx((tx) => liveDocs(tx, purchaseBills))).toMatchObject([
    { kind: 'svc', paid: 0, lines: [{ n: 'Service: Other • FRP (Nova)' }] },
  ])
  shop.do.deleteService('svc_1')
  shop.do.deleteService('svc_1')
  expect(owed()).toEqual([0, 0])
  expect(shop.tx((tx) => [...liveDocs(tx, serviceRecords), ...liveDocs(tx, purchaseBills)])).toEqual([])
})

it.each([
  ['the service', 'deleteService', 'svc_1'],
  ['its purchase bill', 'deletePurchaseBill', 'pb_sale'],
] as const)('a bill that comes back by itself leaves the cost owed, until %s is deleted', (_name, remove, uid) => {
  const shop = testShop(mobileData)
  const owed = () => shop.tx((tx) => tx.find(suppliers, 'name', 'Server')?.balanceToGive)
  const sale = accepted(shop.do.saveService(service))
  shop.source.time += 86_400_000
  shop.do.returnBill(sale.id)
  expect(owed()).toBe(800)
  expect(shop.do[remove](uid)).toBeUndefined()
  expect(owed()).toBe(0)
  expect(shop.tx((tx) => liveDocs(tx, purchaseBills))).toEqual([])
})

it('a paid service is not owed for other goods that its customer takes on the same bill', async () => {
  const shop = testShop(mobileData)
  const { id: oldSaleId } = accepted(shop.do.saveService({ ...service, paid: service.charge }))
  const cover = { productId: 0, productUid: '', productName: 'Cover', quantity: 1, salePrice: 90, purchasePrice: 0 }
  const terms = { onKhata: true, paidNow: 0, refundMode: 'cash' } as const
  const newLines = [{ ...cover, totalPrice: 90 }]
  accepted(shop.do.completeExchange({ ...terms, uid: 'new', oldSaleId, returned: {}, newLines }))
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  expect(serviceNow(page, page.docs.get(serviceRecords, 'svc_1')!)).toMatchObject({ isReturned: false, udhaar: 0 })
})

it('a service stays owed when its customer takes goods on the same bill later, and is taken back without them', async () => {
  const shop = testShop(mobileData)
  const { id: oldSaleId } = accepted(shop.do.saveService(service))
  const cover = { productId: 0, productUid: '', productName: 'Cover', quantity: 1, salePrice: 90, purchasePrice: 0 }
  const newLines = [{ ...cover, totalPrice: 90 }]
  const terms = { onKhata: true, paidNow: 0, refundMode: 'cash' } as const
  const { newSaleId = 0 } = accepted(
    shop.do.completeExchange({ ...terms, uid: 'new', oldSaleId, returned: {}, newLines, paidNow: 90 }),
  )
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  expect(serviceNow(page, page.docs.get(serviceRecords, 'svc_1')!)).toMatchObject({ isReturned: false, udhaar: 1500 })
  expect(shop.do.deleteService('svc_1')).toHaveProperty('refused')
  const [{ id }] = shop.tx((tx) => tx.list(saleItems, 'saleId', newSaleId))
  shop.do.completeExchange({ ...terms, uid: 'cover', oldSaleId: newSaleId, returned: { [id]: 1 }, newLines: [] })
  expect(shop.do.deleteService('svc_1')).toBeUndefined()
  expect(
    shop.tx((tx) => [tx.find(customers, 'name', 'Ali')?.balanceToGet, tx.find(sales, 'uid', 'cover')]),
  ).toMatchObject([0, { grandTotal: 90, isReturned: false }])
})

it.each([
  [{ charge: 0 }, 'Charges likhein'],
  [{ supplierName: ' ' }, 'Udhaar kharche ke liye supplier / server ka naam likhein'],
  [{ customerName: '' }, 'Udhaar ke liye customer ka naam likhein.'],
])('refuses %o', (change, refused) => {
  expect(testShop(mobileData).do.saveService({ ...service, ...change })).toEqual({ refused })
})

it('makes neither a purchase bill nor a supplier for credit that was bought earlier', () => {
  const shop = testShop(mobileData)
  shop.do.saveService({ ...service, costMode: 'none' })
  expect(shop.tx((tx) => liveDocs(tx, serviceRecords))).toMatchObject([
    { pbId: '', supplierUid: '', supplierName: 'Server' },
  ])
})
