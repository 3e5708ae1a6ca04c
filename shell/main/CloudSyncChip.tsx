import { useShop, useShopController } from '#core/shop/useShop.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { missesOthers } from '#core/sync/runs/syncStatus.ts'
import { CloudChip } from '#kit/menus/CloudChip.tsx'
import type { WifiState } from '#kit/menus/StatusChips.tsx'
import type { CloudState } from '#kit/menus/syncState.ts'
import { openEntry } from '../menu/MenuEntry.ts'
import { shellEntries } from '../menu/shellEntries.ts'

/** The state of the sync, in the form that the kit's chips and buttons take. */
export function useCloudState(): CloudState {
  const shop = useShopController()
  const { busy, failed, pending, isSynced, text } = useShop(({ sync }) => sync)
  return { busy, failed, waiting: pending, isBehind: !isSynced, text, sync: () => void syncNow(shop) }
}

/** What takes longer, in milliseconds, is not just on its way. */
const onItsWay = 60_000

/** Whether somebody should look at the sync: changes were refused or have waited for a while, or none arrive from others. */
export const useIsSyncStuck = (): boolean =>
  useShop((shop) => {
    const { failed, pending, behindFor } = shop.sync
    return failed > 0 || (pending > 0 && behindFor >= onItsWay) || missesOthers(shop, onItsWay)
  })

/** The Wi-Fi chip of every kind: `<StatusChips wifi={useWifiState()} cloud={useCloudState()} />`. */
export function useWifiState(): WifiState {
  const linked = useShop(({ ports }) => ports.lan.linked)
  return { linked, open: () => openEntry(shellEntries.wifiSync) }
}

export function CloudSyncChip() {
  return <CloudChip cloud={useCloudState()} />
}
