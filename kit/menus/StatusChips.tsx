import { BadgeIcon } from './BadgeIcon.tsx'
import css from './StatusChips.module.css'
import { type CloudState, cloudIcon, tellAndSync } from './syncState.ts'

/** The shop's own Wi-Fi network; `linked` is left out while the device takes no part in it. */
export interface WifiState {
  linked?: boolean
  open: () => void
}

interface Props {
  wifi?: WifiState
  cloud: CloudState
  /** what wants attention; without it there is no bell */
  alerts?: { count: number /** a red dot in place of the count */; asDot?: boolean; open: () => void }
  /** on a header in the kind's colour */
  dark?: boolean
  english?: boolean
}

/** Wi-Fi, cloud and bell, as they stand at the end of every header. */
export function StatusChips({ wifi, cloud, alerts, dark, english }: Props) {
  return (
    <div className={css.chips}>
      {wifi && <WifiChip {...{ wifi, dark, english }} />}
      <BadgeIcon
        icon={cloudIcon(cloud)}
        label={cloud.text}
        dot={cloud.failed > 0 ? 'bad' : undefined}
        busy={cloud.busy}
        dark={dark}
        onOpen={() => tellAndSync(cloud)}
      />
      {alerts && (
        <BadgeIcon
          icon="bell"
          label={alerts.asDot ? 'Alerts' : 'Notifications'}
          count={alerts.asDot ? undefined : alerts.count}
          dot={alerts.asDot && alerts.count > 0 ? 'bad' : undefined}
          dark={dark}
          onOpen={alerts.open}
        />
      )}
    </div>
  )
}

export function WifiChip({ wifi, dark, english }: { wifi: WifiState } & Omit<Props, 'cloud' | 'alerts'>) {
  return (
    <BadgeIcon
      icon="wifi"
      label={wifiText(wifi.linked, english)}
      dot={wifi.linked === undefined ? undefined : wifi.linked ? 'ok' : 'warn'}
      dark={dark}
      onOpen={wifi.open}
    />
  )
}

function wifiText(linked: boolean | undefined, english = false): string {
  if (linked === undefined) return 'WiFi Sync'
  if (english) return linked ? 'WiFi Sync: connected' : 'WiFi Sync: not connected'
  return linked ? 'WiFi Sync: juda hua' : 'WiFi Sync: rabta nahi'
}
