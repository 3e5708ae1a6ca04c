import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { apiBaseUrl } from '../../core/sync/client/apiBaseUrl.ts'
import { syncNow, uploadAllData } from '../../core/sync/runs/sync.ts'
import { editServerAddress } from './editServerAddress.tsx'
import { SettingsRow } from './SettingsRow.tsx'
import { SettingsSection } from './SettingsSection.tsx'

/** The state of the sync with the internet server. */
export function CloudSection() {
  const shop = useShopController()
  const { text, pending, failed, lastFailure, busy } = useShop(({ sync }) => sync)
  const address = useShop(({ prefs }) => apiBaseUrl(prefs.serverUrl))
  const figures = `Pending: ${pending} • Failed: ${failed}`
  return (
    <SettingsSection title="Cloud Sync (apna server)">
      <SettingsRow
        icon="cloud"
        title={text}
        detail={failed > 0 && lastFailure ? `${figures}\n${lastFailure}` : figures}
      />
      <SettingsRow
        icon="refresh"
        title="Abhi sync karein"
        detail="Tabdeeliyan bhejein aur nayi mangwayein"
        disabled={busy}
        onOpen={() => syncNow(shop)}
      />
      <SettingsRow
        icon="upload"
        title="Sara data dobara bhejein"
        detail="Naye ya khali server ke liye"
        disabled={busy}
        onOpen={() => uploadAllData(shop)}
      />
      <SettingsRow
        icon="main_device"
        title="Server address"
        detail={address}
        disabled={busy}
        onOpen={() => editServerAddress(shop)}
      />
    </SettingsSection>
  )
}
