import type { LanEndpoint } from '../../core/shop/lanClient.ts'
import { requestSync } from '../../core/shop/sync.ts'
import { CloudForwarder } from '../../hub/CloudForwarder.ts'
import { HubStore } from '../../hub/HubStore.ts'
import { Device } from './Device.ts'
import { Ledger } from './ledger.ts'
import { Network } from './Network.ts'
import { presses } from './presses.ts'
import { Random } from './random.ts'
import { Turns } from './Turns.ts'

export const cloudUrl = 'https://cloud.test/api/'
const accountId = 'account'

/** A shop of several devices with its Main device and the internet server, all driven by one seed. */
export class World {
  time = Date.UTC(2026, 0, 15, 6)
  isMainDeviceOn = false
  readonly random: Random
  readonly turns: Turns
  readonly cloud = new HubStore(':memory:', { now: () => this.time, forwards: false })
  readonly hub = new HubStore(':memory:', { now: () => this.time })
  readonly network: Network
  readonly forwarder: CloudForwarder
  readonly ledger = new Ledger()
  readonly devices: Device[] = []

  constructor(seed: number) {
    this.random = new Random(seed)
    this.turns = new Turns(this.random)
    this.network = new Network({ 'cloud.test': this.cloud, 'hub.test': this.hub }, this.turns, this.random)
    this.hub.bindAccount(accountId)
    const settings = () => ({ cloudUrl, cloudToken: 'token', hasCloudLogin: true })
    const store = () => (this.isMainDeviceOn ? this.hub : undefined)
    const send = this.network.from(() => this.isMainDeviceOn)
    this.forwarder = new CloudForwarder({ store, settings, changed: () => {} }, { send, now: () => this.time })
  }

  /** A device on which the shop's owner is signed in. */
  async addDevice(role: Device['role']): Promise<Device> {
    const device = new Device(this, role)
    const session = { uid: accountId, email: 'a@shop.pk', verified: true, token: 't', refreshToken: 'r' }
    device.store.run('setPreferences', [
      {
        server_url: cloudUrl,
        data_owner: accountId,
        [`auth_session_${cloudUrl}`]: JSON.stringify({ ...session, renewAt: Number.MAX_SAFE_INTEGER }),
      },
    ])
    this.devices.push(device)
    await this.turns.until(device.start())
    return device
  }

  mainDeviceFor({ role }: Device): LanEndpoint | undefined {
    if (!this.isMainDeviceOn || role === 'off') return undefined
    const { hubId, localToken: token } = this.hub
    return { baseUrl: 'http://hub.test/api/', token, hubId, isThisDevice: role === 'hub' }
  }

  press(device: Device): void {
    const press = this.random.pick(presses)
    this.ledger.note(device, () => press(device, this.random, this.ledger))
  }

  /** Every device exchanges its changes once, one after another. */
  async syncAll(): Promise<void> {
    for (const device of this.devices) await this.turns.until(requestSync(device.shop, { pull: true }))
    await this.turns.until(this.forwarder.runOnce())
  }

  close(): void {
    for (const device of this.devices) {
      device.shop.end()
      device.store.close()
    }
    this.cloud.close()
    this.hub.close()
  }
}
