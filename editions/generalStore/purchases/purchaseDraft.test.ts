import { expect, test } from 'vitest'
import { products } from '#core/products/product.ts'
import { draftProblem, type PurchaseDraft, purchaseInput, withGoods, withPack } from './purchaseDraft.ts'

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
