import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { customers, suppliers } from '../../core/khata/party.ts'
import { products } from '../../core/products/product.ts'
import type { LanEndpoint } from '../../core/sync/lanClient.ts'
import { requestSync } from '../../core/sync/runs/sync.ts'
import { bindAccount } from '../../hub/bindAccount.ts'
import { CloudForwarder } from '../../hub/CloudForwarder.ts'
import { HubStore } from '../../hub/HubStore.ts'
import { Device } from './Device.ts'
import { EditLog } from './EditLog.ts'
import { Ledger } from './ledger.ts'
import { Network } from './Network.ts'
import { OrderLog } from './OrderLog.ts'
import { presses } from './presses.ts'
import { Random } from './random.ts'
import { putBack, type StoreCopy } from './storeCopy.ts'
import { Turns } from './Turns.ts'

export const cloudUrl = 'https://cloud.test/api/'
const accountId = 'account'

/** A shop of several devices with its Main device and the internet server, all driven by one seed. */
export class World {
  time = Date.UTC(2026, 0, 15, 6)
  isMainDeviceOn = false
  readonly random: Random
  readonly turns: Turns
  cloud = this.newServer()
  readonly hub = new HubStore(':memory:', { now: () => this.time })
  readonly network: Network
  readonly forwarder: CloudForwarder
  readonly ledger = new Ledger()
  readonly edits = new EditLog()
  readonly orders = new OrderLog(this)
  /** copies of the two stores from earlier */
  copies: { cloud?: StoreCopy; hub?: StoreCopy } = {}
  readonly devices: Device[] = []
  /** where the devices' databases are, in a shop that makes backups: memory has no files */
  readonly folder?: string

  constructor(seed: number) {
    this.random = new Random(seed)
    if (this.random.chance(0.3))
      this.folder = mkdtempSync(join(existsSync('/dev/shm') ? '/dev/shm' : tmpdir(), 'simulation-'))
    this.turns = new Turns(this.random)
    this.network = new Network({ 'cloud.test': this.cloud, 'hub.test': this.hub }, this.turns, this.random)
    bindAccount(this.hub, accountId)
    const settings = () => ({ cloudUrl, cloudToken: 'token', hasCloudLogin: true })
    const store = () => (this.isMainDeviceOn ? this.hub : undefined)
    const send = this.network.from(() => this.isMainDeviceOn)
    this.forwarder = new CloudForwarder({ store, settings, changed: () => {} }, { send, now: () => this.time })
  }

  private newServer(): HubStore {
    return new HubStore(':memory:', { now: () => this.time, forwards: false })
  }

  /** The internet server is set up anew. What only it had is gone; nobody can add up what remains. */
  loseServer(): void {
    this.cloud.close()
    this.cloud = this.newServer()
    this.network.stores['cloud.test'] = this.cloud
    this.copies.cloud = undefined
    this.loseTrack()
  }

  /** Something may be gone for good. All that is still sure is that everybody agrees in the end. */
  loseTrack(): void {
    for (const log of [this.ledger, this.edits, this.orders]) log.isVague = true
  }

  /** Puts the internet server or the Main device back to its copy, if it has one. */
  async putBack(which: 'cloud' | 'hub'): Promise<boolean> {
    const copy = this.copies[which]
    if (!copy) return false
    // The Main device's program is closed for it.
    if (which === 'hub') await this.turns.until(this.forwarder.runOnce())
    putBack(this[which], copy)
    this.time += 60_000
    return true
  }

  async addDevice(role: Device['role']): Promise<Device> {
    const device = new Device(this, role, this.folder && join(this.folder, String(this.devices.length)))
    device.store.run('setPreferences', [{ server_url: cloudUrl }])
    this.signIn(device)
    this.devices.push(device)
    await this.turns.until(device.start())
    return device
  }

  /** The shop's owner is signed in on the device. */
  signIn(device: Device): void {
    const session = { uid: accountId, email: 'a@shop.pk', verified: true, token: 't', refreshToken: 'r' }
    const text = JSON.stringify({ ...session, renewAt: Number.MAX_SAFE_INTEGER })
    device.store.run('setPreferences', [{ [`auth_session_${cloudUrl}`]: text }])
  }

  mainDeviceFor({ role }: Device): LanEndpoint | undefined {
    if (!this.isMainDeviceOn || role === 'off') return undefined
    const { hubId, localToken: token } = this.hub
    return { baseUrl: 'http://hub.test/api/', token, hubId, isThisDevice: role === 'hub' }
  }

  press(device: Device): void {
    // After a sign-in the shop's goods and people have to come first.
    if ([products, customers, suppliers].some((table) => device.rows(table as typeof products).length < 2)) return
    const press = this.random.pick(presses)
    this.edits.note(device, () => this.ledger.note(device, () => press(device, this.random, this.ledger)))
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
    if (this.folder) rmSync(this.folder, { recursive: true })
  }
}
