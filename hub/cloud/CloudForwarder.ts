import { parseMap } from '#core/database/field.ts'
import { isDamage } from '#core/database/files/storageProblem.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { type ApiTexts, callApi } from '#core/sync/client/callApi.ts'
import { readPosition, rolledBack } from '#core/sync/position.ts'
import { otherStore, revCursor } from '#core/sync/protocol.ts'
import { type ApiCall, fetchChanges, type ServerState } from '#core/sync/pull/fetchChanges.ts'
import { restMilliseconds, waitTimeout, watchChanges } from '#core/sync/runs/watchChanges.ts'
import { cloudCursors, saveCloudCursor } from '../store/cloudCursors.ts'
import { checkPositions, uncheckedPositions } from '../store/devicePositions.ts'
import type { HubStore } from '../store/HubStore.ts'
import { outboxCount, refusedCount, retryRefused, wasRefusedWith } from '../store/outbox.ts'
import { applyCloudDocs } from './applyCloudDocs.ts'
import { beginWith, reconcileWithCloud } from './reconcileWithCloud.ts'
import { serverUpdateNeeded, uploadOutbox } from './uploadOutbox.ts'

export interface CloudSettings {
  /** Address of the internet server's API. */
  cloudUrl: string
  cloudToken: string
  /** Whether this device has signed in by e-mail itself. */
  hasCloudLogin: boolean
}

interface CloudStatus {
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
  /** The store's file turned out to be damaged. */
  damaged?(): void
}

const texts: ApiTexts = {
  timeout: 'Internet nahi',
  network: 'Internet nahi',
  unreadable: (status) => `HTTP ${status}`,
  failed: (status) => `HTTP ${status}`,
}

const noInternet = 'Internet nahi - changes Main device par mehfooz hain'

const interval = 20_000
const retryRefusedEvery = 5 * 60_000

/**
 * Carries the shop's changes from the Main device to the internet server and those of other places back. Passes never
 * overlap; whatever fails is simply tried again, from what the store still holds.
 */
export class CloudForwarder {
  status: CloudStatus = { online: false, waiting: 0, lastOkAt: 0, error: null }
  private readonly hub: ForwarderHub
  private readonly send: typeof fetch
  private readonly now: () => number
  private running?: Promise<void>
  private again = false
  private timer?: ReturnType<typeof setInterval>
  private kickTimer?: ReturnType<typeof setTimeout>
  private server: ServerState = {}
  private reconciledUrl?: string
  private retriedAt?: number
  private watching = new AbortController()

  constructor(hub: ForwarderHub, { send = fetch, now = Date.now } = {}) {
    this.hub = hub
    this.send = send
    this.now = now
  }

  start(): void {
    this.stop()
    this.timer = setInterval(() => this.runOnce(), interval)
    this.kick(300)
    this.watch()
  }

  stop(): void {
    this.watching.abort()
    clearInterval(this.timer)
    clearTimeout(this.kickTimer)
  }

  kick(delay = 1500): void {
    clearTimeout(this.kickTimer)
    this.kickTimer = setTimeout(() => this.runOnce(), delay)
  }

  /** What other places have changed comes down at once. The timer is for servers that cannot tell. */
  private watch(): void {
    this.watching = new AbortController()
    const { signal } = this.watching
    const send: typeof fetch = (url, init) =>
      this.send(url, { ...init, signal: AbortSignal.any([signal, ...(init?.signal ? [init.signal] : [])]) })
    const ask = async (seen: unknown) => {
      const { cloudUrl, cloudToken } = this.hub.settings()
      const url = URL.parse(cloudUrl)
      if (!url || !cloudToken || !this.status.online) return undefined
      url.searchParams.set('action', 'wait')
      return (await callApi(url, { token: cloudToken, body: { seen }, timeout: waitTimeout }, texts, send)).counter
    }
    const rest = () => new Promise<void>((resolve) => setTimeout(resolve, restMilliseconds).unref())
    void watchChanges(ask, rest, () => this.runOnce(), signal)
  }

  /** One pass, and another one after it for whatever came in meanwhile. Resolves when the last of them has ended. */
  runOnce(): Promise<void> {
    this.again = true
    this.running ??= this.passWhileAsked()
    return this.running
  }

  private async passWhileAsked(): Promise<void> {
    try {
      while (this.again) {
        this.again = false
        await this.pass()
      }
    } finally {
      this.running = undefined
    }
  }

  private async pass(): Promise<void> {
    const store = this.hub.store()
    if (!store) return
    const settings = this.hub.settings()
    if (!settings.hasCloudLogin) {
      this.report(store, false, 'Internet server se jurne ke liye is device par email se login zaroori hai.')
      return
    }
    // The page could not renew its login: the server is out of reach.
    if (!settings.cloudToken) return this.report(store, false, noInternet)
    const call = this.callTo(store, settings)
    try {
      await this.reconcile(store, settings.cloudUrl, call)
      this.retryRefused(store)
      await uploadOutbox(store, call)
      if (await this.download(store, call)) this.hub.changed()
      this.report(store, true, refusedText(store))
    } catch (error) {
      if (error instanceof ApiError && [otherStore, rolledBack].includes(error.error)) {
        if (error.error === rolledBack && this.hub.store() === store) beginWith(store, settings.cloudUrl)
        this.reconciledUrl = undefined
        this.again = true
        return
      }
      if (isDamage(error)) this.hub.damaged?.()
      const offline = error instanceof ApiError && error.code === 0
      this.report(store, false, offline ? noInternet : (error as Error).message)
    }
  }

  private report(store: HubStore, online: boolean, error: string | null): void {
    // The hub may have been stopped while the pass waited for the network.
    const waiting = this.hub.store() === store ? outboxCount(store) : this.status.waiting
    this.status = { online, waiting, lastOkAt: online ? this.now() : this.status.lastOkAt, error }
  }

  private callTo(store: HubStore, { cloudUrl, cloudToken }: CloudSettings): ApiCall {
    return async (action, { query, body: asked }) => {
      const known = this.reconciledUrl === cloudUrl ? store.meta('cloud_store') : undefined
      const position = readPosition(parseMap(store.meta('cloud_position') ?? '{}'))
      const body = asked && { position, ...asked, store: known }
      const url = URL.parse(cloudUrl)
      if (!url) throw new ApiError(400, 'bad_url', `Server address ghalat hai: ${cloudUrl}`)
      for (const [name, value] of Object.entries({ ...query, action })) url.searchParams.set(name, value)
      const answer = await callApi(url, { token: cloudToken, body, timeout: 60_000 }, texts, this.send)
      const reached = JSON.stringify(readPosition(answer.position))
      if (reached && reached !== store.meta('cloud_position')) store.setMeta('cloud_position', reached)
      return answer
    }
  }

  /** Once per start and address. */
  private async reconcile(store: HubStore, url: string, call: ApiCall): Promise<void> {
    if (this.reconciledUrl === url && store.meta('cloud_url') === url) return
    await reconcileWithCloud(store, url, call)
    if (this.reconciledUrl !== url) this.server = {}
    this.reconciledUrl = url
  }

  private retryRefused(store: HubStore): void {
    if (this.retriedAt !== undefined && this.now() - this.retriedAt <= retryRefusedEvery) return
    this.retriedAt = this.now()
    retryRefused(store)
  }

  /** Returns whether any documents were downloaded. */
  private async download(store: HubStore, call: ApiCall): Promise<boolean> {
    let came = false
    const reported = uncheckedPositions(store)
    for await (const { col, docs, last } of fetchChanges(call, cloudCursors(store), this.server, this.now())) {
      if (col === revCursor) {
        saveCloudCursor(store, revCursor, last)
        await checkPositions(store, call, reported)
      } else if (applyCloudDocs(store, col, docs, last)) came ||= docs.length > 0
      else {
        // A change came in meanwhile and has to go up first.
        this.again = true
        break
      }
    }
    return came
  }
}

const refusedText = (store: HubStore) => {
  if (wasRefusedWith(store, serverUpdateNeeded)) return serverUpdateNeeded
  const count = refusedCount(store)
  return count > 0 ? `${count} change(s) internet server ne qabool nahi kiye` : null
}
