/*
 * Runs a `CloudForwarder` between two stores in memory, one as the shop's hub and one as the
 * internet server, and compares what both hold after its passes. Requests go through `serve`,
 * which notes the action and lets `obstacle` refuse it or lose its answer. The forwarder reads the
 * hub, the settings and the clock through functions, so a test can replace these variables between
 * two passes. `beforeEach` sets them anew, and most tests then call `runOnce` directly instead of
 * waiting for timers.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { Collection, Fields } from '#core/database/documents/collections.ts'
import { Signal } from '#core/shop/Signal.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { fetchFrom } from '../api/testServer.ts'
import { waitForChange } from '../api/waitForChange.ts'
import { pullJson } from '../store/changesJson.ts'
import { commit } from '../store/commit.ts'
import { HubStore } from '../store/HubStore.ts'
import { CloudForwarder, type CloudSettings } from './CloudForwarder.ts'

let now: number
let hub: HubStore
let cloud: HubStore
let settings: CloudSettings
let forwarder: CloudForwarder
let changes: number
let asked: string[]
/** Answers in place of the server, or lets the request through. */
let obstacle: (action: string, body: Fields, col: string | null) => ApiError | 'answer lost' | undefined

/**
 * Wraps the current `cloud` anew for each request, so a test can put another store in its place.
 * Refused requests are noted in `asked` too, but never reach the store.
 */
async function serve(input: string | URL | Request, init?: RequestInit): Promise<Response> {
  const query = new URL(String(input)).searchParams
  asked.push(query.get('action')!)
  const trouble = obstacle(query.get('action')!, init?.body ? JSON.parse(String(init.body)) : {}, query.get('col'))
  if (trouble instanceof ApiError)
    return Response.json({ ok: false, error: trouble.error, message: trouble.message }, { status: trouble.code })
  const answer = await fetchFrom(cloud)(input, init)
  // The server has already done the work by now. Only the answer is lost, with the error that
  // `fetch` gives when the network fails, so the forwarder cannot tell whether its changes
  // arrived.
  if (trouble === 'answer lost') throw new TypeError('fetch failed')
  return answer
}

const put = (col: Collection, id: string, set: Fields): SyncWrite => ({ col, id, set })
/**
 * Adds to the stock instead of setting it, so a change that is applied twice or dropped shows up
 * in the sum.
 */
const stock = (amount: number): SyncWrite => ({ col: 'products', id: 'p', inc: { stockQuantity: amount } })
const docs = (store: HubStore, col: Collection = 'products') =>
  Object.fromEntries(
    JSON.parse(pullJson(store, col, 0)).docs.map((doc: { id: string; data: Fields }) => [doc.id, doc.data]),
  )

/**
 * A second call acts like a restart of the program: the store keeps its data, while what the
 * forwarder had only in its own fields is gone.
 */
const startForwarder = () =>
  new CloudForwarder(
    { store: () => hub, settings: () => settings, changed: () => void changes++ },
    { send: serve, now: () => now },
  )

beforeEach(() => {
  now = 1_000_000
  hub = new HubStore(':memory:', { now: () => now })
  cloud = new HubStore(':memory:', { forwards: false })
  settings = { cloudUrl: 'http://cloud.test/api/?shop=1', cloudToken: 'token', hasCloudLogin: true }
  changes = 0
  asked = []
  obstacle = () => undefined
  forwarder = startForwarder()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

test('changes of the shop go up once and those of elsewhere come down', async () => {
  commit(cloud, [put('products', 'p', { name: 'Chai', stockQuantity: 100 })])
  await forwarder.runOnce()
  commit(hub, [stock(-2)], 'op:1')
  commit(cloud, [stock(-3), put('customers', 'c', { name: 'Ali' })])
  // The commit reaches the server but looks failed, so the change stays in the outbox and goes up
  // again in the next pass. With 100 - 2 - 3 = 95 on both sides it has counted once; twice would
  // give 93.
  obstacle = (action) => (action === 'commit' ? 'answer lost' : undefined)
  await forwarder.runOnce()
  expect(forwarder.status).toMatchObject({
    online: false,
    waiting: 1,
    error: 'Internet nahi - changes Main device par mehfooz hain',
  })
  obstacle = () => undefined
  await forwarder.runOnce()
  expect(forwarder.status).toEqual({ online: true, waiting: 0, lastOkAt: now, error: null })
  for (const store of [hub, cloud]) expect(docs(store).p).toEqual({ name: 'Chai', stockQuantity: 95 })
  expect(docs(hub, 'customers')).toEqual({ c: { name: 'Ali' } })
  // One call for each pass that brought documents: the first and the third. The second failed
  // during the upload, before its download.
  expect(changes).toBe(2)
  asked = []
  await forwarder.runOnce()
  expect([asked, changes]).toEqual([['sync'], 2])
})

test('a batch that a web server on the way finds too large goes up in parts, each once', async () => {
  // Gets the reconciling with the server out of the way, which is done once per start and address,
  // so that the sale below goes up as an ordinary batch.
  await forwarder.runOnce()
  const sold = ['a', 'b', 'c', 'd', 'e']
  commit(
    hub,
    sold.map((id) => ({ col: 'products', id, inc: { stockQuantity: -1 } })),
    'op:1',
  )
  let losses = 1
  obstacle = (action, { writes }) => {
    if (action !== 'commit') return undefined
    if ((writes as SyncWrite[]).length > 2) return new ApiError(413, 'bad_response', '')
    // Loses one answer, to a part that begins with `d`. That part has been applied and is sent
    // again, yet `d` must end at -1 like the others.
    return (writes as SyncWrite[])[0].id === 'd' && losses-- > 0 ? 'answer lost' : undefined
  }
  await forwarder.runOnce()
  await forwarder.runOnce()
  expect(forwarder.status).toMatchObject({ online: true, waiting: 0, error: null })
  expect(docs(cloud)).toEqual(Object.fromEntries(sold.map((id) => [id, { stockQuantity: -1 }])))
})

test('what another place has changed comes down at once', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // Separate from the `cloud` store, whose commits do not touch it. The test therefore raises the
  // counter and emits the signal itself.
  const news = { changeCounter: 1, changes: new Signal() }
  const send: typeof fetch = async (input, init) => {
    if (!String(input).endsWith('action=wait')) return serve(input, init)
    return Response.json(await waitForChange(news, JSON.parse(String(init?.body)).seen, 25_000))
  }
  forwarder = new CloudForwarder({ store: () => hub, settings: () => settings, changed: () => {} }, { send })
  forwarder.start()
  // Enough for the first pass, 300 ms after the start, and for the watcher to begin waiting. The
  // next pass by the timer is due only at 20 seconds, so what arrives within the 10 ms below was
  // brought by the signal.
  await vi.advanceTimersByTimeAsync(6_000)
  commit(cloud, [put('customers', 'c', { name: 'Ali' })])
  news.changeCounter++
  news.changes.emit()
  await vi.advanceTimersByTimeAsync(10)
  expect(docs(hub, 'customers')).toEqual({ c: { name: 'Ali' } })
  forwarder.stop()
})

test('a sale made during the download is not undone by it', async () => {
  commit(cloud, [put('products', 'p', { stockQuantity: 10 })])
  await forwarder.runOnce()
  commit(cloud, [stock(-1)])
  let sold = false
  obstacle = (action) => {
    // The upload of this pass is over when the download asks, so the sale slips in between. The
    // download then has to stop and let another round send the sale first: 10 - 1 - 1 = 8 on both
    // sides. The flag keeps later rounds from selling again.
    if (action === 'sync' && !sold) {
      sold = true
      commit(hub, [stock(-1)], 'op:1')
    }
    return undefined
  }
  await forwarder.runOnce()
  expect([docs(hub).p, docs(cloud).p]).toEqual([{ stockQuantity: 8 }, { stockQuantity: 8 }])
})

test('a batch refused for good does not hold up the others and is not lost', async () => {
  await forwarder.runOnce()
  obstacle = (_, { opKey }) => (opKey === 'op:1' ? new ApiError(403, 'expired', 'Account khatam') : undefined)
  commit(hub, [put('products', 'a', { n: 1 })], 'op:1')
  commit(hub, [put('products', 'b', { n: 1 })], 'op:2')
  await forwarder.runOnce()
  expect(Object.keys(docs(cloud))).toEqual(['b'])
  // A refused batch no longer counts as waiting and leaves the forwarder online. The error text is
  // what still tells of it.
  expect(forwarder.status).toMatchObject({ online: true, waiting: 0, error: expect.stringContaining('1 change') })
  obstacle = () => undefined
  // Refused batches are tried again only when more than five minutes have passed since the last
  // try, so the clock moves on by six.
  now += 6 * 60_000
  await forwarder.runOnce()
  expect(Object.keys(docs(cloud))).toEqual(['b', 'a'])
  expect(forwarder.status.error).toBeNull()
})

test('restaurant records wait for a newer server, and hold up nothing else', async () => {
  await forwarder.runOnce()
  const writes = (body: Fields) => (body.writes ?? []) as SyncWrite[]
  // Acts like a server that does not know `qd_ord`, whether it is asked for that collection or
  // sent a write to it. Requests without writes count as having none.
  obstacle = (_, body, pulled) =>
    pulled === 'qd_ord' || writes(body).some(({ col }) => col === 'qd_ord')
      ? new ApiError(400, 'bad_request', 'Unknown collection.')
      : undefined
  commit(hub, [put('qd_ord', 'o', {})], 'op:1')
  commit(hub, [put('products', 'p', {})], 'op:2')
  await forwarder.runOnce()
  expect(forwarder.status).toMatchObject({
    online: true,
    error: 'Server update chahiye (naye hosting files upload karein)',
  })
  expect(Object.keys(docs(cloud))).toEqual(['p'])
  obstacle = () => undefined
  now += 6 * 60_000
  await forwarder.runOnce()
  expect([Object.keys(docs(cloud, 'qd_ord')), forwarder.status.error]).toEqual([['o'], null])
})

test('without an e-mail login nothing leaves the shop', async () => {
  settings = { ...settings, hasCloudLogin: false }
  commit(hub, [stock(1)], 'op:1')
  await forwarder.runOnce()
  // The token is set, yet no request may be made: the missing login ends the pass before the first
  // call, and the change stays in the outbox.
  expect(asked).toEqual([])
  expect(forwarder.status).toMatchObject({
    online: false,
    waiting: 1,
    error: expect.stringContaining('email se login'),
  })
})

test('a first upload leaves alone what the server has', async () => {
  commit(cloud, [put('products', 'p', { name: 'Chai', stockQuantity: 80 })])
  commit(hub, [put('products', 'p', { name: 'Chai', stockQuantity: 100 }), put('products', 'q', { n: 1 })], 'all:x:1:0')
  await forwarder.runOnce()
  // Both sides know `p`, with 100 in the hub and 80 on the server. The 80 has to win in both
  // stores, while `q`, which only the hub has, goes up.
  for (const store of [hub, cloud]) expect(docs(store)).toEqual({ p: { name: 'Chai', stockQuantity: 80 }, q: { n: 1 } })
})

test('a first upload brings the server what a counter sold that only a lost server had', async () => {
  // Says that -5 of the stock came from `device/1`. The server's 80 does not contain it, so both
  // sides must end at 80 - 5 = 75, not at 80 and not at 70.
  const marks = { totals: { 'device/1': [1, { stockQuantity: -5 }] } } as const
  commit(cloud, [put('products', 'p', { name: 'Chai', stockQuantity: 80 })])
  commit(hub, [{ ...put('products', 'p', { name: 'Chai', stockQuantity: 75 }), marks }], 'all:x:1:0')
  await forwarder.runOnce()
  for (const store of [hub, cloud]) expect(docs(store).p.stockQuantity).toBe(75)
})

test.each(['at a new address', 'that lost its data'])(
  'an empty server %s gets the whole shop as it stands',
  async (which) => {
    commit(hub, [put('products', 'p', { name: 'Chai', stockQuantity: 100 })], 'op:1')
    await forwarder.runOnce()
    // The first batch went up to the old server, so only this -2 is still in the outbox. The new
    // server would get neither name nor the 100 from it, which is why the whole document has to go
    // up: 100 - 2 = 98.
    commit(hub, [stock(-2)], 'op:2')
    cloud = new HubStore(':memory:', { forwards: false })
    if (which === 'at a new address') settings = { ...settings, cloudUrl: 'http://new.test/api/' }
    else forwarder = startForwarder()
    await forwarder.runOnce()
    for (const store of [hub, cloud]) expect(docs(store)).toEqual({ p: { name: 'Chai', stockQuantity: 98 } })
  },
)

test('a server without the combined action is read by collection, past those it does not know', async () => {
  commit(cloud, [put('products', 'p', {}), put('md_cfg', 'm', {})])
  // Knows no `sync`, so the forwarder has to ask for one collection after another. The refusal of
  // `ep_tx` must not end the download, and the documents of the other two still arrive.
  obstacle = (action, _, col) => {
    if (action === 'sync') return new ApiError(404, 'unknown_action', 'Unknown action.')
    return col === 'ep_tx' ? new ApiError(400, 'bad_request', 'Unknown collection.') : undefined
  }
  await forwarder.runOnce()
  expect([Object.keys(docs(hub)), Object.keys(docs(hub, 'md_cfg'))]).toEqual([['p'], ['m']])
})
