import { formatDate } from '#core/formats/dates.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { matchImportRows, type ProductImportRow } from '#core/products/bulk/productImport.ts'
import { extrasOf } from '#core/products/packsAndExtras.ts'
import type { Product } from '#core/products/product.ts'
import { noExtras } from '#core/products/productExtras.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { barcodeWords, costWords, nameWords, notRates, saleWords, stockWords } from '#documents/import/headingWords.ts'
import type { ImportedRow } from '#documents/import/ImportPreview.tsx'
import type { SheetSource } from '#documents/import/pickSheet.ts'
import type { SheetRow } from '#documents/import/sheetRows.ts'
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'

// Where two fields fit one header equally well, the one listed first gets it: "Low stock" is no stock.
const words = {
  lowStockAlert: ['low', 'alert', 'kam'],
  wholesalePrice: ['wholesale', 'w rate', 'w price'],
  purchasePrice: costWords,
  salePrice: saleWords,
  category: ['categ', 'qisam', 'group', 'department'],
  barcode: [...barcodeWords, 'code'],
  expiryDate: ['exp'],
  stock: stockWords,
  name: nameWords,
  unit: ['unit', 'uom'],
}

type Field = keyof typeof words

export const productColumns: SheetSource<Field> = {
  words,
  required: ['name'],
  units: ['unit'],
  ignore: ['urdu', 'dealer', 'minimum', 'min rate', 'max', ...notRates],
  shown: { name: 'Naam', salePrice: 'Sale rate', purchasePrice: 'Khareed rate', stock: 'Stock' },
  noColumn: 'File mein "Name" wala column nahi mila. Template istemal karein.',
}

export interface ProductSheetRow extends ProductImportRow, ImportedRow {}

/** The products of a price list, each with what will become of it. An empty or unreadable cell is left out. */
export function readProductImportRows(rows: readonly SheetRow<Field>[], products: readonly Product[]) {
  const units = new Map(products.map(({ id, unit }) => [id, unit]))
  const all = rows.map((cells) => readRow(cells))
  return matchImportRows(all, products).map((row, index): ProductSheetRow => {
    const { productId } = row
    return productId ? { ...readRow(rows[index], units.get(productId)), productId } : row
  })
}

/** Cells that are left out, and named, when they cannot be read. */
const optional = ['purchasePrice', 'wholesalePrice', 'stock', 'lowStockAlert', 'expiryDate', 'barcode'] as const

/** What a price is usually for. "2 dozen" in stock says nothing of the kind: the price is a piece's. */
const pricedUnits = ['Pcs', 'kg', 'Ltr', 'Meter', 'Feet', 'Packet', 'Bag']

/** Without a column for it, the unit is the stored product's, else the one written with a number: "50 kg". */
function readRow(cells: SheetRow<Field>, storedUnit?: string): ProductSheetRow {
  const written = [cells.unitIn('stock'), cells.unitIn('salePrice')]
  // "Units" may head a count
  const stated = cells.number('unit') === undefined ? cells.text('unit') : ''
  const unit = stated || storedUnit || written.find((name) => pricedUnits.includes(name))
  const salePrice = cells.amount('salePrice', unit)
  const row = {
    line: cells.line,
    name: cells.text('name'),
    category: cells.text('category') || undefined,
    barcode: cells.barcode('barcode') || undefined,
    unit: unit === storedUnit ? undefined : unit || undefined,
    expiryDate: cells.day('expiryDate'),
    purchasePrice: cells.amount('purchasePrice', unit),
    salePrice: salePrice ?? 0,
    wholesalePrice: cells.amount('wholesalePrice', unit),
    stock: cells.number('stock', unit),
    lowStockAlert: cells.amount('lowStockAlert', unit),
  }
  if (!row.name) return { ...row, problem: 'naam nahi' }
  if (row.salePrice <= 0) {
    const typed = salePrice === undefined && cells.text('salePrice')
    return { ...row, problem: typed ? `rate "${typed}" number nahi` : 'rate nahi' }
  }
  const unread = cells.quote(optional.filter((field) => cells.text(field) && row[field] === undefined))
  return unread ? { ...row, warning: `${unread} samajh nahi aaya, chhor diya` } : row
}

/** The whole catalogue as a sheet that the import reads again. */
export function productsSheet(shop: ShopController, now: number): WorksheetSpec {
  const { rows } = shop.products
  return {
    name: 'Products',
    titleLines: [
      [shop.prefs.businessName.trim() || 'Tallivo'],
      [`Products list — ${formatDate(now, 'd/M/yyyy')} • ${rows.length} products`],
    ],
    header: exported.map(([header]) => header),
    rows: rows.map((product) => {
      const values = { ...noExtras, ...extrasOf(shop, product), ...product }
      return exported.map(([, key]) => (typeof values[key] === 'number' ? quantityText(values[key]) : values[key]))
    }),
  }
}

const exported = [
  ['Barcode', 'barcode'],
  ['Name', 'name'],
  ['Urdu name', 'urdu'],
  ['Category', 'category'],
  ['Brand', 'brand'],
  ['Unit', 'unit'],
  ['Purchase rate', 'purchasePrice'],
  ['Sale rate', 'salePrice'],
  ['Wholesale rate', 'wholesalePrice'],
  ['Dealer rate', 'dealer'],
  ['MRP', 'mrp'],
  ['Minimum rate', 'minRate'],
  ['Stock', 'stockQuantity'],
  ['Low alert', 'lowStockAlert'],
  ['Max stock', 'maxStock'],
  ['Rack', 'rack'],
  ['Expiry', 'expiryDate'],
] as const
