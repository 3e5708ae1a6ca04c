import { say } from '#core/formats/say.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import type { WifiClient } from '../WifiClient.ts'
import { useWifi } from './useWifi.ts'

export function StopButton() {
  const wifi = useWifi()
  return (
    <Button
      kind="danger"
      icon="wifi_off"
      label={say('Stop WiFi sync', 'WiFi sync band karein')}
      onPress={() => stopWifiSync(wifi)}
    />
  )
}

/** Asks first, and once more when changes would be left behind. */
export async function stopWifiSync(wifi: WifiClient): Promise<void> {
  const question = {
    title: say('Stop WiFi sync?', 'WiFi sync band karein?'),
    text: consequence(wifi),
    yes: say('Stop', 'Band karein'),
    danger: true,
  }
  if (!(await confirm(question))) return
  const warning = await leftBehindWarning(wifi)
  if (
    warning &&
    !(await confirm({
      ...warning,
      yes: say('Stop anyway', 'Phir bhi band karein'),
      no: say('Keep it on', 'Chalne dein'),
      danger: true,
    }))
  )
    return
  await wifi.stopLanSync()
  void syncNow(wifi.shop)
}

function consequence({ role, shop: { account } }: WifiClient): string {
  if (role === 'hub')
    return say(
      'The joined devices can no longer sync with this one (with internet they sync with the internet server).',
      'Jure hue devices is device se sync nahi kar sakenge (internet ho to internet server se karenge).',
    )
  if (!account.hasEmailLogin)
    return say(
      'This device is signed in by WiFi only - to sync afterwards, sign in with the email.',
      'Yeh device sirf WiFi se login hai - band karne ke baad sync ke liye email se login karna hoga.',
    )
  return account.isOnOwnServer
    ? say(
        'This device will work alone; its data will be on this computer only.',
        'Yeh device ab akela kaam karega; is ka data sirf is computer par rahega.',
      )
    : say('This device will sync with the internet server only.', 'Yeh device ab sirf internet server se sync karega.')
}

/** Sends what can be sent, and describes what is left. */
async function leftBehindWarning(wifi: WifiClient): Promise<{ title: string; text: string } | undefined> {
  const { shop } = wifi
  await syncNow(shop)
  const onMainDevice = await wifi.flushHub()
  if (onMainDevice > 0) {
    return {
      title: say(
        `${onMainDevice} change(s) still to be sent to the internet`,
        `${onMainDevice} change(s) internet par bhejne baqi`,
      ),
      text: say(
        'They will stay on this computer, and go out only when it is the Main device again.',
        'Band karne par yeh isi computer par ruk jayenge, aur tabhi jayenge jab yeh dobara Main device bane.',
      ),
    }
  }
  const reachesOthers = shop.account.hasEmailLogin && !shop.account.isOnOwnServer
  if (wifi.role === 'hub' || reachesOthers || shop.sync.pending === 0) return undefined
  return {
    title: say(
      `${shop.sync.pending} change(s) still to be sent to the Main device`,
      `${shop.sync.pending} change(s) Main device ko bhejne baqi`,
    ),
    text: say(
      'They stay safe on this computer, and go out when it joins a Main device again.',
      'Band karne par yeh isi computer par mehfooz rahenge, aur Main device se dobara jurne par jayenge.',
    ),
  }
}
