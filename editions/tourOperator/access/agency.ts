import type { ShopController } from '#core/shop/ShopController.ts'
import { useFromDocs, useShop, useShopController } from '#core/shop/useShop.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import type { tourOperatorData } from '../data.ts'
import { useCostVisible } from './Profit.tsx'
import { agencySettings } from './settings.ts'
import { useAccess } from './useAccess.ts'

// How the agency's screens reach its operations, its books and the user at work.

export const agencyCalls = (shop: ShopController) => shop.calls<typeof tourOperatorData>('caravo')

/**
 * All that a screen needs. It draws again when any record or sum changes; `docs` is then a new object, so a `useMemo`
 * over the books depends on it.
 */
export function useAgency() {
  const shop = useShopController()
  const docs = useShop((shop) => shop.docs)
  useShop((shop) => shop.tallies)
  return { shop, docs, calls: agencyCalls(shop), settings: settingsOf(shop, agencySettings), ...useAccess() }
}

/** What `read` makes of the books. It is worked out again only when a record has changed, or `key`, or what is hidden. */
export function useFromBooks<T>(read: (shop: ShopController) => T, key = ''): T {
  return useFromDocs(read, [useCostVisible(), key])
}
