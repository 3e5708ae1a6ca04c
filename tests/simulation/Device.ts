import type { DatabaseLink } from '#core/database/DatabaseLink.ts'
import { type DocFamily, isLive } from '#core/database/documents/docFamily.ts'
import { documentTestData } from '#core/database/documents/testFamilies.ts'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import type { RecordTable } from '#core/database/recordTable.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import type { Tx } from '#core/database/Tx.ts'
import { testCalls, testData } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import type { LanRole } from '#core/sync/lanClient.ts'
import { outboxFigures } from '#core/sync/push/syncPush.ts'
import { mobileData } from '#editions/mobile/data.ts'
import { LanBridge } from '#lan/LanBridge.ts'
import { WifiClient } from '#lan/WifiClient.ts'
import { allData } from '#web/data.ts'
import type { MainDevice } from './MainDevice.ts'
import type { World } from './World.ts'

/** One computer of the shop with its database, its clock and whoever works at it. */
export class Device {
  shop!: ShopController
  wifi!: WifiClient
  isOnline = true
  /** how far its clock is from the true time */
  clockError: number
  /** the part in Wi-Fi sync that its user wants it to have */
  readonly role: LanRole
  /** false: it signs in by joining the Main device */
  readonly hasEmailLogin: boolean
  readonly store: ShopStore
  readonly program: MainDevice
  /** a copy of its database from earlier */
  backup?: Uint8Array
  /** how many changes its last restore threw away unsent */
  lostByRestore = 0
  private readonly world: World
  private life = { isAlive: true }
  /** set while a press runs: the user waits for nothing */
  private answer?: { result?: unknown; error?: unknown }

  constructor(world: World, role: LanRole, folder?: string, hasEmailLogin?: boolean) {
    const { random } = world
    this.world = world
    this.role = role
    this.program = world.programOfNext()
    this.hasEmailLogin = hasEmailLogin ?? (role !== 'client' || random.chance(0.7))
    this.clockError = random.pick([0, 0, 1, -1]) * random.below(3 * 86_400_000)
    const source = { now: () => world.time + this.clockError, newUid: () => random.hex(20) }
    this.store = new ShopStore(nodeFiles(folder), [...allData, documentTestData, testData], source)
  }

  /** Opens the page on what the device has stored. */
  async start(): Promise<void> {
    const life = { isAlive: true }
    this.life = life
    const { program } = this
    const isReached = (host: string) => this.isOnline || host === program.ownHost || program.ownServers.has(host)
    const send = this.world.network.from((host) => life.isAlive && isReached(host), program.ownServers)
    const host = program.hostFor(send, life)
    const lan: WifiClient = new WifiClient(
      () => shop,
      new LanBridge(() => host),
      () => this.world.time,
    )
    const ports = { notice: () => {}, warn: () => {}, feedback: () => {}, lan, fetch: send } as Partial<Ports> as Ports
    const shop = new ShopController(this.link(life), ports)
    shop.alive.addEventListener('abort', () => lan.dispose())
    this.shop = shop
    this.wifi = lan
    await this.shop.readPreferences()
    await this.shop.readLists().all
  }

  /** The page is gone at once, whatever it was doing. */
  async restart(): Promise<void> {
    this.life.isAlive = false
    this.shop.end()
    await this.start()
  }

  /** The shop's operations as a user's press runs them: at once, between two steps of everything else. */
  readonly do = testCalls(mobileData, (name, args) => {
    const answer: Device['answer'] = {}
    this.answer = answer
    const calls = this.shop.db as unknown as Record<string, (...args: unknown[]) => Promise<unknown>>
    calls[name](...args).then(refusalOf, () => {})
    this.answer = undefined
    if (answer.error) throw answer.error
    return answer.result
  })

  tx = <T>(body: (tx: Tx) => T): T => this.store.run('inTransaction', [body]).result as T

  rows = <R extends { id: number }>(table: RecordTable<R>): R[] =>
    this.tx((tx) => tx.query(`SELECT * FROM ${table.name} ORDER BY id`).map(table.read))

  docs = <V>(family: DocFamily<V>) =>
    this.tx((tx) =>
      tx
        .listDocs(family.collection, family.prefix)
        .filter((doc) => family.has(doc) && isLive(doc))
        .map(family.read),
    )

  private link(life: { isAlive: boolean }): DatabaseLink {
    const { store } = this
    const { turns } = this.world
    const inTurn = async <T>(work: () => T): Promise<T> => {
      await turns.wait()
      // A page that is gone neither asks nor hears.
      return life.isAlive ? work() : new Promise(() => {})
    }
    return {
      run: (operation, args) => {
        const { answer } = this
        if (!answer) return inTurn(() => store.run(operation, args))
        try {
          const done = store.run(operation, args)
          answer.result = done.result
          return Promise.resolve(done)
        } catch (error) {
          answer.error = error
          return Promise.reject(error)
        }
      },
      readPreferences: () => inTurn(() => store.readPreferences()),
      readTable: (name, after, limit) => inTurn(() => store.readTable(name, after, limit)),
      families: store.families,
      filledFamilies: (names) => inTurn(() => store.filledFamilies(names)),
      readDocRowIds: (family) => inTurn(() => store.readDocRowIds(family)),
      readDocs: (collection, rowIds) => inTurn(() => store.readDocs(collection, rowIds)),
      readTallies: () => inTurn(() => store.readTallies()),
      exportFile: () => inTurn(() => store.exportFile()),
      otherShopIn: (bytes) => inTurn(() => store.otherShopIn(bytes)),
      restoreFile: (bytes) =>
        inTurn(() => {
          this.lostByRestore = this.tx(outboxFigures).pending
          return store.restoreFile(bytes)
        }),
      beginEmpty: () => inTurn(() => store.beginEmpty()),
      hasFiles: async () => true,
      close: async () => store.close(),
    }
  }
}
