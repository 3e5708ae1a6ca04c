import { useMemo } from 'react'
import { daysToExpiry } from '#core/products/stock/daysToExpiry.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import { useToday } from '#shell/home/useToday.ts'

/** How many products have expired, and how many will within `days` (by default the shop's setting). */
export function useExpiring(days?: number): { expired: number; soon: number } {
  const products = useShop((shop) => shop.products)
  const within = useShop((shop) => days ?? settingsOf(shop).expiryDays)
  const today = useToday()
  return useMemo(() => {
    const found = { expired: 0, soon: 0 }
    for (const product of products.rows) {
      const left = product.expiryDate ? daysToExpiry(product, today.start) : undefined
      if (left === undefined || left > within) continue
      if (left < 0) found.expired++
      else found.soon++
    }
    return found
  }, [products, within, today])
}
