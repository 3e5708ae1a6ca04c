import { useShop, useShopController } from '#core/shop/useShop.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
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

/** The Wi-Fi chip of every kind: `<StatusChips wifi={useWifiState()} cloud={useCloudState()} />`. */
export function useWifiState(): WifiState {
  const linked = useShop(({ ports }) => ports.lan.linked)
  return { linked, open: () => openEntry(shellEntries.wifiSync) }
}

export function CloudSyncChip() {
  return <CloudChip cloud={useCloudState()} />
}
