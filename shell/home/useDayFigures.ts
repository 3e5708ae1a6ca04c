import type { DayFigures } from '#core/closing/dayFigures.ts'
import { dayFigures, type OwnCash } from '#core/closing/periodFigures.ts'
import type { DateRange } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop } from '#core/shop/useShop.ts'
import { useEdition } from '../Edition.ts'
import { useToday } from './useToday.ts'

/** Today's figures so far; undefined until the bills are loaded. */
export function useDayFigures(): DayFigures | undefined {
  const today = useToday()
  const { ownCash } = useEdition()
  return useShop((shop) => todayOf(shop, today, ownCash))
}

const known = new WeakMap<ShopController, { sources: readonly unknown[]; today: DayFigures }>()

/** Several cards show these figures, so they are cached until one of the lists changes. */
function todayOf(shop: ShopController, range: DateRange, ownCash: readonly OwnCash[] = []): DayFigures | undefined {
  const { sales, saleItems, docs, expenses } = shop
  if (!sales.loaded || !saleItems.loaded) return undefined
  // each card has an edition of its own, with a list of its own
  const sources = [sales, saleItems, docs, expenses, range.start, ownCash.length, ...ownCash]
  const last = known.get(shop)
  if (last && sources.every((source, place) => source === last.sources[place])) return last.today
  const today = dayFigures(shop, range.start, ownCash)
  known.set(shop, { sources, today })
  return today
}
