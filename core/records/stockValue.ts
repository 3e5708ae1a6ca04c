import type { Product } from './product.ts'

/** What the goods on the shelves cost and what they would bring. Lent things are no goods, and nobody has less than none. */
export function stockValue(products: readonly Product[]): { purchase: number; sale: number } {
  let purchase = 0
  let sale = 0
  for (const { isRental, stockQuantity, purchasePrice, salePrice } of products) {
    if (isRental || stockQuantity <= 0) continue
    purchase += stockQuantity * purchasePrice
    sale += stockQuantity * salePrice
  }
  return { purchase, sale }
}
