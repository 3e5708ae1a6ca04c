import { expect, test } from 'vitest'
import { testShop } from '#core/database/testShop.ts'
import type { Product } from '#core/products/product.ts'
import { extras } from '#core/products/productExtras.ts'
import { packs } from '#core/products/productPack.ts'
import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import { openingPurchase, openingStock, openingStockProblem } from './openingStock.ts'
import {
  changedProductEntry,
  newProductEntry,
  type ProductValues,
  productProblem,
  productValues,
  profitOf,
  withMargin,
  withSaleByMargin,
} from './productValues.ts'

const typed = (values: Partial<ProductValues>): ProductValues => ({ ...productValues(), ...values })

test.each<[Partial<ProductValues>, string | undefined]>([
  [{ name: ' ', sale: '5' }, 'Product name likhein'],
  [{ sale: '' }, 'Selling rate likhein'],
  [{ sale: '8964000110000' }, 'Ye number bohat bara hai'],
  [{ purchase: '8964000110000' }, 'Ye number bohat bara hai'],
  [{ purchase: '.' }, 'Raqam sirf number mein likhein'],
  [{ hasPack: true, packSize: '1', packRate: '90' }, 'Carton mein kitne pieces aur carton ki rate likhein'],
  [{ minRate: '101' }, 'Kam se kam rate, sale rate se zyada nahi ho sakta'],
  [{ minRate: '100', hasPack: true, packSize: '12', packRate: '1100' }, undefined],
])('%o is answered with %s', (values, text) => {
  expect(productProblem(typed({ name: 'Chai', sale: '100', ...values }), true)?.text).toBe(text)
})

test('rates and margin follow each other', () => {
  const values = withSaleByMargin(typed({ purchase: '80' }), '25')
  expect([values.sale, withMargin(values).margin]).toEqual(['100', '25.0'])
  expect(profitOf(values)).toEqual({ amount: 20, percent: 20 })
  expect(withSaleByMargin(typed({ sale: '9' }), '25').sale).toBe('9')
})

test('a new product brings its opening stock with a purchase bill, and the same press twice makes one of each', () => {
  const { do: shop, tx } = testShop()
  const values = typed({ name: 'Chai', sale: '60', purchase: '50', stock: '10', lowAlert: '', hasPack: true })
  const stock = { ...openingStock, isPurchase: true, supplier: ' Noor ', payment: 'part', paid: '500' } as const
  expect(openingStockProblem(stock, 10, 500)).toBeUndefined()
  const entry = {
    ...newProductEntry({ ...values, packName: '', packSize: '12', packRate: '700' }, 'p1'),
    purchase: openingPurchase(stock, 500, 'p1'),
  }
  const chai = shop.saveProductEntry(entry) as Product
  expect(shop.saveProductEntry(entry)).toEqual(chai)
  expect(chai).toMatchObject({ stockQuantity: 10, wholesalePrice: 60, lowStockAlert: 5 })
  expect(chai.barcode).toMatch(/^2\d{12}$/)
  const [bill, pack] = tx((tx) => [purchaseBills.read(tx.getDoc('offers', 'pb_p1')!), tx.getDoc('offers', 'pk_p1')])
  expect(bill).toMatchObject({ supplierName: 'Noor', total: 500, paid: 500 })
  expect(packs.read(pack!)).toMatchObject({ name: 'Carton', size: 12 })

  const other = newProductEntry(typed({ name: 'Cheeni', sale: '1', barcode: chai.barcode }), 'p2')
  expect(shop.saveProductEntry(other)).toEqual({ refused: 'Yeh barcode pehle se "Chai" par laga hai' })
})

test('what was sold and changed elsewhere while a form was open stays', () => {
  const { do: shop, tx } = testShop()
  const product = shop.saveProductEntry({
    product: { name: 'Chai', salePrice: 60, wholesalePrice: 60, stockQuantity: 10 },
    extras: { rack: 'A1', season: 'Winter' },
  })
  const opened = productValues({ product, extras: extras.read(tx((tx) => tx.getDoc('offers', `px_${product.uid}`))!) })
  shop.adjustStock(product.id, -3, 'sold')
  shop.saveProductEntry({ product: { id: product.id, name: 'Chai Patti' }, extras: { rack: 'B2' } })

  const save = (values: Partial<ProductValues>) =>
    shop.saveProductEntry(changedProductEntry({ ...opened, ...values }, opened, product.id))
  expect(save({ sale: '70', brand: 'Noor', stock: '' })).toMatchObject({
    name: 'Chai Patti',
    salePrice: 70,
    wholesalePrice: 70,
    stockQuantity: 7,
  })
  expect(save({ stock: '12' })).toMatchObject({ stockQuantity: 9 })
  expect(extras.read(tx((tx) => tx.getDoc('offers', `px_${product.uid}`))!)).toMatchObject({
    brand: 'Noor',
    rack: 'B2',
    season: 'Winter',
  })
  shop.deleteProduct(product.id)
  expect(save({ sale: '80' })).toEqual({ refused: 'Ye product ab list mein nahi.' })
})
