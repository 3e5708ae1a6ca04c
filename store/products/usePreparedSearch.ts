import { useEffect } from 'react'
import { extras } from '../../core/products/productExtras.ts'
import { findProducts } from '../../core/products/productSearch.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'

/** The first search makes the texts that all others look through: in a moment's rest, before anybody types. */
export function usePreparedSearch(): void {
  const shop = useShopController()
  const isRead = useShop((shop) => shop.products.loaded && shop.docs.loaded(extras))
  useEffect(() => {
    if (!isRead) return
    const waiting = requestIdleCallback(() => findProducts(shop, 'a', 1))
    return () => cancelIdleCallback(waiting)
  }, [shop, isRead])
}
