/*
 * Translates between the page, which exchanges plain texts and numbers with the host, and the hub
 * and finder, which work with objects. Configurations are parsed on the way in, and records leave
 * as JSON or null.
 */
import { parseMap } from '#core/database/field.ts'
import { errorText } from '#core/formats/texts.ts'
import type { HostOperations } from '#core/sync/HostOperations.ts'
import type { LanHubRecord } from '#core/sync/lanClient.ts'
import { discover, probe } from '#hub/wifi/discovery.ts'
import type { LanHub } from '#hub/wifi/LanHub.ts'
import type { WifiSettings } from '#hub/wifi/wifiSettings.ts'

/** How this device looks for Main devices. */
interface HubFinder {
  discover(timeout: number): Promise<LanHubRecord[]>
  probe(host: string, port: number, timeout?: number, token?: string): Promise<LanHubRecord | undefined>
}

/**
 * `discover` needs the settings bound to it, while `probe` is passed on as it is.
 */
export const networkFinder = (settings: WifiSettings): HubFinder => ({
  discover: (timeout) => discover(settings, timeout),
  probe,
})

const jsonOrNull = (value: object | undefined) => (value ? JSON.stringify(value) : null)

/** The desktop program's answers to the page's Wi-Fi calls. */
export const hubOperations = (hub: LanHub, finder: HubFinder): HostOperations => ({
  // A start that fails is still an answer, with `ok: false` and the reason; the promise does not
  // reject for it.
  startHub: (configuration) =>
    hub.start(parseMap(configuration)).then(
      (info) => JSON.stringify({ ok: true, info }),
      (error) => JSON.stringify({ ok: false, message: errorText(error) }),
    ),
  stopHub: () => hub.stop().then(() => null),
  flushHub: () => hub.flush(),
  hubInfo: async () => jsonOrNull(hub.info()),
  async removeDevice(token) {
    hub.removeDevice(token)
    return null
  },
  async update(configuration) {
    hub.update(parseMap(configuration))
    return null
  },
  changeCounter: async () => hub.changeCounter,
  discover: async (timeout) => JSON.stringify(await finder.discover(timeout)),
  // The `undefined` leaves the timeout to the finder, because the token has to arrive as the
  // fourth argument.
  probe: async (host, port, token) => jsonOrNull(await finder.probe(host, port, undefined, token)),
})
