import type { coreData } from '../../core/data.ts'
import { callsOver } from '../../core/database/operations.ts'
import type { OutboxEntry } from '../../core/database/outbox.ts'
import { rowsOf } from '../../core/database/TablePiece.ts'
import { workerLink } from '../../core/database/workerLink.ts'
import { roundTo3Decimals } from '../../core/formats/rounding.ts'
import type { Customer } from '../../core/khata/party.ts'
import type { Product } from '../../core/products/product.ts'
import type { StockMove } from '../../core/products/stock/stockMove.ts'
import type { Sale, SaleItem } from '../../core/sales/sale.ts'

const link = workerLink(new Worker(new URL('../../web/database.worker.ts', import.meta.url), { type: 'module' }), [])
const shop = callsOver<typeof coreData>('', async (operation, args) => (await link.run(operation, args)).result)
const read = async <T>(table: string): Promise<T[]> => rowsOf(await link.readTable(table, 0, 1e9))

const firstStock = 1000

/** Sells without a pause until the browser is killed. */
async function sell(): Promise<void> {
  let goods = await read<Product>('products')
  while (goods.length < 4) {
    await shop.addProduct({ name: `Item ${goods.length}`, stockQuantity: firstStock })
    goods = await read<Product>('products')
  }
  for (let number = (await read('sales')).length; ; number++) {
    const lines = goods.map(({ id, name }, place) => ({
      productId: id,
      productName: name,
      quantity: ((number + place) % 3) + 0.5,
    }))
    const bill = { billNumber: `K-${number}`, customerName: 'Haji Saleem', grandTotal: 10, balanceDue: 10 }
    await shop.addSale(bill, lines, true)
    document.title = String(number + 1)
  }
}

/** What does not agree: nothing, unless a part of a sale was stored and another was not. */
async function findFaults(): Promise<{ sales: number; faults: string[] }> {
  const [goods, sales, lines, moves, customers, outbox] = await Promise.all([
    read<Product>('products'),
    read<Sale>('sales'),
    read<SaleItem>('sale_items'),
    read<StockMove>('stock_transactions'),
    read<Customer>('customers'),
    read<OutboxEntry>('pending_sync'),
  ])
  const faults: string[] = []
  const sold = (id: number) =>
    lines.filter((line) => line.productId === id).reduce((sum, line) => sum + line.quantity, 0)
  for (const { id, name, stockQuantity } of goods) {
    const moved = moves.filter((move) => move.productId === id).reduce((sum, move) => sum + move.quantityChanged, 0)
    if (stockQuantity !== roundTo3Decimals(firstStock - sold(id)))
      faults.push(`${name}: stock ${stockQuantity}, sold ${sold(id)}`)
    if (stockQuantity !== roundTo3Decimals(moved)) faults.push(`${name}: stock ${stockQuantity}, moves ${moved}`)
  }
  for (const { id, uid, billNumber } of sales) {
    if (lines.filter((line) => line.saleId === id).length !== goods.length) faults.push(`${billNumber}: lines missing`)
    if (!outbox.some((row) => row.opType === 'SALE' && row.refUid === uid)) faults.push(`${billNumber}: never sent`)
  }
  if (lines.length !== sales.length * goods.length) faults.push('lines without a bill')
  if (sales.length > 0 && customers[0]?.balanceToGet !== sales.length * 10)
    faults.push(`balance ${customers[0]?.balanceToGet}`)
  return { sales: sales.length, faults }
}

Object.assign(window, { sell, findFaults })
