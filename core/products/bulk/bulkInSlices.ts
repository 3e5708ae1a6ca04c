import { accepted } from '../../database/refusal.ts'
import { type BulkRun, countInSlices, inSlices } from '../../shop/inSlices.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import type { Product } from '../product.ts'
import type { ProductCount } from '../stock/stockCount.ts'
import type { GridEdit, ImportCounts, RateChange } from './bulkWrites.ts'
import type { ProductImportRow } from './productImport.ts'

/** Corrects the stock by what was counted, by product id; gives the number of products that differed. */
export const applyStockCount = (
  shop: ShopController,
  counts: ReadonlyMap<number, ProductCount>,
  run: BulkRun = {},
): Promise<number> => countInSlices([...counts], run, (slice) => shop.db.applyStockCount(slice))

/** All rates or none: after a power cut a second run would raise those twice that were raised before it. */
export const bulkUpdatePrices = async (
  shop: ShopController,
  products: readonly Product[],
  change: RateChange,
): Promise<number> => {
  const ids = products.map((product) => product.id)
  return accepted(await shop.db.bulkUpdatePrices(ids, change))
}

/** Stores the cells that were changed in the product grid, by product id. */
export const bulkUpdateProducts = (
  shop: ShopController,
  edits: ReadonlyMap<number, GridEdit>,
  run: BulkRun = {},
): Promise<number> => countInSlices([...edits], run, (slice) => shop.db.bulkUpdateProducts(slice))

/** Every slice costs a commit and a redraw. This many rows with their stock moves are still patched into the lists. */
const importSlice = 900

export async function importProducts(
  shop: ShopController,
  rows: readonly ProductImportRow[],
  replacesStock = false,
  run: BulkRun = {},
): Promise<ImportCounts> {
  const counts = { added: 0, updated: 0, skipped: 0 }
  await inSlices(
    rows,
    run,
    async (slice) => {
      const { added, updated, skipped } = accepted(await shop.db.importProducts(slice, replacesStock))
      counts.added += added
      counts.updated += updated
      counts.skipped += skipped
    },
    importSlice,
  )
  return counts
}
