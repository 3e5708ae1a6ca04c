import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { syncNow } from '../../core/sync/runs/sync.ts'
import type { CloudState } from '../../kit/menus/syncState.ts'

/** How the shop's changes stand, as the kit's chips and buttons take it. */
export function useCloudState(): CloudState {
  const shop = useShopController()
  const { busy, failed, pending, isSynced, text } = useShop(({ sync }) => sync)
  return { busy, failed, waiting: pending, isBehind: !isSynced, text, sync: () => void syncNow(shop) }
}
