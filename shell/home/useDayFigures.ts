import type { DayFigures } from '../../core/closing/dayFigures.ts'
import { dayFigures } from '../../core/closing/periodFigures.ts'
import type { DateRange } from '../../core/formats/dates.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { type MobileDaySummary, summarizeMobileDay } from '../../editions/mobile/day/mobileDay.ts'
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
  const today = useToday()
  return useShop((shop) => todayOf(shop, today))
}

const known = new WeakMap<ShopController, { sources: readonly unknown[]; today: Today }>()

/** All parts of the home show the same figures: they are made once for each change of what they come from. */
function todayOf(shop: ShopController, range: DateRange): Today | undefined {
  const { sales, saleItems, docs, expenses } = shop
  if (!sales.loaded || !saleItems.loaded) return undefined
  const sources = [sales, saleItems, docs, expenses, range.start]
  const last = known.get(shop)
  if (last?.sources.every((source, place) => source === sources[place])) return last.today
  const figures = dayFigures(shop, range.start)
  const mobile = kindOf(shop) === 'mobile' ? summarizeMobileDay(shop, range) : undefined
  const today = { figures, mobile, profit: figures.profit + (mobile?.loadProfit ?? 0) }
  known.set(shop, { sources, today })
  return today
}
