import { createContext, useContext, useMemo, useSyncExternalStore } from 'react'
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

/** What `read` makes of the documents and their tallies. It is made again when they change, or one of `inputs`. */
export function useFromDocs<T>(read: (shop: ShopController) => T, inputs: readonly unknown[] = []): T {
  const shop = useShopController()
  const docs = useShop(({ docs }) => docs)
  const tallies = useShop(({ tallies }) => tallies)
  // biome-ignore lint/correctness/useExhaustiveDependencies: `read` reaches the documents and tallies through the shop
  return useMemo(() => read(shop), [shop, docs, tallies, ...inputs])
}
