import type { OutboxEntry } from '#core/database/outbox.ts'
import { rowsOf } from '#core/database/TablePiece.ts'
import { workerLink } from '#core/database/workerLink.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { readBusinessType } from '#core/kinds.ts'
import type { StockMove } from '#core/products/stock/stockMove.ts'
import { allData } from '#web/data.ts'
import { partsAstray, sampleShops, shopBehind } from '../everyKind/sampleShops.ts'

/** Each kind has a host name, and so a storage, of its own. */
const kind = readBusinessType(location.hostname.split('.')[0]) ?? 'general'
const sample = sampleShops[kind]

const worker = new Worker(new URL('../../web/database.worker.ts', import.meta.url), { type: 'module' })
const link = workerLink(worker, allData)
const read = async <T>(table: string): Promise<T[]> => rowsOf(await link.readTable(table, 0, 1e9))

async function filledShop() {
  const shop = await shopBehind(link)
  if ((await read('pending_sync')).length === 0) await sample.fill(shop)
  return shop
}

/** Sells without a pause until the browser is killed. Like a cashier who is not sure, it begins with the last sale again. */
async function sell(): Promise<void> {
  const shop = await filledShop()
  for (let number = Math.max(1, sample.sales(shop).length); ; number++) {
    await sample.sell(shop, `sale${number}`)
    document.title = String(number)
  }
}

/** What does not agree: nothing, unless a part of a sale was stored and another was not. */
async function findFaults(): Promise<{ sales: number; faults: string[] }> {
  const shop = await filledShop()
  const sales = sample.sales(shop)
  const faults = partsAstray(kind, shop)
  const queued = new Set((await read<OutboxEntry>('pending_sync')).map(({ refUid }) => refUid))
  for (const uid of sales) if (!queued.has(uid)) faults.push(`${kind}: ${uid} would never be sent`)
  const moves = await read<StockMove>('stock_transactions')
  for (const { id, name, stockQuantity } of shop.products.rows) {
    const moved = sumOf(moves, (move) => (move.productId === id ? move.quantityChanged : 0))
    if (moved !== stockQuantity) faults.push(`${kind}: ${name} has a stock of ${stockQuantity}, but moves of ${moved}`)
  }
  return { sales: sales.length, faults }
}

Object.assign(window, { sell, findFaults })
