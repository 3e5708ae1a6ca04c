import { parseMap } from '#core/database/field.ts'
import { say } from '#core/formats/say.ts'
import { errorText } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Signal } from '#core/shop/Signal.ts'
import { apiBaseUrl } from '#core/sync/client/apiBaseUrl.ts'
import {
  type HubDevice,
  type HubInfo,
  type LanClient,
  type LanEndpoint,
  type LanHubRecord,
  type LanRole,
  notJoined,
} from '#core/sync/lanClient.ts'
import { readHubRecord, uidFingerprint } from '#core/sync/lanProtocol.ts'
import { hubApiUrl, sendPrintJob, watchMainDevice } from './hubCalls.ts'
import type { HubConfig, LanBridge } from './LanBridge.ts'

const refreshEvery = 2000
/** A search asks the whole network, so an absent Main device is not searched for at every sync run. */
const searchGap = 45_000

const noPairing = { lan_hub: undefined, lan_token: undefined, lan_removed: undefined, lan_hub_proves: undefined }

export const isRecentlySeen = ({ lastSeen }: HubDevice) => Date.now() - lastSeen < 60_000

function randomPin(): string {
  const [random] = crypto.getRandomValues(new Uint32Array(1))
  return String(random % 1_000_000).padStart(6, '0')
}

/** This device's part in the shop's Wi-Fi sync: runs its Main device, or keeps in touch with the one it has joined. */
export class WifiClient implements LanClient {
  readonly bridge: LanBridge
  hubInfo: HubInfo | undefined
  connected: boolean | undefined
  isForgotten = false
  /** why the last start of the Main device failed */
  lastError: string | undefined
  private readonly getShop: () => ShopController
  private readonly now: () => number
  private readonly changes = new Signal()
  private readonly hubNews = new Signal()
  private start?: Promise<string | undefined>
  private refreshTimer?: ReturnType<typeof setInterval>
  private contact = new AbortController()
  private shownInfo = ''
  private searchedAt = Number.NEGATIVE_INFINITY

  /** The shop comes as a function, because it is constructed with this client among its ports. */
  constructor(getShop: () => ShopController, bridge: LanBridge, now = Date.now) {
    this.getShop = getShop
    this.bridge = bridge
    this.now = now
    bridge.changes.listen(() => {
      this.hubNews.emit()
      void this.refreshHubInfo()
    })
  }

  get shop(): ShopController {
    return this.getShop()
  }

  get available(): boolean {
    return this.bridge.available
  }

  get role(): LanRole {
    const role = this.shop.prefs.text('lan_role')
    return role === 'hub' || role === 'client' ? role : 'off'
  }

  get pairedHub(): LanHubRecord | undefined {
    return readHubRecord(parseMap(this.shop.prefs.text('lan_hub')))
  }

  get linked(): boolean | undefined {
    if (this.role === 'off') return this.wasRemoved ? false : undefined
    return this.role === 'hub' ? this.hubInfo !== undefined : this.connected === true
  }

  get wasRemoved(): boolean {
    return this.shop.prefs.flag('lan_removed')
  }

  get starting(): boolean {
    return this.start !== undefined
  }

  get deviceName(): string {
    const { prefs } = this.shop
    const shopName = prefs.businessName.trim()
    const computer = `PC ${prefs.text('bill_device_code')}`
    return shopName === '' ? computer : `${shopName} - ${computer}`
  }

  /** The paired Main device where it was last seen, whether or not it answers there. */
  get pairedEndpoint(): LanEndpoint | undefined {
    const hub = this.pairedHub
    const token = this.shop.prefs.text('lan_token')
    if (this.role !== 'client' || !hub || !token) return undefined
    return { baseUrl: hubApiUrl(hub), token, hubId: hub.hubId, isThisDevice: false, lost: this.contact.signal }
  }

  listen = (listener: () => void) => this.changes.listen(listener)

  listenToHub(listener: () => void): () => void {
    const stopListening = this.hubNews.listen(listener)
    const watching = new AbortController()
    void watchMainDevice(this, listener, watching.signal)
    return () => {
      watching.abort()
      stopListening()
    }
  }

  async restartHubOnLaunch(): Promise<void> {
    if (this.role === 'hub' && this.shop.account.currentUid && this.available) await this.startHub()
  }

  /** Returns why not, when it fails. */
  async becomeMainDevice(): Promise<string | undefined> {
    if (!this.shop.account.currentUid) return say('Please sign in first.', 'Pehle login karein.')
    if (!this.available)
      return say(
        'This device cannot be the Main device (use the Android or the Windows app).',
        'Is device par Main device nahi ban sakta (Android app ya Windows app istemal karein).',
      )
    this.connected = undefined
    await this.shop.prefs.set({ ...noPairing, lan_role: 'hub' })
    return this.startHub()
  }

  /** Returns why not, when it fails. Calls during a start share it. */
  startHub(): Promise<string | undefined> {
    this.start ??= this.openHub().finally(() => {
      this.start = undefined
      this.changes.emit()
    })
    this.changes.emit()
    return this.start
  }

  async refreshHubInfo(): Promise<void> {
    const info = await this.bridge.hubInfo().catch(() => undefined)
    if (!info || !this.bridge.started) return
    if (info.needsNewPin) await this.newPin()
    const shown = JSON.stringify([info, info.devices.map(isRecentlySeen)])
    if (shown === this.shownInfo) return
    this.shownInfo = shown
    this.hubInfo = info
    this.changes.emit()
  }

  /** Devices that have joined stay joined. */
  newPin(): Promise<void> {
    return this.shop.prefs.set({ lan_pin: randomPin() })
  }

  /** Whoever used it knows the PIN, and may have been dismissed. */
  async removeDevice(token: string): Promise<void> {
    await this.bridge.removeDevice(token)
    await this.newPin()
    await this.refreshHubInfo()
  }

  async flushHub(): Promise<number> {
    return this.role === 'hub' ? this.bridge.flush() : 0
  }

  /** The Main devices on the Wi-Fi, those of this account first. */
  async discover(): Promise<LanHubRecord[]> {
    this.searchedAt = this.now()
    const found = await this.bridge.discover()
    return found.sort((a, b) => Number(this.isOfOtherAccount(a)) - Number(this.isOfOtherAccount(b)))
  }

  isOfOtherAccount({ uidHash }: LanHubRecord): boolean {
    const accountId = this.shop.account.currentUid
    return accountId !== undefined && uidHash !== '' && uidHash !== uidFingerprint(accountId)
  }

  /** Stores a pairing that the Main device has accepted. */
  async joined(hub: LanHubRecord, token: string): Promise<void> {
    this.connected = true
    await this.shop.prefs.set({ ...noPairing, lan_hub: JSON.stringify(hub), lan_token: token, lan_role: 'client' })
    this.changes.emit()
  }

  async stopLanSync(): Promise<void> {
    const wasMainDevice = this.role === 'hub'
    // The role goes first: a sync run would start a Main device again that it finds stopped.
    await this.shop.prefs.set({ ...noPairing, lan_role: 'off' })
    await this.start
    clearInterval(this.refreshTimer)
    if (wasMainDevice) await this.bridge.stop()
    this.hubInfo = this.lastError = this.connected = undefined
    this.changes.emit()
  }

  async leaveMainDevice(refusedToken = this.shop.prefs.text('lan_token')): Promise<boolean> {
    // The user may have joined again while a sync run was still asking under the old pairing.
    if (refusedToken !== this.shop.prefs.text('lan_token')) return false
    this.connected = undefined
    await this.shop.prefs.set({ ...noPairing, lan_role: 'off', lan_removed: true })
    this.changes.emit()
    return true
  }

  async resolveEndpoint(): Promise<LanEndpoint | undefined> {
    return this.role === 'hub' ? this.ownEndpoint() : this.reachMainDevice()
  }

  /** Searches for the paired Main device, which may have a new address, and syncs when it is found. */
  async searchMainDevice(): Promise<void> {
    const hubs = await this.discover()
    const hub = hubs.find(({ hubId }) => hubId === this.pairedHub?.hubId)
    const isOurs = hub && (await this.isOurHub(hub, this.shop.prefs.text('lan_token')))
    // The user may have left meanwhile.
    const isFound = isOurs && hub.hubId === this.pairedHub?.hubId
    const wasForgotten = this.isForgotten
    // Until the paired one has answered, it may have lost what it knew of this device.
    this.isForgotten = hubs.some((hub) => hub.uidHash !== '' && !this.isOfOtherAccount(hub))
    if (isFound) await this.shop.prefs.set({ lan_hub: JSON.stringify(hub) })
    if (isFound || this.isForgotten !== wasForgotten) this.hubNews.emit()
  }

  async forwardPrint(job: object): Promise<string | undefined> {
    if (this.role !== 'client') return notJoined
    const endpoint = await this.resolveEndpoint()
    return endpoint ? sendPrintJob(endpoint, job, this.shop.ports.fetch) : 'Main device (PC) WiFi par nahi mila.'
  }

  /** Ends the timers. A Main device keeps running in the desktop program. */
  dispose(): void {
    clearInterval(this.refreshTimer)
    this.bridge.dispose()
  }

  private async openHub(): Promise<string | undefined> {
    const { prefs, db } = this.shop
    this.lastError = undefined
    try {
      if (!prefs.text('lan_pin')) await this.newPin()
      await db.deviceIdentity()
      this.hubInfo = await this.bridge.start(this.hubConfig())
      this.shownInfo = ''
      clearInterval(this.refreshTimer)
      this.refreshTimer = setInterval(() => this.refreshHubInfo(), refreshEvery)
    } catch (error) {
      this.hubInfo = undefined
      this.lastError = errorText(error)
    }
    return this.lastError
  }

  private hubConfig(): HubConfig {
    const { account, prefs } = this.shop
    const uid = account.currentUid ?? ''
    return {
      uid,
      email: account.email,
      name: () => this.deviceName,
      pin: () => prefs.text('lan_pin'),
      cloudUrl: () => apiBaseUrl(prefs.serverUrl),
      idToken: () => account.idToken(),
      hasCloudLogin: () => account.hasEmailLogin && account.currentUid === uid,
    }
  }

  private async ownEndpoint(): Promise<LanEndpoint | undefined> {
    if (!this.bridge.started && this.shop.account.currentUid) await this.startHub()
    const info = this.hubInfo
    if (!info || this.role !== 'hub') return undefined
    return { baseUrl: hubApiUrl(info), token: info.localToken, hubId: info.hubId, isThisDevice: true }
  }

  /** Once the Main device has proved that it knows the token, nobody else who answers for it is believed. */
  private async isOurHub({ host, port, hubId }: LanHubRecord, token: string): Promise<boolean> {
    const { prefs } = this.shop
    const found = await this.bridge.probe(host, port, token)
    if (found?.hubId !== hubId) return false
    if (found.proof === 'right' && !prefs.flag('lan_hub_proves')) await prefs.set({ lan_hub_proves: true })
    return found.proof === 'right' || (!found.proof && !prefs.flag('lan_hub_proves'))
  }

  private async reachMainDevice(): Promise<LanEndpoint | undefined> {
    const hub = this.pairedHub
    const endpoint = this.pairedEndpoint
    if (!hub || !endpoint) return undefined
    const isThere = await this.isOurHub(hub, endpoint.token)
    if (isThere) this.isForgotten = false
    // The user may have left or joined anew meanwhile, or a search may have found a new address.
    if (JSON.stringify(this.pairedEndpoint) !== JSON.stringify(endpoint)) return this.resolveEndpoint()
    if (!isThere) {
      this.contact.abort()
      this.contact = new AbortController()
    }
    if (this.connected !== isThere) {
      this.connected = isThere
      this.changes.emit()
    }
    // A search can take 15 seconds. The sync run does not wait for it, so that its status is up to date.
    if (!isThere && this.now() - this.searchedAt > searchGap) this.searchMainDevice().catch(console.warn)
    return isThere ? this.pairedEndpoint : undefined
  }
}
