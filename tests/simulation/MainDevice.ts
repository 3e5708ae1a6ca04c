import { hubOperations } from '#app/hubOperations.ts'
import type { HostOperations } from '#core/sync/HostOperations.ts'
import { readHubRecord } from '#core/sync/lanProtocol.ts'
import { fetchAnswering } from '#hub/api/testServer.ts'
import { CloudForwarder } from '#hub/cloud/CloudForwarder.ts'
import type { HubStore } from '#hub/store/HubStore.ts'
import { answerHub } from '#hub/wifi/hubApi.ts'
import { LanHub } from '#hub/wifi/LanHub.ts'
import type { World } from './World.ts'

const port = 1

/** Passes run when the seed says so, never by a timer. */
class ManualForwarder extends CloudForwarder {
  override start(): void {}
  override kick(): void {}
}

/** A computer's desktop program with the real hub, on the simulated network. */
export class MainDevice {
  /** while false it cannot start */
  isOn = false
  readonly hub: LanHub
  /** its page reaches it here, without any network */
  readonly ownHost: string
  /** what answers on this computer only */
  readonly ownServers = new Map<string, typeof fetch>()
  private readonly world: World
  private readonly name: string
  private address: string

  constructor(world: World, store: HubStore, name = '') {
    const now = () => world.time
    const send = world.network.from(() => this.isOn, this.ownServers)
    this.world = world
    this.name = name
    this.ownHost = `own${name}.test`
    this.address = `hub${name}-0.test`
    this.hub = new LanHub({
      now,
      openStore: () => reopen(store),
      newForwarder: (hub) => new ManualForwarder(hub, { send, now }),
      listen: async () => this.listen(),
    })
  }

  /** It has this address from its next start on. */
  move(): void {
    this.address = `hub${this.name}-${this.world.random.below(3)}.test`
  }

  async forward(): Promise<void> {
    await this.hub.running?.forwarder.runOnce()
  }

  /** The desktop program behind a device's page. A page that is gone neither calls nor gets answers. */
  hostFor(send: typeof fetch, life: { isAlive: boolean }): HostOperations {
    const probe = (host: string) =>
      send(`http://${host}:${port}/api/?action=ping`).then(
        async (response) => readHubRecord({ ...(await response.json()), host }),
        () => undefined,
      )
    const discover = async () => {
      const found = await Promise.all(this.world.programs.map((program) => probe(program.address)))
      return found.filter((hub) => hub !== undefined)
    }
    const whileAlive = <T>(next: () => T) => (life.isAlive ? next() : new Promise(() => {}))
    const operations = Object.entries(hubOperations(this.hub, { probe, discover })).map(([name, operation]) => [
      name,
      (...args: unknown[]) => whileAlive(() => operation(...args).then((answer: unknown) => whileAlive(() => answer))),
    ])
    return Object.fromEntries(operations)
  }

  private listen() {
    if (!this.isOn) throw new Error('The port is taken.')
    const { servers } = this.world.network
    const hosts = [this.ownHost, this.address]
    const answer = fetchAnswering((request) => answerHub(this.hub, request, ''))
    for (const host of hosts) servers.set(host, answer)
    const close = async () => {
      for (const host of hosts) servers.delete(host)
    }
    return { host: this.ownHost, port, ips: () => [this.address], close }
  }
}

/** A store in memory cannot be opened twice. This view of it fails after `close`, as a closed file does. */
function reopen(store: HubStore): HubStore {
  let isClosed = false
  const database = () => {
    if (isClosed) throw new Error('The store is closed.')
    return store.database
  }
  const close = () => {
    isClosed = true
  }
  return Object.create(store, { database: { get: database }, close: { value: close } })
}
