import type { Product } from '#core/products/product.ts'
import type { ShopController } from '#core/shop/ShopController.ts'

/** `pickVariant` for the screens of all stores: only a shop that sells sizes and colours loads the sheet. */
export async function askVariant(shop: ShopController, article: string): Promise<Product | undefined> {
  const { pickVariant } = await import('./pickVariant.tsx')
  return pickVariant(shop, article)
}
