import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { useSyncAlerts } from '#editions/shared/shell/KindShell.tsx'
import { commonEntries } from '#editions/shared/shell/menu.tsx'
import { type Alert, openAlerts } from '#kit/menus/openAlerts.tsx'
import { StatusChips } from '#kit/menus/StatusChips.tsx'
import { useCloudState, useWifiState } from '#shell/main/CloudSyncChip.tsx'
import { requireAdminPin } from '../staff/access.ts'

/** Its page shows the PIN with which any computer may read and change the whole restaurant, the staff's rights too. */
export async function openWifiSync(shop: ShopController): Promise<void> {
  if (await requireAdminPin(shop, 'WiFi Sync – Admin PIN')) void commonEntries.wifiSync.run?.(shop)
}

/** Wi-Fi, cloud and alerts, for the screens that stand outside the workspace: login, kitchen and rider. */
export function SyncChips({ alerts }: { alerts?: readonly (Omit<Alert, 'target'> | false | undefined)[] }) {
  const shop = useShopController()
  const sync = useSyncAlerts()
  const listed = alerts && [...alerts, ...sync].flatMap((alert) => (alert ? { ...alert, target: '' } : []))
  // These users have a single screen, so an alert leads nowhere else.
  const bell = listed && { count: listed.length, open: () => openAlerts({ alerts: listed, onOpen: () => undefined }) }
  const wifi = { ...useWifiState(), open: () => void openWifiSync(shop) }
  return <StatusChips wifi={wifi} cloud={useCloudState()} alerts={bell} />
}
