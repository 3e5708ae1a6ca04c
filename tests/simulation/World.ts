import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { customers, suppliers } from '#core/khata/party.ts'
import { products } from '#core/products/product.ts'
import { requestSync } from '#core/sync/runs/sync.ts'
import { undoneDeeds } from '#core/sync/undoneDeeds.ts'
import { fetchFrom } from '#hub/api/testServer.ts'
import { bindAccount } from '#hub/store/bindAccount.ts'
import { HubStore } from '#hub/store/HubStore.ts'
import { Device } from './Device.ts'
import { EditLog } from './EditLog.ts'
import { Ledger, type OncePress } from './ledger.ts'
import { MainDevice } from './MainDevice.ts'
import { Network } from './Network.ts'
import { OrderLog } from './OrderLog.ts'
import { presses } from './presses.ts'
import { Random } from './random.ts'
import { putBack, type StoreCopy } from './storeCopy.ts'
import { Turns } from './Turns.ts'
import { takeRole } from './wifiEvents.ts'

export const cloudUrl = 'https://cloud.test/api/'
const accountId = 'account'

interface Surroundings {
  /** Any computer can be the Main device, and has a program of its own for it. In other shops only the first ever is. */
  hasManyPrograms?: boolean
  /** The shop has no internet server: each login is at the computer's own. */
  isAlone?: boolean
}

/** A shop of several devices with its Main device and the internet server, all driven by one seed. */
export class World {
  time = Date.UTC(2026, 0, 15, 6)
  readonly random: Random
  readonly turns: Turns
  cloud: HubStore
  readonly hub = this.newHub()
  readonly network: Network
  readonly mainDevice: MainDevice
  /** the desktop programs, that of the first Main device first */
  readonly programs: MainDevice[]
  private readonly stores: HubStore[] = []
  private readonly surroundings: Surroundings
  readonly ledger = new Ledger()
  readonly edits = new EditLog()
  readonly orders = new OrderLog(this)
  /** copies of the two stores from earlier */
  copies: { cloud?: StoreCopy; hub?: StoreCopy } = {}
  readonly devices: Device[] = []
  /** what the internet server had left out when a store was put back */
  private leftOutBefore = new Set<string>()
  /** where the devices' databases are, in a shop that makes backups: memory has no files */
  readonly folder?: string

  constructor(seed: number, surroundings: Surroundings = {}) {
    this.surroundings = surroundings
    this.cloud = this.newServer()
    this.random = new Random(seed)
    if (this.random.chance(0.3))
      this.folder = mkdtempSync(join(existsSync('/dev/shm') ? '/dev/shm' : tmpdir(), 'simulation-'))
    this.turns = new Turns(this.random)
    this.network = new Network(this.turns, this.random, this)
    if (!surroundings.isAlone) this.network.servers.set('cloud.test', (...request) => fetchFrom(this.cloud)(...request))
    this.mainDevice = new MainDevice(this, this.hub)
    this.programs = [this.mainDevice]
    if (surroundings.isAlone) this.mainDevice.ownServers.set('cloud.test', fetchFrom(this.cloud))
    this.mainDevice.isOn = this.random.chance(0.5)
  }

  private newServer(): HubStore {
    return new HubStore(':memory:', { now: () => this.time, forwards: false, isOwn: this.surroundings.isAlone })
  }

  private newHub(): HubStore {
    const store = new HubStore(':memory:', { now: () => this.time })
    bindAccount(store, accountId)
    return store
  }

  /** The desktop program on the computer of the device that comes next. */
  programOfNext(): MainDevice {
    const count = this.devices.length
    if (count === 0 || !this.surroundings.hasManyPrograms) return this.mainDevice
    const [store, server] = [this.newHub(), this.newServer()]
    this.stores.push(store, server)
    const program = new MainDevice(this, store, String(count))
    if (this.surroundings.isAlone) program.ownServers.set('cloud.test', fetchFrom(server))
    this.programs.push(program)
    return program
  }

  /** The internet server is set up anew. What only it had is gone; nobody can add up what remains. */
  loseServer(): void {
    this.cloud.close()
    this.cloud = this.newServer()
    this.copies.cloud = undefined
    this.loseTrack()
  }

  /** Whether this press was left out, because somebody else had done the same first. */
  wasLeftOut = ({ by }: OncePress): boolean => this.leftOutBefore.has(by) || this.leftOut().has(by)

  /** What the Main device left out may have come to the internet server by another way before: then it counts. */
  private leftOut(): Set<string> {
    const sql = `SELECT data ->> 'by' AS by FROM docs WHERE col = ? AND id GLOB ?
      AND data ->> 'by' NOT IN (SELECT op_key FROM applied_ops)`
    const rows = this.cloud.database.all<{ by: string }>(sql, undoneDeeds.collection, `${undoneDeeds.prefix}*`)
    return new Set(rows.map(({ by }) => by))
  }

  /** Something may be gone for good. All that is still sure is that everybody agrees in the end. */
  loseTrack(): void {
    for (const log of [this.ledger, this.edits, this.orders]) log.isVague = true
  }

  /** Puts the internet server or the Main device back to its copy, if it has one. */
  async putBack(which: 'cloud' | 'hub'): Promise<boolean> {
    const copy = this.copies[which]
    if (!copy) return false
    this.leftOutBefore = this.leftOut()
    this.ledger.mayRepeat = true
    // The Main device's program is closed for it.
    if (which === 'hub') await this.turns.until(this.mainDevice.forward())
    putBack(this[which], copy)
    this.time += 60_000
    return true
  }

  async addDevice(role: Device['role'], hasEmailLogin?: boolean): Promise<Device> {
    const device = new Device(this, role, this.folder && join(this.folder, String(this.devices.length)), hasEmailLogin)
    device.store.run('setPreferences', [{ server_url: cloudUrl }])
    this.signIn(device)
    this.devices.push(device)
    await this.turns.until(device.start())
    await takeRole(this, device)
    return device
  }

  /** The shop's owner is signed in on the device. */
  signIn(device: Device): void {
    if (!device.hasEmailLogin) return
    const session = { uid: accountId, email: 'a@shop.pk', verified: true, token: 't', refreshToken: 'r' }
    const onThisComputer = this.surroundings.isAlone
    const text = JSON.stringify({ ...session, onThisComputer, renewAt: Number.MAX_SAFE_INTEGER })
    device.store.run('setPreferences', [{ [`auth_session_${cloudUrl}`]: text }])
  }

  press(device: Device, press = this.random.pick(presses), random = this.random): void {
    // After a sign-in the shop's goods and people have to come first.
    if ([products, customers, suppliers].some((table) => device.rows(table as typeof products).length < 2)) return
    // no two presses of one device are made in the same moment
    this.time += 1
    const known = new Set(this.ledger.once.values())
    this.edits.note(device, () => {
      this.ledger.note(device, () => press(device, random))
      return [...this.ledger.once.values()].find((press) => !known.has(press))
    })
  }

  /** Two people do the same, or the opposite, before their devices have heard of each other. */
  pressTwice(devices: readonly Device[]): void {
    const press = this.random.pick(presses)
    const seed = this.random.below(1_000_000)
    for (const device of devices) {
      // the same choices, but keys of its own
      const choices = new Random(seed)
      choices.hex = (digits) => this.random.hex(digits)
      this.press(device, press, choices)
    }
  }

  /** Every device exchanges its changes once, one after another. */
  async syncAll(devices: readonly Device[] = this.devices): Promise<void> {
    for (const device of devices) await this.turns.until(requestSync(device.shop, { pull: true }))
    await this.turns.until(this.mainDevice.forward())
  }

  close(): void {
    for (const device of this.devices) {
      device.shop.end()
      device.store.close()
    }
    for (const store of [this.cloud, this.hub, ...this.stores]) store.close()
    if (this.folder) rmSync(this.folder, { recursive: true })
  }
}
