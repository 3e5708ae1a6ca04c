import { isMap } from '#core/database/field.ts'
import { Signal } from '#core/shop/Signal.ts'
import type { HostOperations } from '#core/sync/HostOperations.ts'
import type { HubInfo, LanHubRecord } from '#core/sync/lanClient.ts'
import { readHubInfo, readHubRecord } from '#core/sync/lanProtocol.ts'

/** What the Main device has to know of this device's account. What can change while it runs is asked for each time. */
export interface HubConfig {
  uid: string
  email: string
  name: () => string
  pin: () => string
  cloudUrl: () => string
  /** the login token for the internet server */
  idToken: () => Promise<string | undefined>
  hasCloudLogin: () => boolean
}

/** About every two minutes: often enough that the Main device never holds an expired login. */
const ticksPerToken = 120
/** After a token could not be had, as when the internet is down. */
const ticksPerRetry = 10

const readJson = (text: string | null): unknown => (text === null ? null : JSON.parse(text))

/** The page's way to the Main device that runs in the desktop program; in a mere browser there is none. */
export class LanBridge {
  /** tells after each change of the Main device's data */
  readonly changes = new Signal()
  private readonly host: () => HostOperations | undefined
  private config?: HubConfig
  private timer?: ReturnType<typeof setInterval>
  private lastCounter?: number
  private ticksUntilToken = 0
  /** the server and login state for which the last token was asked */
  private tokenFor = ''

  constructor(host = () => (globalThis as { posLan?: HostOperations }).posLan) {
    this.host = host
  }

  get available(): boolean {
    return this.host() !== undefined
  }

  get started(): boolean {
    return this.config !== undefined
  }

  /** Starts the Main device, or fails with the reason as its message. */
  async start(config: HubConfig): Promise<HubInfo | undefined> {
    const host = this.host()
    if (!host) throw new Error('WiFi sync sirf Windows app / Android app mein hai.')
    const answer = readJson(await host.startHub(await this.configText(config, true)))
    if (!isMap(answer) || answer.ok !== true) {
      throw new Error(isMap(answer) && answer.message ? String(answer.message) : 'Main device start nahi hua')
    }
    this.config = config
    this.ticksUntilToken = 0
    clearInterval(this.timer)
    this.timer = setInterval(() => this.tick(), 1000)
    return readHubInfo(answer.info)
  }

  /** Keeps the Main device's configuration fresh and hears of changes. What fails now is tried again a second later. */
  async tick(): Promise<void> {
    const host = this.host()
    if (!host || !this.config) return
    // Side by side, because renewing a token can take long and must not hold up the news.
    await Promise.allSettled([this.sendConfig(host, this.config), this.readCounter(host)])
  }

  async stop(): Promise<void> {
    this.dispose()
    await this.host()?.stopHub()
  }

  /** Ends the tick and leaves the Main device as it is. */
  dispose(): void {
    clearInterval(this.timer)
    this.config = undefined
  }

  /** Sends what waits to the internet server, and returns how many batches are left. */
  async flush(): Promise<number> {
    return (await this.host()?.flushHub()) ?? 0
  }

  async hubInfo(): Promise<HubInfo | undefined> {
    const host = this.host()
    return host && this.started ? readHubInfo(readJson(await host.hubInfo())) : undefined
  }

  async removeDevice(token: string): Promise<void> {
    await this.host()?.removeDevice(token)
  }

  async discover(): Promise<LanHubRecord[]> {
    const found = readJson((await this.host()?.discover(3000)) ?? null)
    return Array.isArray(found) ? found.map(readHubRecord).filter((hub) => hub !== undefined) : []
  }

  async probe(host: string, port: number, token = ''): Promise<LanHubRecord | undefined> {
    return readHubRecord(readJson((await this.host()?.probe(host, port, token)) ?? null))
  }

  private async sendConfig(host: HostOperations, config: HubConfig): Promise<void> {
    const login = loginOf(config)
    const withToken = --this.ticksUntilToken <= 0 || login !== this.tokenFor
    if (withToken) this.ticksUntilToken = ticksPerToken
    this.tokenFor = login
    const text = await this.configText(config, withToken)
    if (this.config === config) await host.update(text)
  }

  private async readCounter(host: HostOperations): Promise<void> {
    const counter = await host.changeCounter()
    if (counter === this.lastCounter) return
    this.lastCounter = counter
    this.changes.emit()
  }

  /** Without `cloudToken` the Main device keeps the token it has. */
  private async configText(config: HubConfig, withToken: boolean): Promise<string> {
    const login = loginOf(config)
    const token = withToken && config.hasCloudLogin() ? await config.idToken().catch(() => undefined) : undefined
    if (withToken && config.hasCloudLogin() && !token) this.ticksUntilToken = ticksPerRetry
    const { uid, email, name, pin, cloudUrl, hasCloudLogin } = config
    const map = { uid, email, name: name(), pin: pin(), cloudUrl: cloudUrl(), hasCloudLogin: hasCloudLogin() }
    // The user may have changed the server while the token was on its way.
    return JSON.stringify(withToken ? { ...map, cloudToken: (login === loginOf(config) && token) || null } : map)
  }
}

const loginOf = (config: HubConfig) => `${config.hasCloudLogin()} ${config.cloudUrl()}`
