import { describe, expect, it } from 'vitest'
import { customers } from '../khata/party.ts'
import { products } from '../products/product.ts'
import { stockMoves } from '../products/stock/stockMove.ts'
import { saleItems, sales } from '../sales/sale.ts'
import { addSale } from '../sales/saleWrites.ts'
import { writeOrigin } from '../sync/push/backupOrigin.ts'
import { outbox } from './outbox.ts'
import { testShop } from './testShop.ts'

type Shop = ReturnType<typeof testShop>

const rows = (shop: Shop, table: string) => shop.tx((tx) => tx.query(`SELECT * FROM ${table} ORDER BY id`))
const waiting = (shop: Shop) =>
  rows(shop, 'pending_sync').map((row) => [row.opType, row.entityType, row.payload && JSON.parse(String(row.payload))])
const sent = (shop: Shop) =>
  shop.tx((tx) => {
    for (const { id } of tx.query<{ id: number }>('SELECT id FROM pending_sync')) tx.remove(outbox, id)
  })

describe('a sale', () => {
  it('stores the bill, its lines, the stock and the udhaar together, and takes them back once', () => {
    const shop = testShop()
    const cheeni = shop.do.saveProductEntry({
      product: { name: 'Cheeni', stockQuantity: 2.4, salePrice: 145, unit: 'kg' },
    })
    sent(shop)
    const lines = [1.5, 1].map((quantity) => ({
      productId: cheeni.id,
      productName: 'Cheeni',
      quantity,
      salePrice: 145,
    }))
    const bill = { billNumber: 'A1B-00001', customerName: ' Haji Saleem ', grandTotal: 362.5, balanceDue: 300 }

    expect(shop.tx((tx) => addSale(tx, bill, lines))).toMatchObject({ refused: expect.stringContaining('Cheeni') })
    expect([rows(shop, 'sales'), rows(shop, 'customers'), waiting(shop)]).toEqual([[], [], []])

    const sale = shop.tx((tx) => addSale(tx, bill, lines, true))
    expect(shop.tx((tx) => tx.get(products, cheeni.id)?.stockQuantity)).toBe(-0.1)
    expect(rows(shop, 'stock_transactions').slice(1)).toMatchObject([
      { transactionType: 'SALE', quantityChanged: -1.5, resultingStock: 0.9, note: 'Sold to Haji Saleem' },
      { transactionType: 'SALE', quantityChanged: -1, resultingStock: -0.1 },
    ])
    expect(shop.tx((tx) => tx.find(customers, 'uid', sale.customerUid))).toMatchObject({
      name: 'Haji Saleem',
      balanceToGet: 300,
      totalPurchases: 362.5,
    })
    expect(waiting(shop)).toEqual([
      ['UPSERT', 'customer', { initialBalance: 0, initialPurchases: 0 }],
      ['SALE', 'sale', ''],
    ])

    expect([shop.do.returnBill(sale.id), shop.do.returnBill(sale.id)]).toEqual([true, false])
    expect(shop.tx((tx) => tx.get(products, cheeni.id)?.stockQuantity)).toBe(2.4)
    expect(rows(shop, 'customers')).toMatchObject([{ balanceToGet: 0, totalPurchases: 0 }])
    expect(shop.tx((tx) => tx.list(stockMoves, 'transactionType', 'RETURN'))).toHaveLength(2)
  })

  it.each([
    ['  walk-in CUSTOMER', 50, 'Walk-in Customer', 0],
    ['Rashid', 0, 'Rashid', 0],
    ['Rashid', 50, 'Rashid', 1],
  ])('to %j with %i due belongs to %j', (customerName, balanceDue, stored, made) => {
    const shop = testShop()
    const sale = shop.tx((tx) => addSale(tx, { customerName, balanceDue }, [{ productName: 'Service', quantity: 1 }]))
    expect(sale).toMatchObject({ customerName: stored })
    expect(rows(shop, 'customers')).toHaveLength(made)
    expect(shop.tx((tx) => tx.list(saleItems, 'saleUid', sale.uid))).toHaveLength(1)
    expect(shop.tx((tx) => tx.get(sales, sale.id)?.customerUid !== '')).toBe(made === 1)
  })
})

describe('an edit', () => {
  it('adds only what the user changed to the stock as it is now', () => {
    const shop = testShop()
    const { id } = shop.do.saveProductEntry({ product: { name: 'Chai', stockQuantity: 10 } })
    shop.tx((tx) => addSale(tx, {}, [{ productId: id, quantity: 2 }]))
    sent(shop)
    expect(shop.do.updateProduct(id, { name: 'Chai Patti' })).toMatchObject({ stockQuantity: 8 })
    expect(shop.do.updateProduct(id, {}, -2.5)).toMatchObject({ name: 'Chai Patti', stockQuantity: 5.5 })
    expect(waiting(shop)).toEqual([
      ['UPSERT', 'product', { keys: ['name'] }],
      ['UPSERT', 'product', { keys: ['stockQuantity'] }],
      ['STOCK_DELTA', 'product', { delta: -2.5 }],
    ])
  })

  it('of a record that waits itself is one of its own: others may have got that record from elsewhere', () => {
    const shop = testShop()
    const { id } = shop.do.addCustomer({ name: 'Ali' })
    shop.do.updateCustomer(id, { phone: '0300' })
    expect(waiting(shop)).toEqual([
      ['UPSERT', 'customer', { initialBalance: 0, initialPurchases: 0 }],
      ['UPSERT', 'customer', { keys: ['phone'] }],
    ])
  })

  it('waits in the row that is already queued, unless that one was sent, is in a backup or create-only, or is older than a deletion', () => {
    const shop = testShop()
    const write = (data: object) => shop.do.upsertDoc({ collection: 'imei', uid: 'x', data: { ...data } })
    const queued = () => rows(shop, 'pending_sync').map((row) => row.opType)
    shop.do.upsertDoc({ collection: 'imei', uid: 'x', data: { a: 1 } }, true)
    write({ b: 2 })
    write({ b: 3 })
    expect(queued()).toEqual(['DOC', 'DOC'])
    shop.tx((tx) => tx.update(outbox, 2, { attempts: 1 }))
    write({ b: 4 })
    expect(queued()).toEqual(['DOC', 'DOC', 'DOC'])
    shop.tx(writeOrigin)
    write({ b: 5 })
    expect(queued()).toEqual(['DOC', 'DOC', 'DOC', 'DOC'])
    shop.do.deleteDoc('imei', 'x')
    write({ c: 5 })
    expect(queued()).toEqual(['DOC', 'DOC', 'DOC', 'DOC', 'DOC_DELETE', 'DOC'])
    expect(shop.tx((tx) => tx.getDoc('imei', 'x')?.data)).toMatchObject({ c: 5, uid: 'x', updatedAt: shop.source.time })
  })
})

it('gives a supplier its balance by additions', () => {
  const shop = testShop()
  const { id } = shop.do.addSupplier({ name: 'Malik Traders', balanceToGive: 500 })
  sent(shop)
  shop.do.updateSupplier(id, { company: 'Malik' })
  shop.do.updateSupplier(id, { phone: '0301' }, 400)
  expect(waiting(shop)).toEqual([
    ['UPSERT', 'supplier', { keys: ['company'] }],
    ['UPSERT', 'supplier', { keys: ['phone'] }],
    ['SUPPLIER_DELTA', 'supplier', { balance: 400, orders: 0 }],
  ])
})
