import type { ShopController } from '#core/shop/ShopController.ts'
import type { restaurantData } from './data.ts'

/** The restaurant's operations, as the page calls them. */
export const restaurantCalls = (shop: ShopController) => shop.calls<typeof restaurantData>('dinaro')
