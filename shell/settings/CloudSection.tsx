/*
 * Shows how the sync stands and lets the user start a run, send everything again or change the
 * server. The figures come from `shop.sync`, whose `busy` disables both rows that start a run.
 * `forStaff` locks the full upload along with the address, while a plain sync stays open to staff.
 */
import { say } from '#core/formats/say.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { apiBaseUrl } from '#core/sync/client/apiBaseUrl.ts'
import { syncNow, uploadAllData } from '#core/sync/runs/sync.ts'
import { editServerAddress } from './editServerAddress.tsx'
import { SettingsRow } from './SettingsRow.tsx'
import { SettingsSection } from './SettingsSection.tsx'

/** The state of the sync with the internet server. Staff may not choose the server: it says who they are. */
export function CloudSection({ forStaff }: { forStaff?: boolean }) {
  const shop = useShopController()
  const { text, pending, failed, lastFailure, busy } = useShop(({ sync }) => sync)
  // The row shows what `apiBaseUrl` makes of the stored text, not the text as typed.
  const address = useShop(({ prefs }) => apiBaseUrl(prefs.serverUrl))
  // With 3 pending and 1 failed this reads `Pending: 3 • Failed: 1`, and the last failure follows
  // on a second line. At 0 failed, a `lastFailure` that is still set stays hidden.
  const figures = `Pending: ${pending} • Failed: ${failed}`
  return (
    <SettingsSection title={say('Online Sync', 'Cloud Sync (apna server)')}>
      <SettingsRow
        icon="cloud"
        title={text}
        detail={failed > 0 && lastFailure ? `${figures}\n${lastFailure}` : figures}
      />
      <SettingsRow
        icon="refresh"
        title={say('Sync now', 'Abhi sync karein')}
        detail={say('Send changes and fetch new ones', 'Tabdeeliyan bhejein aur nayi mangwayein')}
        disabled={busy}
        onOpen={() => syncNow(shop)}
      />
      <SettingsRow
        icon="upload"
        title={say('Upload all data again', 'Sara data dobara bhejein')}
        detail={say('For a new or empty server', 'Naye ya khali server ke liye')}
        disabled={busy || forStaff}
        onOpen={() => uploadAllData(shop)}
      />
      <SettingsRow
        icon="main_device"
        title="Server address"
        detail={address}
        // Also while busy: a server that never answers keeps one run after another waiting.
        disabled={forStaff}
        onOpen={() => editServerAddress(shop)}
      />
    </SettingsSection>
  )
}
