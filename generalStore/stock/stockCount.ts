import { roundTo3Decimals } from '#core/formats/rounding.ts'
import type { Product } from '#core/products/product.ts'
import { typedNumber } from '#kit/formats/typedNumber.ts'

/** What was typed for a product, and the stock that the program had at that moment. */
export interface Count {
  text: string
  stock: number
}

/** How much more or less was counted than there should have been. An empty or unreadable field says nothing. */
export const countDifference = ({ text, stock }: Count): number =>
  roundTo3Decimals((typedNumber(text) ?? stock) - stock)

/** What the shelf must hold by now: other counters go on selling while the goods are counted. */
export const stockByCount = (product: Pick<Product, 'stockQuantity'>, count: Count): number =>
  roundTo3Decimals(product.stockQuantity + countDifference(count))
