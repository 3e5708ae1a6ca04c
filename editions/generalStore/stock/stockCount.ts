import type { Product } from '#core/products/product.ts'
import { countDifference, type ProductCount } from '#core/products/stock/stockCount.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import { leavesByNumber } from '../products/leavesByNumber.ts'

/** What was typed for a product, and what the program knew at that moment. */
export interface TypedCount extends Omit<ProductCount, 'counted'> {
  text: string
}

export const typedCount = (product: Product, text: string): TypedCount => ({
  text,
  stock: product.stockQuantity,
  corrected: product.corrected,
})

/** An empty or unreadable field says nothing: the stock is taken to be right. */
export const productCount = ({ text, ...known }: TypedCount): ProductCount => ({
  ...known,
  counted: typedNumber(text) ?? known.stock,
})

/** How much more or less was counted than there should have been, and nobody else has corrected since. */
export const missingOrOver = (product: Product, count: TypedCount): number =>
  typedNumber(count.text) === undefined ? 0 : countDifference(productCount(count), product)

/** Why the stock cannot be brought to this count: a phone or laptop that is missing leaves it by its own number. */
export function countProblem(shop: ShopController, product: Product, count: TypedCount): string | undefined {
  const isNumbered = leavesByNumber(shop, product, -missingOrOver(product, count))
  return isNumbered && `${product.name}: ${isNumbered}`
}
