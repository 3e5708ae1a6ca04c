import { useMemo } from 'react'
import type { DayFigures } from '../../core/records/dayFigures.ts'
import type { MobileDaySummary } from '../../core/records/mobileDay.ts'
import { dayFigures } from '../../core/shop/dayFigures.ts'
import { mobileDaySummary } from '../../core/shop/mobileDay.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { useToday } from './useToday.ts'

export interface Today {
  figures: DayFigures
  /** with what mobile loads earned, which are no bills */
  profit: number
  /** of a phone shop */
  mobile?: MobileDaySummary
}

/** What the day has brought so far; none until the bills are read. */
export function useDayFigures(): Today | undefined {
  const shop = useShopController()
  const kind = useShop(kindOf)
  const { sales, items, docs, expenses } = useDayLists()
  const today = useToday()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the figures are made from these lists
  return useMemo(() => {
    if (!sales.loaded || !items.loaded) return undefined
    const figures = dayFigures(shop, today.start)
    const mobile = kind === 'mobile' ? mobileDaySummary(shop, today) : undefined
    return { figures, mobile, profit: figures.profit + (mobile?.loadProfit ?? 0) }
  }, [shop, kind, sales, items, docs, expenses, today])
}

function useDayLists() {
  const sales = useShop((shop) => shop.sales)
  const items = useShop((shop) => shop.saleItems)
  const docs = useShop((shop) => shop.docs)
  const expenses = useShop((shop) => shop.expenses)
  return { sales, items, docs, expenses }
}
