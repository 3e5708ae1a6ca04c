import { isMap } from '../core/database/field.ts'
import { Signal } from '../core/shop/Signal.ts'
import type { HostOperations } from '../core/sync/HostOperations.ts'
import type { HubInfo, LanHubRecord } from '../core/sync/lanClient.ts'
import { readHubInfo, readHubRecord } from '../core/sync/lanProtocol.ts'

/** What the Main device has to know of this device's account. What can change while it runs is asked for each time. */
export interface HubConfig {
  uid: string
  email: string
  name: string
  pin: () => string
  cloudUrl: string
  /** the login token for the internet server */
  idToken: () => Promise<string>
  hasCloudLogin: () => boolean
}

/** About every two minutes: often enough that the Main device never holds an expired login. */
const ticksPerToken = 120

const readJson = (text: string | null): unknown => (text === null ? null : JSON.parse(text))

/** The page's way to the Main device that runs in the desktop program; in a mere browser there is none. */
export class LanBridge {
  /** tells after each change of the Main device's data */
  readonly changes = new Signal()
  private readonly host: () => HostOperations | undefined
  private config?: HubConfig
  private timer?: ReturnType<typeof setInterval>
  private lastCounter?: number
  private ticks = 0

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
    const answer = readJson(await host.startHub(await configText(config, true)))
    if (!isMap(answer) || answer.ok !== true) {
      throw new Error(isMap(answer) && answer.message ? String(answer.message) : 'Main device start nahi hua')
    }
    this.config = config
    clearInterval(this.timer)
    this.timer = setInterval(() => this.tick(), 1000)
    return readHubInfo(answer.info)
  }

  /** Keeps the Main device's configuration fresh and hears of changes. What fails now is tried again a second later. */
  async tick(): Promise<void> {
    const host = this.host()
    if (!host || !this.config) return
    this.ticks++
    try {
      await host.update(await configText(this.config, this.ticks % ticksPerToken === 1))
      const counter = await host.changeCounter()
      if (counter === this.lastCounter) return
      this.lastCounter = counter
    } catch {
      return
    }
    this.changes.emit()
  }

  async stop(): Promise<void> {
    clearInterval(this.timer)
    this.config = undefined
    await this.host()?.stopHub()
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

  async probe(host: string, port: number): Promise<LanHubRecord | undefined> {
    return readHubRecord(readJson((await this.host()?.probe(host, port)) ?? null))
  }
}

/** Without `cloudToken` the Main device keeps the token it has. */
async function configText(config: HubConfig, withToken: boolean): Promise<string> {
  const { uid, email, name, cloudUrl } = config
  const hasCloudLogin = config.hasCloudLogin()
  const map = { uid, email, name, pin: config.pin(), cloudUrl, hasCloudLogin }
  if (!withToken) return JSON.stringify(map)
  const cloudToken = hasCloudLogin ? await config.idToken().catch(() => null) : null
  return JSON.stringify({ ...map, cloudToken })
}
