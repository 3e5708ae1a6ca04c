import { createContext, useContext, useSyncExternalStore } from 'react'
import type { ShopController } from './ShopController.ts'

export const ShopContext = createContext<ShopController | undefined>(undefined)

/** The shop itself, for what a screen does. */
export function useShopController(): ShopController {
  const shop = useContext(ShopContext)
  if (!shop) throw new Error('This screen stands outside the shop.')
  return shop
}

/**
 * What a screen shows of the shop: `useShop(shop => shop.products)`. It draws again only when the chosen value is
 * another one, so choose lists, single records and plain values, and compute from them in the screen.
 */
export function useShop<T>(choose: (shop: ShopController) => T): T {
  const shop = useShopController()
  return useSyncExternalStore(shop.changes.listen, () => choose(shop))
}
