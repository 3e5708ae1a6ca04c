import { syncNow } from '#core/sync/runs/sync.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import type { WifiClient } from '../WifiClient.ts'
import { useWifi } from './useWifi.ts'

export function StopButton() {
  const wifi = useWifi()
  return <Button kind="danger" icon="wifi_off" label="WiFi sync band karein" onPress={() => stopWifiSync(wifi)} />
}

/** Asks first, and once more when changes would be left behind. */
export async function stopWifiSync(wifi: WifiClient): Promise<void> {
  const question = { title: 'WiFi sync band karein?', text: consequence(wifi), yes: 'Band karein', danger: true }
  if (!(await confirm(question))) return
  const warning = await leftBehindWarning(wifi)
  if (warning && !(await confirm({ ...warning, yes: 'Phir bhi band karein', no: 'Chalne dein', danger: true }))) return
  await wifi.stopLanSync()
  void syncNow(wifi.shop)
}

function consequence({ role, shop: { account } }: WifiClient): string {
  if (role === 'hub')
    return 'Jure hue devices is device se sync nahi kar sakenge (internet ho to internet server se karenge).'
  if (!account.hasEmailLogin)
    return 'Yeh device sirf WiFi se login hai - band karne ke baad sync ke liye email se login karna hoga.'
  return account.isOnOwnServer
    ? 'Yeh device ab akela kaam karega; is ka data sirf is computer par rahega.'
    : 'Yeh device ab sirf internet server se sync karega.'
}

/** Sends what can be sent, and describes what is left. */
async function leftBehindWarning(wifi: WifiClient): Promise<{ title: string; text: string } | undefined> {
  const { shop } = wifi
  await syncNow(shop)
  const onMainDevice = await wifi.flushHub()
  if (onMainDevice > 0) {
    return {
      title: `${onMainDevice} change(s) internet par bhejne baqi`,
      text: 'Band karne par yeh isi computer par ruk jayenge, aur tabhi jayenge jab yeh dobara Main device bane.',
    }
  }
  const reachesOthers = shop.account.hasEmailLogin && !shop.account.isOnOwnServer
  if (wifi.role === 'hub' || reachesOthers || shop.sync.pending === 0) return undefined
  return {
    title: `${shop.sync.pending} change(s) Main device ko bhejne baqi`,
    text: 'Band karne par yeh isi computer par mehfooz rahenge, aur Main device se dobara jurne par jayenge.',
  }
}
