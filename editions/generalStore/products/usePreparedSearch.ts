import { useEffect } from 'react'
import { extras } from '#core/products/productExtras.ts'
import { findProducts } from '#core/products/productSearch.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'

/** Builds the search index while the page is idle, so that the first typed letter is not slow. */
export function usePreparedSearch(): void {
  const shop = useShopController()
  const isRead = useShop((shop) => shop.products.loaded && shop.docs.loaded(extras))
  useEffect(() => {
    if (!isRead) return
    const waiting = requestIdleCallback(() => findProducts(shop, 'a', 1))
    return () => cancelIdleCallback(waiting)
  }, [shop, isRead])
}
