import type { ShopController } from '../../../core/shop/ShopController.ts'
import { useShopController } from '../../../core/shop/useShop.ts'
import { StatusChips } from '../../../kit/menus/StatusChips.tsx'
import { useCloudState, useWifiState } from '../../../shell/main/CloudSyncChip.tsx'
import { commonEntries } from '../../shared/shell/menu.tsx'
import { requireAdminPin } from '../staff/access.ts'

/** Its page shows the PIN with which any computer may read and change the whole restaurant, the staff's rights too. */
export async function openWifiSync(shop: ShopController): Promise<void> {
  if (await requireAdminPin(shop, 'WiFi Sync – Admin PIN')) void commonEntries.wifiSync.run?.(shop)
}

/** Wi-Fi and cloud, for the screens that stand outside the workspace: login, kitchen and rider. */
export function SyncChips() {
  const shop = useShopController()
  return <StatusChips wifi={{ ...useWifiState(), open: () => void openWifiSync(shop) }} cloud={useCloudState()} />
}
