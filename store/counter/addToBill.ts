import type { Product } from '../../core/products/product.ts'
import { variantOf } from '../../core/products/variants.ts'
import { quickAdd } from '../../core/sales/cart/cart.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { traitsOf } from '../../core/shop/shopOptions.ts'
import { pickVariant } from '../garments/pickVariant.tsx'

/** Adds one unit to the cart, with sound and animation. For a garment article the user first picks the size. */
export async function addToBill(shop: ShopController, product: Product): Promise<boolean> {
  const article = traitsOf(shop).hasVariants ? variantOf(shop, product)?.article : undefined
  const chosen = article ? await pickVariant(shop, article) : product
  if (!chosen || !quickAdd(shop, chosen)) return false
  if (!shop.prefs.sounds) shop.ports.playBeep()
  shop.ports.feedback({ kind: 'addedToCart', title: 'Cart mein add', detail: chosen.name })
  return true
}
