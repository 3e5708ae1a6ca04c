import { memoize } from '../../database/memoize.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { unitStock } from '../../serials/imeiRecord.ts'
import type { ListView } from '../../shop/lists/RecordList.ts'
import type { TalliesView } from '../../shop/lists/TallyList.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import type { Product } from '../product.ts'

/**
 * What the goods on the shelves cost and what they would bring. Phones and laptops cost what each was bought for. Rental
 * items and negative stock are left out.
 */
export function stockValue(products: readonly Product[], tallies: TalliesView): { purchase: number; sale: number } {
  const [counts, costs] = [tallies.of(unitStock.byProduct), tallies.of(unitStock.costByProduct)]
  let purchase = 0
  let sale = 0
  for (const { uid, isRental, stockQuantity, purchasePrice, salePrice } of products) {
    if (isRental || stockQuantity <= 0) continue
    purchase += costs.get(uid) + Math.max(stockQuantity - counts.get(uid), 0) * purchasePrice
    sale += stockQuantity * salePrice
  }
  return { purchase, sale }
}

export const isLowOnStock = (product: Product): boolean =>
  !product.isRental && product.stockQuantity <= product.lowStockAlert

const lowOnes = memoize((products: ListView<Product>) => products.rows.filter(isLowOnStock))

/** What has to be ordered again; the same list until a product changes. */
export const lowStockProducts = (shop: ShopController): readonly Product[] => lowOnes(shop.products)

const counted = memoize((products: ListView<Product>) => sumOf(products.rows, ({ stockQuantity }) => stockQuantity))

/** All goods together, counted by the piece: what garment shops go by. */
export const piecesInStock = (shop: ShopController): number => counted(shop.products)
