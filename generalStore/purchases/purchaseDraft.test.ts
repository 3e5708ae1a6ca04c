import { expect, test } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import { products } from '#core/products/product.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import {
  draftAdvance,
  draftProblem,
  type PurchaseDraft,
  purchaseInput,
  withGoods,
  withPack,
  withSupplier,
} from './purchaseDraft.ts'

const soap = products.make({ id: 1, uid: 'soap', name: 'Soap', purchasePrice: 50 })
const carton = { productUid: 'soap', name: 'Carton', size: 12, rate: 700, wsRate: 0 }
const draft = (values: Partial<PurchaseDraft>): PurchaseDraft => ({
  uid: 'bill',
  isReturn: false,
  supplierUid: '',
  ref: '',
  lines: withGoods([], soap, 10),
  paid: '',
  method: 'cash',
  updateRates: true,
  note: '',
  ...values,
})

test('a product keeps one line, and a carton costs what its pieces cost', () => {
  const [line, ...others] = withGoods(withGoods([], soap, 1), soap, 1)
  expect(others).toEqual([])
  const inCartons = withPack(line, carton)
  expect(inCartons.rate).toBe('600')
  expect(withPack(inCartons, undefined).rate).toBe('50')
  expect(purchaseInput(draft({ lines: [inCartons] })).lines).toEqual([
    { u: 'soap', n: 'Soap', q: 24, r: 50, p: 'Carton', pq: 2 },
  ])
})

test.each([
  [18.54, '890'],
  [18.57, '891.36'],
])('a carton of 48 pieces at %d costs %s', (purchasePrice, rate) => {
  const [line] = withGoods([], { ...soap, purchasePrice }, 1)
  expect(withPack(line, { ...carton, size: 48 }).rate).toBe(rate)
})

test.each<[Partial<PurchaseDraft>, string | undefined]>([
  [{ lines: [] }, 'Pehle maal add karein'],
  [{ paid: '499.99' }, 'Baqi (udhaar) ke liye supplier chunein.'],
  [{ isReturn: true }, 'Bina supplier wapsi = poore paise wapas. Ya supplier chunein.'],
  [
    { lines: [{ product: soap, quantity: '1', rate: '8964000000011', saleRate: '' }] },
    'Soap: Ye number bohat bara hai',
  ],
  [{ paid: '500' }, undefined],
  [{ supplierUid: 'noor' }, undefined],
])('%j', (values, problem) => expect(draftProblem(draft(values))).toBe(problem))

test('more than the total is an advance with a supplier, and change without one', () => {
  const advance = draft({ paid: '1000', supplierUid: 'noor' })
  expect([purchaseInput(advance).paid, draftAdvance(advance)]).toEqual([1000, 500])
  const change = draft({ paid: '1000' })
  expect([purchaseInput(change).paid, draftAdvance(change)]).toEqual([500, 0])
})

test('goods go back to a supplier for what he had asked, unless a rate is typed', async () => {
  const data = testShop()
  const noor = data.do.addSupplier({ name: 'Noor' })
  const [soap, tea] = ['Soap', 'Tea'].map((name) => data.do.saveProductEntry({ product: { name, purchasePrice: 7 } }))
  const bought = withGoods(withGoods([], soap, 1, 5), tea, 1, 5)
  data.do.savePurchaseBill({ ...purchaseInput(draft({ supplierUid: noor.uid, lines: bought })), updateRates: false })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  const lines = withGoods(withGoods([], soap, 1), tea, 1, 4)
  const ratesFrom = (isReturn: boolean) =>
    withSupplier(shop, draft({ isReturn, lines }), noor.uid).lines?.map(({ rate }) => rate)
  expect([ratesFrom(true), ratesFrom(false)]).toEqual([
    ['5', '4'],
    ['7', '4'],
  ])
})
