import type { StoredDoc } from '#core/database/documents/docFamily.ts'
import { wrongTallies } from '#core/database/documents/tallies.ts'
import type { DataMap } from '#core/database/field.ts'
import type { Tx } from '#core/database/Tx.ts'
import { keepInSync } from '#core/sync/runs/keepInSync.ts'
import { answerFromStore } from '#hub/api/answerFromStore.ts'
import { fetchAnswering } from '#hub/api/testServer.ts'
import { bindAccount } from '#hub/store/bindAccount.ts'
import { HubStore } from '#hub/store/HubStore.ts'
import { pairWithHub } from '#lan/pairWithHub.ts'
import { accountChanges } from '#server/accountChanges.ts'
import { findDeviceDifferences } from '../simulation/compare.ts'
import { Device } from '../simulation/Device.ts'
import { MainDevice } from '../simulation/MainDevice.ts'
import { Random } from '../simulation/random.ts'
import type { World } from '../simulation/World.ts'
import { LineLog } from './LineLog.ts'
import type { VirtualClock } from './VirtualClock.ts'

const cloudHost = 'cloud.test'
const address = `https://${cloudHost}/api/`
/** These store what others have written. */
const isSync = (operation: string) => operation === 'applyPulled' || operation === 'endPull'

export type Transport = 'wifi' | 'server'

/** A shop whose devices sync by the program's own timers, over the shop's Wi-Fi or an internet server. */
export class RushShop {
  readonly random: Random
  readonly clock: VirtualClock
  readonly lines = new LineLog()
  readonly devices: Device[] = []
  readonly cloud: HubStore
  readonly hub: HubStore
  // What a simulated device asks of its world.
  readonly folder = undefined
  readonly turns = { wait: () => Promise.resolve() }
  readonly network: { servers: Map<string, typeof fetch>; from: (isOnline: (host: string) => boolean) => typeof fetch }
  readonly mainDevice: MainDevice
  readonly programs: MainDevice[]
  readonly programOfNext = () => this.mainDevice
  private readonly transport: Transport
  private readonly documents: Map<string, DataMap>[] = []

  constructor(clock: VirtualClock, transport: Transport, seed: number) {
    const now = () => clock.now
    this.clock = clock
    this.transport = transport
    this.random = new Random(seed)
    const changes = accountChanges(now)
    this.cloud = new HubStore(':memory:', { now, forwards: false, changed: () => changes.note('account') })
    this.hub = new HubStore(':memory:', { now })
    const servers = new Map<string, typeof fetch>()
    if (transport === 'server')
      servers.set(
        cloudHost,
        fetchAnswering((request) =>
          request.action === 'wait'
            ? changes.wait('account', request.body.seen)
            : (answerFromStore(this.cloud, request) ?? {}),
        ),
      )
    this.network = { servers, from: (isOnline) => this.wayTo(servers, isOnline, new Random(seed + 1)) }
    bindAccount(this.hub, 'account')
    this.mainDevice = new MainDevice(this.asWorld, this.hub)
    this.programs = [this.mainDevice]
    this.mainDevice.isOn = true
  }

  get time(): number {
    return this.clock.now
  }

  private get asWorld(): World {
    return this as unknown as World
  }

  /** Switches on one more device, which signs in or joins the Main device. */
  async addDevice(): Promise<void> {
    const { clock, devices, transport } = this
    const role = transport === 'server' ? 'off' : devices.length === 0 ? 'hub' : 'client'
    const device = new Device(this.asWorld, role)
    Object.assign(device, { hasEmailLogin: role !== 'client', clockError: [0, 1_700, -2_300][devices.length] })
    this.follow(device)
    const session = { uid: 'account', email: 'a@shop.pk', verified: true, token: 't', refreshToken: 'r', renewAt: 8e15 }
    const login = { [`auth_session_${address}`]: JSON.stringify(session) }
    device.store.run('setPreferences', [{ server_url: address, ...(device.hasEmailLogin && login) }])
    devices.push(device)
    await clock.finish(device.start())
    if (role === 'hub') await clock.finish(device.wifi.becomeMainDevice())
    if (role === 'client') await clock.finish(this.join(device))
    keepInSync(device.shop)
    await clock.pass(15_000)
  }

  /** Everybody is online again and has everything. */
  async settle(): Promise<void> {
    for (const device of this.devices) device.isOnline = true
    await this.clock.pass(10 * 60_000)
  }

  close(): void {
    for (const { shop, store } of this.devices) {
      shop.end()
      store.close()
    }
    this.cloud.close()
    this.hub.close()
  }

  findLostLines(): string[] {
    return this.lines.findLost((document) => this.documents[0].get(document))
  }

  /** What is not the same on all devices, or does not add up. */
  findDifferences(): string[] {
    const miscounts = this.devices.flatMap((device) => device.tx(wrongTallies)).map((tally) => JSON.stringify(tally))
    return [...findDeviceDifferences(this.devices), ...miscounts]
  }

  /** Keeps a copy of each document, to know what an operation has changed. */
  private follow({ store }: Device): void {
    const documents = new Map<string, DataMap>()
    const place = this.documents.push(documents) - 1
    const run = store.run.bind(store)
    const listDocs = (collection: string) =>
      run('inTransaction', [(tx: Tx) => tx.listDocs(collection)]).result as StoredDoc[]
    store.run = (name, args) => {
      const done = run(name, args)
      for (const { table, key, row } of done.changes.rows) {
        if (!table.startsWith('docs/')) continue
        const document = `${table} ${key}`
        const data = (row as StoredDoc | undefined)?.data
        if (!isSync(name)) this.lines.note(place, document, documents.get(document), data)
        if (data) documents.set(document, data)
        else documents.delete(document)
      }
      // a long pull names only the tables that it changed
      for (const table of done.changes.again.filter((table) => table.startsWith('docs/')))
        for (const { uid, data } of listDocs(table.slice('docs/'.length))) documents.set(`${table} ${uid}`, data)
      return done
    }
  }

  private async join({ wifi }: Device): Promise<void> {
    const [hub] = await wifi.discover()
    const pin = this.devices[0].shop.prefs.text('lan_pin')
    const problem = await pairWithHub(wifi, hub, pin, { mayDiscard: async () => false })
    if (problem) throw new Error(problem)
  }

  /** A request takes its time there and back, as on a shop's Wi-Fi or a phone's internet. */
  private wayTo(servers: Map<string, typeof fetch>, isOnline: (host: string) => boolean, random: Random): typeof fetch {
    return async (input, init) => {
      const { hostname } = new URL(String(input))
      const [least, more] = hostname === this.mainDevice.ownHost ? [1, 0] : hostname === cloudHost ? [60, 190] : [4, 22]
      const travel = async () => {
        await this.clock.sleep(least + random.next() * more)
        if (!isOnline(hostname) || !servers.has(hostname)) throw new TypeError('fetch failed')
      }
      await travel()
      const headers = new Headers(init?.headers)
      const bearer = headers.get('Authorization')?.replace(/^Bearer /, '')
      if (bearer) headers.set('X-Pos-Token', bearer)
      const answer = await servers.get(hostname)!(input, { ...init, headers })
      await travel()
      return answer
    }
  }
}
