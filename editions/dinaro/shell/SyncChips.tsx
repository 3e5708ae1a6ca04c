import { StatusChips } from '../../../kit/menus/StatusChips.tsx'
import { useCloudState, useWifiState } from '../../../shell/main/CloudSyncChip.tsx'

/** Wi-Fi and cloud, for the screens that stand outside the workspace: login, kitchen and rider. */
export const SyncChips = () => <StatusChips wifi={useWifiState()} cloud={useCloudState()} />
