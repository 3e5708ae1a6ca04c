import { createContext, useContext, useEffect, useMemo, useState, useSyncExternalStore } from 'react'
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
  const read = () => choose(shop)
  // the second is for papers that are drawn as text
  return useSyncExternalStore(shop.changes.listen, read, read)
}

/** What `read` makes of the documents and their tallies. It is made again when they change, or one of `inputs`. */
export function useFromDocs<T>(read: (shop: ShopController) => T, inputs: readonly unknown[] = []): T {
  const shop = useShopController()
  const docs = useShop(({ docs }) => docs)
  const tallies = useShop(({ tallies }) => tallies)
  // biome-ignore lint/correctness/useExhaustiveDependencies: `read` reaches the documents and tallies through the shop
  return useMemo(() => read(shop), [shop, docs, tallies, ...inputs])
}

/** How long after a change `useFollowing` looks again, in milliseconds: a saved record is on the screen by then. */
const followsAfter = 100

/**
 * A number that `read` makes of the documents and their tallies, for a badge on the frame: 0 at first. It follows a
 * moment after a change, and the screen draws again only for another number. Give a function that stays the same.
 */
export function useFollowing(read: (shop: ShopController) => number): number {
  const shop = useShopController()
  const [value, setValue] = useState(0)
  useEffect(() => {
    let seen: unknown[] = []
    let shown: number | undefined
    let timer: ReturnType<typeof setTimeout> | undefined
    const follow = () => {
      timer = undefined
      const now = [shop.docs, shop.tallies]
      if (now.every((list, at) => list === seen[at])) return
      seen = now
      const next = read(shop)
      // React may draw once more even for the value that it has.
      if (next !== shown) setValue(next)
      shown = next
    }
    follow()
    const stop = shop.changes.listen(() => {
      timer ??= setTimeout(follow, followsAfter)
    })
    return () => {
      stop()
      clearTimeout(timer)
    }
  }, [shop, read])
  return value
}
