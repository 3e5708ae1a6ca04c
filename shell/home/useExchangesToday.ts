import { useMemo } from 'react'
import { saleExtras, saleExtrasUid } from '../../core/sales/saleExtras.ts'
import { salesBetween } from '../../core/sales/saleLists.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { useToday } from './useToday.ts'

/** How many of today's bills took the place of an earlier one. */
export function useExchangesToday(): number {
  const shop = useShopController()
  const sales = useShop((controller) => controller.sales)
  const docs = useShop((controller) => controller.docs)
  const today = useToday()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bills are those of this list
  return useMemo(
    () =>
      salesBetween(shop, today.start, today.end).filter(({ uid }) => docs.get(saleExtras, saleExtrasUid(uid))?.exFrom)
        .length,
    [shop, sales, docs, today],
  )
}
