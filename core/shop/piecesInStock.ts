import type { Product } from '../records/product.ts'
import { madeOnce } from './madeOnce.ts'
import type { ListView } from './RecordList.ts'
import type { ShopController } from './ShopController.ts'

const counted = madeOnce((products: ListView<Product>) =>
  products.rows.reduce((sum, { stockQuantity }) => sum + stockQuantity, 0),
)

/** All goods together, counted by the piece: what garment shops go by. */
export const piecesInStock = (shop: ShopController): number => counted(shop.products)
