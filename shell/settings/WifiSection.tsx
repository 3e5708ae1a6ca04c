/*
 * Shows one row that sums up the state of the local sync client and opens the Wi-Fi sync entry.
 * The role of ports.lan decides both texts: off, hub, or a device joined to a hub.
 */
import { useShop } from '#core/shop/useShop.ts'
import type { LanClient } from '#core/sync/lanClient.ts'
import { openEntry } from '../menu/MenuEntry.ts'
import { shellEntries } from '../menu/shellEntries.ts'
import { SettingsRow } from './SettingsRow.tsx'
import { SettingsSection } from './SettingsSection.tsx'

/** This device's part in the shop's own Wi-Fi sync. */
export function WifiSection() {
  const pin = useShop(({ prefs }) => prefs.text('lan_pin'))
  const title = useShop(({ ports }) => titleOf(ports.lan))
  const detail = useShop(({ ports }) => detailOf(ports.lan, pin))
  return (
    <SettingsSection title="WiFi Sync (bina internet)">
      <SettingsRow icon="wifi" title={title} detail={detail} onOpen={() => openEntry(shellEntries.wifiSync)} />
    </SettingsSection>
  )
}

function titleOf({ role, pairedHub }: LanClient): string {
  if (role === 'off') return 'Band'
  // A hub with a missing or an empty name is called "Main device".
  return role === 'hub' ? 'Yeh device Main device hai' : `Jura hua: ${pairedHub?.name || 'Main device'}`
}

function detailOf({ role, hubInfo, connected }: LanClient, pin: string): string {
  if (role === 'off') return 'Same WiFi par devices aapas mein bina internet sync karein'
  // Before hubInfo exists the count is 0; with two devices and PIN 1234 the text starts "2
  // device(s)" and ends "PIN: 1234".
  if (role === 'hub') return `${hubInfo?.devices.length ?? 0} device(s) jure hue • PIN: ${pin}`
  // Only an explicit false counts as not found; a state that is not known yet reads as syncing.
  return connected === false ? 'Main device abhi nahi mila' : 'WiFi se sync ho raha hai'
}
