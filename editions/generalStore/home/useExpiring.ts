import { useMemo } from 'react'
import { daysToExpiry } from '#core/products/stock/daysToExpiry.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import { useToday } from '#shell/home/useToday.ts'

/** How many products have expired, and how many will within the days that the shop has set. */
export function useExpiring(): { expired: number; soon: number; days: number } {
  const products = useShop((shop) => shop.products)
  const days = useShop(settingsOf).expiryDays
  const today = useToday()
  return useMemo(() => {
    const found = { expired: 0, soon: 0, days }
    for (const product of products.rows) {
      const left = product.expiryDate ? daysToExpiry(product, today.start) : undefined
      if (left === undefined || left > days) continue
      if (left < 0) found.expired++
      else found.soon++
    }
    return found
  }, [products, days, today])
}
