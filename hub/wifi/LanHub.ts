import type { Fields } from '#core/database/documents/collections.ts'
import { flag, readFields, text, type ValuesOf } from '#core/database/field.ts'
import { isDamage } from '#core/database/files/storageProblem.ts'
import { Signal } from '#core/shop/Signal.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import type { HubInfo } from '#core/sync/lanClient.ts'
import { CloudForwarder, type ForwarderHub } from '../cloud/CloudForwarder.ts'
import { bindAccount } from '../store/bindAccount.ts'
import type { HubStore } from '../store/HubStore.ts'
import { copyPairings } from '../store/openHubDatabase.ts'
import { noteDamage } from '../store/openOrBeginAnew.ts'
import { outboxCount, refusedCount } from '../store/outbox.ts'
import { recordCount } from '../store/storedDocuments.ts'
import { pairedDevices, removeDevice } from './pairedDevices.ts'
import { pinCheck } from './pairing.ts'

const configFields = {
  uid: text(),
  email: text(),
  name: text(),
  pin: text(),
  cloudUrl: text(),
  hasCloudLogin: flag(),
  cloudToken: text(),
}

/** How long a start or a stop waits for the internet server. A longer pass goes on in the background. */
const cloudPatience = 15_000

/** The hub's open ports. */
export interface HubListener {
  host: string
  port: number
  ips(): string[]
  close(): Promise<void>
}

interface HubOptions {
  openStore(): HubStore
  /** Opens the hub to the network, or fails with the reason for the user. */
  listen(hub: LanHub): Promise<HubListener>
  newForwarder?(hub: ForwarderHub): CloudForwarder
  now?: () => number
}

interface RunningHub {
  store: HubStore
  forwarder: CloudForwarder
  listener?: HubListener
}

/** The Main device: the shop's documents for its other devices, and their way to the internet server. */
export class LanHub {
  config: ValuesOf<typeof configFields> = readFields(configFields, {})
  /** Rises with every change of documents or paired devices. */
  changeCounter = 0
  readonly changes = new Signal()
  readonly now: () => number
  /** Outlives a restart, so that reloading the page lifts no lock. */
  readonly pins: ReturnType<typeof pinCheck>
  /** Undefined while stopped. */
  running?: RunningHub
  private readonly options: HubOptions
  private queue: Promise<unknown> = Promise.resolve()
  /** Counting the documents of a large shop takes a while, and the page asks every few seconds. */
  private counted = { at: -1, records: 0 }

  constructor(options: HubOptions) {
    this.options = options
    this.now = options.now ?? Date.now
    this.pins = pinCheck(this.now)
  }

  /** Stops whatever runs, and starts for the account of the configuration. */
  start(config: Fields): Promise<HubInfo | undefined> {
    return this.inOrder(async () => {
      await this.close()
      this.config = readFields(configFields, config)
      if (!this.config.uid) throw new ApiError(400, 'bad_config', 'Login zaroori hai.')
      await this.openSound()
      this.bump()
      return this.info()
    })
  }

  /** For a store whose file is damaged: the devices, which stay paired, fill the new one. */
  beginAnew(): Promise<void> {
    return this.inOrder(async () => {
      if (!this.running) return
      noteDamage(this.running.store.path)
      await this.close()
      await this.openSound()
    })
  }

  stop(): Promise<void> {
    return this.inOrder(() => this.close())
  }

  /** Before a stop for good: sends what waits to the internet server, and returns how many batches are left. */
  flush(): Promise<number> {
    return this.inOrder(async () => {
      if (this.running) await passBriefly(this.running.forwarder)
      const store = this.running?.store ?? this.options.openStore()
      try {
        return unsentCount(store)
      } finally {
        if (!this.running) store.close()
      }
    })
  }

  /** Takes over the fields that are named, but never another account. The token stays until a new one comes. */
  update(fields: Fields): void {
    const old = this.config
    const next = readFields(configFields, { ...old, ...fields, uid: old.uid, cloudToken: fields.cloudToken })
    // A token belongs to the server that issued it, and must not be sent to another.
    if (next.cloudUrl === old.cloudUrl) next.cloudToken ||= old.cloudToken
    if (!next.hasCloudLogin) next.cloudToken = ''
    this.config = next
    if (next.cloudToken !== old.cloudToken && this.running?.listener) this.running.forwarder.kick(0)
  }

  info(): HubInfo | undefined {
    if (!this.running?.listener) return undefined
    const { store, listener, forwarder } = this.running
    return {
      hubId: store.hubId,
      localToken: store.localToken,
      host: listener.host,
      port: listener.port,
      ips: listener.ips(),
      records: this.records(store),
      needsNewPin: this.pins.needsNewPin(this.config.pin),
      devices: pairedDevices(store).map(({ token, name, ip, last_seen }) => ({ token, name, ip, lastSeen: last_seen })),
      cloud: { ...forwarder.status, error: forwarder.status.error ?? '', waiting: unsentCount(store) },
    }
  }

  records(store: HubStore): number {
    if (this.counted.at !== this.changeCounter) this.counted = { at: this.changeCounter, records: recordCount(store) }
    return this.counted.records
  }

  removeDevice(token: string): void {
    if (!this.running) return
    removeDevice(this.running.store, token)
    this.bump()
  }

  bump(): void {
    this.changeCounter++
    this.changes.emit()
  }

  private async openSound(): Promise<void> {
    try {
      await this.open()
    } catch (error) {
      const path = this.running?.store.path
      await this.close()
      if (!path || !isDamage(error)) throw error
      noteDamage(path)
      await this.openSound()
    }
  }

  private async open(): Promise<void> {
    const { openStore, listen, newForwarder = (hub) => new CloudForwarder(hub) } = this.options
    const store = openStore()
    // Each start has its own forwarder, so a pass that outlasts a stop never touches the next start's store.
    const forwarder = newForwarder({
      store: () => (this.running === running ? store : undefined),
      settings: () => this.config,
      changed: () => this.bump(),
      damaged: () => void this.beginAnew().catch((error) => console.error('LAN hub error', error)),
    })
    const running: RunningHub = { store, forwarder }
    this.running = running
    bindAccount(store, this.config.uid)
    copyPairings(store)
    await passBriefly(forwarder)
    running.listener = await listen(this)
    forwarder.start()
  }

  private async close(): Promise<void> {
    const { running } = this
    if (!running) return
    this.running = undefined
    running.forwarder.stop()
    await running.listener?.close()
    running.store.close()
  }

  /** A page that is reloaded during a start starts again; the two must not overlap. */
  private inOrder<T>(work: () => Promise<T>): Promise<T> {
    const done = this.queue.then(work)
    this.queue = done.catch(() => undefined)
    return done
  }
}

const unsentCount = (store: HubStore) => outboxCount(store) + refusedCount(store)

function passBriefly(forwarder: CloudForwarder): Promise<void> {
  const { promise, resolve, reject } = Promise.withResolvers<void>()
  const timer = setTimeout(resolve, cloudPatience).unref()
  forwarder.runOnce().then(resolve, reject)
  return promise.finally(() => clearTimeout(timer))
}
