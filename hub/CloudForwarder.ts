import { ApiError } from '../core/sync/ApiError.ts'
import { type Behind, leaveBehind, mustWait } from '../core/sync/behind.ts'
import { type ApiTexts, callApi } from '../core/sync/callApi.ts'
import { type ApiCall, fetchChanges, type ServerMemory } from '../core/sync/fetchChanges.ts'
import {
  collections,
  isFirstUpload,
  otherStore,
  overallMark,
  type SyncRequest,
  type SyncWrite,
} from '../core/sync/protocol.ts'
import { applyCloudDocs } from './applyCloudDocs.ts'
import { cloudMark, cloudMarks, readCloudAgain, saveCloudMark } from './cloudMarks.ts'
import type { HubStore } from './HubStore.ts'
import { meetCloud } from './meetCloud.ts'
import { outboxBatch, outboxCount, outboxDone, refusedCount, refusedWrites, retryRefused, setAside } from './outbox.ts'

export interface CloudSettings {
  /** Address of the internet server's API. */
  cloudUrl: string
  cloudToken: string
  /** Whether this device has signed in by e-mail itself. */
  hasCloudLogin: boolean
}

export interface CloudStatus {
  online: boolean
  waiting: number
  lastOkAt: number
  error: string | null
}

/** What the forwarder asks of the hub it belongs to, again at every pass. */
export interface ForwarderHub {
  store(): HubStore | undefined
  settings(): CloudSettings
  /** Documents came from the internet server. */
  changed(): void
}

const texts: ApiTexts = {
  timeout: 'Internet nahi',
  network: 'Internet nahi',
  unreadable: (status) => `HTTP ${status}`,
  failed: (status) => `HTTP ${status}`,
}

const interval = 20_000
const retryRefusedEvery = 5 * 60_000

/**
 * Carries the shop's changes from the Main device to the internet server and those of other places back. Passes never
 * overlap; whatever fails is simply tried again, from what the store still holds.
 */
export class CloudForwarder {
  status: CloudStatus = { online: false, waiting: 0, lastOkAt: 0, error: null }
  readonly #hub: ForwarderHub
  readonly #send: typeof fetch
  readonly #now: () => number
  #running = false
  #again = false
  #timer?: ReturnType<typeof setInterval>
  #kickTimer?: ReturnType<typeof setTimeout>
  #server: ServerMemory = {}
  #metUrl?: string
  #retriedAt?: number

  constructor(hub: ForwarderHub, { send = fetch, now = Date.now } = {}) {
    this.#hub = hub
    this.#send = send
    this.#now = now
  }

  start(): void {
    this.stop()
    this.#timer = setInterval(() => this.runOnce(), interval)
    this.kick(300)
  }

  stop(): void {
    clearInterval(this.#timer)
    clearTimeout(this.#kickTimer)
  }

  kick(delay = 1500): void {
    clearTimeout(this.#kickTimer)
    this.#kickTimer = setTimeout(() => this.runOnce(), delay)
  }

  /** One pass, and another one after it for whatever came in meanwhile. */
  async runOnce(): Promise<void> {
    this.#again = true
    if (this.#running) return
    this.#running = true
    try {
      while (this.#again) {
        this.#again = false
        await this.#pass()
      }
    } finally {
      this.#running = false
    }
  }

  async #pass(): Promise<void> {
    const store = this.#hub.store()
    if (!store) return
    const settings = this.#hub.settings()
    if (!settings.hasCloudLogin || !settings.cloudToken) {
      this.#report(store, false, 'Internet server se jurne ke liye is device par email se login zaroori hai.')
      return
    }
    const call = this.#callTo(store, settings)
    try {
      await this.#meet(store, settings.cloudUrl, call)
      this.#retryRefused(store)
      const held = await this.#upload(store, call)
      if (await this.#download(store, call, held)) this.#hub.changed()
      this.#report(store, true, held ? 'Server update chahiye (naye hosting files upload karein)' : refusedText(store))
    } catch (error) {
      if (error instanceof ApiError && error.error === otherStore) {
        this.#metUrl = undefined
        this.#again = true
        return
      }
      const offline = error instanceof ApiError && error.code === 0
      this.#report(
        store,
        false,
        offline ? 'Internet nahi - changes Main device par mehfooz hain' : (error as Error).message,
      )
    }
  }

  #report(store: HubStore, online: boolean, error: string | null): void {
    // The hub may have been stopped while the pass waited for the network.
    const waiting = this.#hub.store() === store ? outboxCount(store) : this.status.waiting
    this.status = { online, waiting, lastOkAt: online ? this.#now() : this.status.lastOkAt, error }
  }

  #callTo(store: HubStore, { cloudUrl, cloudToken }: CloudSettings): ApiCall {
    return (action, { query, body: asked }) => {
      const known = this.#metUrl === cloudUrl ? store.meta('cloud_store') : undefined
      const body = asked && { ...asked, store: known }
      const url = URL.parse(cloudUrl)
      if (!url) throw new ApiError(400, 'bad_url', `Server address ghalat hai: ${cloudUrl}`)
      for (const [name, value] of Object.entries({ ...query, action })) url.searchParams.set(name, value)
      return callApi(url, { token: cloudToken, body, timeout: 60_000 }, texts, this.#send)
    }
  }

  /** Notices, once per start and address, a server that has not got what this shop already sent to one. */
  async #meet(store: HubStore, url: string, call: ApiCall): Promise<void> {
    if (this.#metUrl === url && store.meta('cloud_url') === url) return
    const everything: SyncRequest = {
      rev: 0,
      cursors: Object.fromEntries(collections.map((col) => [col, 0])),
      limit: 1,
    }
    const answer = await call('sync', { body: everything }).catch((error) => {
      if (error instanceof ApiError && error.isUnknownAction) return undefined
      throw error
    })
    const isEmpty = !!answer && Object.keys(answer.cols ?? {}).length === 0
    const known = store.meta('cloud_store')
    const isOther = !!answer && known !== undefined && answer.store !== known
    const lostData = !!answer && Number(answer.rev) < cloudMark(store, overallMark)
    if (store.meta('cloud_url') !== url || isOther || lostData) meetCloud(store, url, isEmpty)
    if (typeof answer?.store === 'string') store.setMeta('cloud_store', answer.store)
    if (this.#metUrl !== url) this.#server = {}
    this.#metUrl = url
  }

  #retryRefused(store: HubStore): void {
    if (this.#retriedAt !== undefined && this.#now() - this.#retriedAt <= retryRefusedEvery) return
    this.#retriedAt = this.#now()
    retryRefused(store)
  }

  /** Sends what waits. True when the server is too old for some of it: everything behind that waits too. */
  async #upload(store: HubStore, call: ApiCall): Promise<boolean> {
    const behind: Behind = {}
    for (const writes of refusedWrites(store)) leaveBehind(behind, readWrites(writes) ?? [])
    for (let batch = outboxBatch(store); batch.length > 0; batch = outboxBatch(store)) {
      for (const { seq, op_key, writes } of batch) {
        const list = readWrites(writes)
        if (!list) {
          outboxDone(store, seq)
          continue
        }
        if (mustWait(behind, list)) {
          leaveBehind(behind, list)
          setAside(store, seq, 'It waits for an earlier change.')
          continue
        }
        try {
          const { kept } = await call('commit', { body: { opKey: op_key, writes: forCloud(store, op_key, list) } })
          outboxDone(store, seq)
          if (typeof kept === 'number') readCloudAgain(store, list, kept)
        } catch (error) {
          if (!(error instanceof ApiError) || error.isTemporary) throw error
          if (error.code === 400 && list.some((write) => write.col.startsWith('qd_'))) return true
          console.warn(`LAN hub: internet server rejected ${op_key}: ${error.message}`)
          leaveBehind(behind, list)
          setAside(store, seq, error.message)
        }
      }
    }
    return false
  }

  /** Whether documents came. */
  async #download(store: HubStore, call: ApiCall, held: boolean): Promise<boolean> {
    let came = false
    for await (const { col, docs, last } of fetchChanges(call, cloudMarks(store), this.#server, this.#now())) {
      if (col === overallMark) saveCloudMark(store, overallMark, last)
      else if (applyCloudDocs(store, col, docs, last)) came ||= docs.length > 0
      else {
        this.#again ||= !held
        break
      }
    }
    return came
  }
}

/** A first upload only adds what the server lacks, unless the server began with this shop and takes all as it was. */
function forCloud(store: HubStore, opKey: string, writes: SyncWrite[]): SyncWrite[] {
  if (!isFirstUpload(opKey) || store.meta('cloud_began_empty') === '1') return writes
  return writes.map((write) => ({ ...write, onlyIfMissing: true }))
}

function readWrites(text: string): SyncWrite[] | undefined {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

const refusedText = (store: HubStore) => {
  const count = refusedCount(store)
  return count > 0 ? `${count} change(s) internet server ne qabool nahi kiye` : null
}
