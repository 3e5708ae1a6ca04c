import type { Product } from '../records/product.ts'
import { madeOnce } from './madeOnce.ts'
import type { ListView } from './RecordList.ts'
import type { ShopController } from './ShopController.ts'

export const isLowOnStock = (product: Product): boolean =>
  !product.isRental && product.stockQuantity <= product.lowStockAlert

const lowOnes = madeOnce((products: ListView<Product>) => products.rows.filter(isLowOnStock))

/** What has to be ordered again; the same list until a product changes. */
export const lowStockProducts = (shop: ShopController): readonly Product[] => lowOnes(shop.products)
