import { expect, test } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import { importProducts } from '#core/products/bulk/bulkInSlices.ts'
import type { Product } from '#core/products/product.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { type FileRow, parseCsvRows } from '#documents/import/parseCsvRows.ts'
import { readXlsxRows } from '#documents/import/readXlsxRows.ts'
import { sheetRows } from '#documents/import/sheetRows.ts'
import { buildWorkbook } from '#documents/workbook/buildWorkbook.ts'
import { gridEdits, withCell } from './gridEdits.ts'
import { productColumns, productsSheet, readProductImportRows } from './productSheet.ts'

const read = (rows: FileRow[]) => readProductImportRows(sheetRows(rows, productColumns)!, [])

test.each([
  'Item Code,Item Description,Wholesale Price,Cost Price,Retail Price,Low Stock,Qty',
  'Barcode,Naam,W/S rate,Khareed rate,Rate,Kam,Stock',
  'Code,Product,Wholesale,Unit cost,Unit price,Alert,Quantity',
  'Code,Product,Wholesale,Cost/Unit,Price per Unit,Alert,Units in Stock',
])('the header %s', (header) => {
  expect(read(parseCsvRows(`${header}\n123456.0,Tea,450,400,"Rs 1,500/-",3,20`))).toEqual([
    {
      line: 2,
      barcode: '123456',
      name: 'Tea',
      wholesalePrice: 450,
      purchasePrice: 400,
      salePrice: 1500,
      lowStockAlert: 3,
      stock: 20,
    },
  ])
})

test('each bad row says why', () => {
  const text = 'Name,Sale,Barcode,Stock\n,5\nTea,\nSalt,abc\nRice,9,8.96E+12,many'
  expect(read(parseCsvRows(text)).map((row) => [row.problem, row.warning])).toEqual([
    ['naam nahi', undefined],
    ['rate nahi', undefined],
    ['rate "abc" number nahi', undefined],
    [undefined, 'Stock "many", Barcode "8.96E+12" samajh nahi aaya, chhor diya'],
  ])
})

test('an amount counts only in the unit of its product', () => {
  const file = parseCsvRows(
    'Name,Rate,Purchase,Stock\nCheeni,150/kg,"5,000/bori",50 kg\nGhee,"1,050/-",900,2 dozen\nSoap,95,,2 dozen',
  )
  const stored = { id: 7, name: 'Ghee', barcode: '', unit: 'Pcs', salePrice: 1000 } as Product
  expect(readProductImportRows(sheetRows(file, productColumns)!, [stored])).toMatchObject([
    { unit: 'kg', salePrice: 150, purchasePrice: undefined, stock: 50, warning: expect.stringContaining('5,000/bori') },
    { productId: 7, unit: undefined, salePrice: 1050, stock: undefined, warning: expect.stringContaining('2 dozen') },
    { unit: undefined, salePrice: 95, stock: undefined, warning: expect.stringContaining('2 dozen') },
  ])
})

test('a number is no unit', () => {
  expect(read(parseCsvRows('Name,Rate,Units\nTea,470,24\nOil,520,Ltr')).map(({ unit }) => unit)).toEqual([
    undefined,
    'Ltr',
  ])
})

test('the export imports again without a change, and as the same goods into another shop', async () => {
  const open = async (data = testShop()) => {
    const shop = new ShopController(localLink(data.store), {} as Ports)
    await shop.readLists().all
    return shop
  }
  const data = testShop()
  const rates = { purchasePrice: 125 / 3, salePrice: 50, wholesalePrice: 47.5 }
  data.do.saveProductEntry({
    product: {
      name: 'Tea & "Co"',
      barcode: '0012',
      ...rates,
      stockQuantity: -2.5,
      lowStockAlert: 0,
    },
    extras: { urdu: 'چائے', dealer: 44, minRate: 45, maxStock: 90, mrp: 55 },
  })
  data.do.saveProductEntry({
    product: { name: 'Milk', barcode: '8964000000011', ...rates, unit: 'L', expiryDate: '2026-06-30' },
  })
  const shop = await open(data)
  const before = structuredClone(shop.products.rows)
  const sheet = sheetRows(readXlsxRows(buildWorkbook([productsSheet(shop, 0)], 'Shop')), productColumns)!
  data.source.time += 1000
  const counts = await importProducts(shop, readProductImportRows(sheet, shop.products.rows), true)
  expect(counts).toEqual({ added: 0, updated: 2, skipped: 0 })
  expect(shop.products.rows).toEqual(before)

  const other = await open()
  await importProducts(other, readProductImportRows(sheet, []))
  expect(other.products.rows).toMatchObject(
    before.map(({ id, uid, createdAt, updatedAt, ...goods }) => ({ ...goods, purchasePrice: 41.667 })),
  )
})

test('of the grid only what differs and can be read is stored', () => {
  let texts = withCell(new Map(), 1, 'sale', '55', '50')
  texts = withCell(texts, 1, 'sale', '50', '50')
  texts = withCell(texts, 2, 'purchase', '.', '40')
  texts = withCell(texts, 2, 'mrp', '', '60')
  texts = withCell(texts, 2, 'rack', ' A1 ', '')
  expect([...gridEdits(texts)]).toEqual([[2, { mrp: 0, rack: 'A1' }]])
})
