import { useMemo } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { type MobileDaySummary, summarizeMobileDay } from './mobileDay.ts'

/** A period by line of business, kept up to date; undefined until the bills are loaded. */
export function useMobileDay(period: DateRange): MobileDaySummary | undefined {
  const shop = useShopController()
  const sales = useShop((shop) => shop.sales)
  const items = useShop((shop) => shop.saleItems)
  const expenses = useShop((shop) => shop.expenses)
  const docs = useShop((shop) => shop.docs)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the summary is made of these lists
  return useMemo(
    () => (sales.loaded && items.loaded && expenses.loaded ? summarizeMobileDay(shop, period) : undefined),
    [shop, period, sales, items, expenses, docs],
  )
}
