import { loadFeatures, refreshFeatures } from '../../account/refreshFeatures.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { requestSync } from './sync.ts'
import { refreshSyncCounters, setSync } from './syncStatus.ts'
import { watchServer } from './watchChanges.ts'

/** The other counters of the shop are waiting for it. A request on the Wi-Fi costs nothing. */
const afterChange = { wifi: 100, server: 300 }
/** Nobody waits for what goes to this computer's own server. */
const afterChangeAlone = 2_000
const visibleEvery = 10_000
const hiddenEvery = 60_000
const featuresEvery = 60_000

/**
 * Starts syncing in the background: after each change here, on news from the Main device, when the
 * connection is back, and every few seconds while somebody looks at the page.
 */
export function keepInSync(shop: ShopController): void {
  const { account, alive, ports } = shop
  loadFeatures(shop)
  const pull = () => void requestSync(shop, { pull: true })
  const stopListening = [
    shop.queued.listen(() => {
      void refreshSyncCounters(shop)
      const shared = ports.lan.linked ? afterChange.wifi : afterChange.server
      void requestSync(shop, {
        delay: account.isOnOwnServer && !ports.lan.linked ? afterChangeAlone : shared,
        pull: true,
      })
    }),
    ports.lan.listen(shop.changed),
    ports.lan.listenToHub(pull),
  ]
  globalThis.addEventListener?.('online', pull, { signal: alive })
  globalThis.document?.addEventListener('visibilitychange', () => document.hidden || pull(), { signal: alive })
  watchServer(shop, pull)
  let askedAt = Date.now()
  const timers = [
    setInterval(() => {
      setSync(shop, { behindFor: shop.sync.behindFor + visibleEvery })
      const isSeen = !globalThis.document?.hidden
      if (!isSeen && Date.now() - askedAt < hiddenEvery) return
      askedAt = Date.now()
      pull()
    }, visibleEvery),
    setInterval(() => void refreshFeatures(shop), featuresEvery),
  ]
  alive.addEventListener('abort', () => {
    for (const timer of timers) clearInterval(timer)
    for (const stop of stopListening) stop()
  })
  if (ports.lan.role === 'hub') void ports.lan.restartHubOnLaunch().then(pull)
  pull()
  void refreshFeatures(shop)
}
