import type { Product } from '#core/products/product.ts'
import { countDifference, type ProductCount } from '#core/products/stock/stockCount.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import { leavesByNumber } from '../products/leavesByNumber.ts'

/** What was typed for a product, and what the program knew at that moment. */
export interface TypedCount extends Omit<ProductCount, 'counted'> {
  text: string
}

/** By product id. */
export type TypedCounts = Readonly<Record<number, TypedCount>>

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

/** What the counts change in the stock. A phone or laptop that is missing leaves it by its own number: `problems` say so. */
export function countChanges(shop: ShopController, counts: TypedCounts) {
  const problems: string[] = []
  const changes = Object.entries(counts).flatMap(([id, count]) => {
    const product = shop.products.get(Number(id))
    const difference = product ? missingOrOver(product, count) : 0
    if (!product || difference === 0) return []
    const isNumbered = leavesByNumber(shop, product, -difference)
    if (!isNumbered) return { id: product.id, count: productCount(count), value: difference * product.purchasePrice }
    problems.push(`${product.name}: ${isNumbered}`)
    return []
  })
  return { changes, problems }
}
