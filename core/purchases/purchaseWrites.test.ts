import { describe, expect, it } from 'vitest'
import { testShop } from '../database/testShop.ts'
import { suppliers } from '../khata/party.ts'
import { products } from '../products/product.ts'
import { stockMoves } from '../products/stock/stockMove.ts'
import { purchaseLineOf } from './purchaseBill.ts'
import type { PurchaseInput } from './purchaseWrites.ts'

function shopWithGoods() {
  const shop = testShop()
  const rates = { purchasePrice: 50, salePrice: 75, wholesalePrice: 75 }
  const rice = shop.do.saveProductEntry({ product: { name: 'Chawal', stockQuantity: 5, ...rates } })
  const supplier = shop.do.addSupplier({ name: 'Bashir', balanceToGive: 100 })
  return {
    ...shop,
    rice,
    supplier,
    line: (quantity: number, rate: number) => purchaseLineOf(rice, quantity, rate),
    buy: (input: Partial<PurchaseInput>) =>
      shop.do.savePurchaseBill({ uid: 'b1', paid: 0, supplierUid: supplier.uid, lines: [], ...input }),
    stock: () => shop.tx((tx) => tx.get(products, rice.id)!.stockQuantity),
    owed: () => shop.tx((tx) => tx.get(suppliers, supplier.id)!.balanceToGive),
    moves: () => shop.tx((tx) => tx.list(stockMoves, 'productId', rice.id)).slice(1),
  }
}

describe('a purchase bill', () => {
  it('moves stock and khata once, however often it is pressed or deleted', () => {
    const shop = shopWithGoods()
    const bill = { lines: [shop.line(10, 50)], paid: 200, ref: '77' }
    expect(shop.buy(bill)).toMatchObject({ kind: 'bill', total: 500, paid: 200, supplierName: 'Bashir' })
    shop.buy(bill)
    expect([shop.stock(), shop.owed()]).toEqual([15, 400])
    expect(shop.moves()).toMatchObject([{ transactionType: 'PURCHASE', note: 'Purchase #77 • Bashir' }])

    shop.do.deletePurchaseBill('pb_b1')
    shop.do.deletePurchaseBill('pb_b1')
    expect([shop.stock(), shop.owed()]).toEqual([5, 100])
    expect(shop.moves()[1]).toMatchObject({ transactionType: 'ADJUSTMENT', note: 'Purchase bill delete #77' })
  })

  it('sends goods back against the khata, and brings them back when it is deleted', () => {
    const shop = shopWithGoods()
    const back = { isReturn: true, lines: [shop.line(5, 100)], paid: 200, saleRates: { [shop.rice.uid]: 1 } }
    expect(shop.buy(back)).toMatchObject({ kind: 'return', total: -500, paid: -200 })
    expect([shop.stock(), shop.owed()]).toEqual([0, -200])
    shop.do.deletePurchaseBill('pb_b1')
    expect([shop.stock(), shop.owed()]).toEqual([5, 100])
    expect(shop.tx((tx) => tx.get(products, shop.rice.id))).toMatchObject({ salePrice: 75 })
  })

  it('refuses a return of more than there is, over all lines together, and stores nothing', () => {
    const shop = shopWithGoods()
    const lines = [shop.line(3, 1), shop.line(3, 1)]
    expect(shop.buy({ isReturn: true, lines })).toEqual({ refused: 'Chawal: stock sirf 5 hai.' })
    expect(shop.buy({})).toEqual({ refused: 'Kam az kam aik item daalein.' })
    expect([shop.stock(), shop.owed(), shop.moves()]).toEqual([5, 100, []])
  })

  it.each([
    { rate: 50.004, sale: 0, wholesale: 75, now: [50, 75, 75] },
    { rate: 50.01, sale: 80, wholesale: 75, now: [50.01, 80, 80] },
    { rate: 0, sale: 80, wholesale: 70, now: [50, 80, 70] },
  ])('sets the rates to $now for a cost of $rate and a sale rate of $sale', ({ rate, sale, wholesale, now }) => {
    const shop = shopWithGoods()
    shop.do.updateProduct(shop.rice.id, { wholesalePrice: wholesale })
    shop.buy({ lines: [shop.line(1, rate)], updateRates: true, saleRates: { [shop.rice.uid]: sale } })
    const product = shop.tx((tx) => tx.get(products, shop.rice.id)!)
    expect([product.purchasePrice, product.salePrice, product.wholesalePrice]).toEqual(now)
  })

  it('keeps a line whose product is gone, and adds a supplier who was only typed', () => {
    const shop = shopWithGoods()
    shop.do.deleteProduct(shop.rice.id)
    const typed = { supplierUid: '', supplierName: ' Naya ' }
    expect(shop.buy({ ...typed, lines: [shop.line(2, 10)] })).toMatchObject({ total: 20, supplierName: 'Naya' })
    expect(shop.tx((tx) => tx.find(suppliers, 'name', 'Naya'))).toMatchObject({ balanceToGive: 20 })
  })
})

it('counts goods in packs as loose units', () => {
  const product = { uid: 'p', name: 'Sabun' }
  const pack = { productUid: 'p', name: 'Peti', size: 12, rate: 700, wsRate: 0 }
  expect(purchaseLineOf(product, 2, 600, pack)).toEqual({ u: 'p', n: 'Sabun', q: 24, r: 50, p: 'Peti', pq: 2 })
  expect(purchaseLineOf(product, 2, 600, { ...pack, size: 1 })).toMatchObject({ q: 2, r: 600, p: '', pq: 0 })
})

it('keeps a supplier payment and an amount-only bill in step with the khata', () => {
  const shop = shopWithGoods()
  const press = { uid: 'x', supplierId: shop.supplier.id, bill: 1000, payment: 300.005, note: 'Rent' }
  shop.do.recordSupplierBill(press)
  shop.do.recordSupplierBill(press)
  expect(shop.owed()).toBeCloseTo(799.99, 6)
  shop.do.deleteSupplierPayment('sp_x')
  shop.do.deleteSupplierPayment('sp_x')
  expect(shop.owed()).toBeCloseTo(1100, 6)
  shop.do.recordSupplierBill({ ...press, uid: 'y', bill: 0, payment: -500 })
  expect(shop.owed()).toBeCloseTo(1600, 6)
})
