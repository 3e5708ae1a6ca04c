import { type Collection, collections, type Fields, isDocCollection } from '../../database/documents/collections.ts'
import { asMap, isMap } from '../../database/field.ts'
import { ApiError } from '../client/ApiError.ts'
import {
  type CollectionPage,
  type Cursors,
  type PulledDoc,
  pageSize,
  revCursor,
  type SyncRequest,
} from '../protocol.ts'

/** One request: with a body a POST, without one a GET. Fails with an `ApiError`. */
export type ApiCall = (action: string, request: { query?: Record<string, string>; body?: object }) => Promise<Fields>

/** What is remembered of one server while the program runs. Start with `{}`. */
export interface ServerState {
  lacksSync?: boolean
  checkedAt?: number
  /** the server is too old for some collections, so their changes cannot be pulled */
  lacksRecords?: boolean
}

/** Documents to store together with the cursor `last`. The closing page, of `revCursor`, carries only its cursor. */
export interface ChangePage {
  col: Collection | typeof revCursor
  docs: PulledDoc[]
  last: number
  /** up to which revision of the internet server these documents are known, when a Main device gave them */
  upstream?: number
  /** how far the server's clock is ahead of this device's */
  ahead?: number
}

const fullCheckEvery = 5 * 60_000

/**
 * Reads what is new at a server, page by page. A page comes only when everything in the collections before it has
 * come, so that the lines of a bill never arrive before their bill. The reader may stop after any page: the next call
 * goes on from the cursors it stored.
 */
export async function* fetchChanges(
  call: ApiCall,
  from: { rev: number; cursors: Cursors },
  serverState: ServerState,
  now: number,
): AsyncGenerator<ChangePage, void, void> {
  const cursors: Cursors = {}
  for (const col of collections) cursors[col] = from.cursors[col] ?? 0
  if (!serverState.lacksSync) {
    const due = serverState.checkedAt === undefined || now - serverState.checkedAt > fullCheckEvery
    if (due) serverState.checkedAt = now
    try {
      return yield* combined(call, due ? 0 : from.rev, cursors)
    } catch (error) {
      if (!(error instanceof ApiError && error.isUnknownAction && (error.code === 404 || error.code === 400)))
        throw error
      serverState.lacksSync = true
    }
  }
  serverState.lacksRecords = false
  yield* oneByOne(call, cursors, serverState)
}

/**
 * What a device without any data needs before it can sell: which shop this is, and the goods without their photos. All of
 * it comes again with the rest, so its pages leave the cursors where they are. A server that leaves nothing out is not
 * asked for the goods twice.
 */
export async function* fetchEssentials(call: ApiCall): AsyncGenerator<ChangePage, void, void> {
  for (const col of ['profile', 'products'] as const) {
    for (let [since, more] = [0, true]; more; ) {
      const body: SyncRequest = { rev: 0, cursors: { [col]: since }, limit: pageSize, withoutPhotos: true }
      const answer = await call('sync', { body })
      const page = readPages(answer.cols)[col]
      if (page) yield { col, docs: page.docs, last: 0 }
      if (answer.withoutPhotos !== true) return
      more = page?.more === true && page.last > since
      since = page?.last ?? since
    }
  }
}

async function* combined(call: ApiCall, knownRev: number, cursors: Cursors): AsyncGenerator<ChangePage, void, void> {
  let rev = knownRev
  let asked: readonly Collection[] = collections
  for (;;) {
    const body: SyncRequest = { rev, cursors: pick(cursors, asked), limit: pageSize }
    const answer = await call('sync', { body })
    const ahead = typeof answer.time === 'number' ? answer.time - Date.now() : undefined
    const pages = answer.changed === true ? readPages(answer.cols) : {}
    const unfinished = asked.find((col) => pages[col]?.more)
    const upTo = unfinished ? asked.slice(0, asked.indexOf(unfinished) + 1) : asked
    let progress = false
    for (const col of upTo) {
      const page = pages[col]
      if (!page || (page.docs.length === 0 && page.last <= cursors[col]!)) continue
      progress ||= page.last > cursors[col]!
      cursors[col] = Math.max(page.last, cursors[col]!)
      yield { col, docs: page.docs, last: cursors[col], upstream: page.upstream, ahead }
    }
    if (unfinished && !progress) throw new ApiError(502, 'bad_response', `The server stands still in ${unfinished}.`)
    if (!unfinished && asked.length === collections.length) {
      const overall = whole(answer.rev, -1)
      if (overall >= 0) yield { col: revCursor, docs: [], last: overall }
      return
    }
    // Until a long collection is finished, only it and the collections before it are requested.
    asked = unfinished ? upTo : collections
    rev = 0
  }
}

/** For servers without the combined action. */
async function* oneByOne(
  call: ApiCall,
  cursors: Cursors,
  serverState: ServerState,
): AsyncGenerator<ChangePage, void, void> {
  for (const col of collections) {
    try {
      for await (const page of pagesOf(call, col, cursors)) {
        // Bills made since the sales were read: their lines may already be in this page.
        if (col === 'sale_items') yield* pagesOf(call, 'sales', cursors)
        yield page
      }
    } catch (error) {
      if (!(isDocCollection(col) && error instanceof ApiError && !error.isTemporary)) throw error
      serverState.lacksRecords = true
      console.warn(`pull ${col} skipped: ${error.message}`)
    }
  }
}

async function* pagesOf(call: ApiCall, col: Collection, cursors: Cursors): AsyncGenerator<ChangePage, void, void> {
  for (;;) {
    const since = cursors[col]!
    const page = readPage(await call('pull', { query: { col, since: String(since), limit: String(pageSize) } }), since)
    if (page.docs.length === 0 && page.last <= since) return
    cursors[col] = Math.max(page.last, since)
    yield { col, docs: page.docs, last: cursors[col], upstream: page.upstream }
    if (!page.more || page.last <= since) return
  }
}

const pick = (cursors: Cursors, names: readonly Collection[]): Cursors =>
  Object.fromEntries(names.map((col) => [col, cursors[col]]))

const whole = (value: unknown, otherwise: number) =>
  typeof value === 'number' && Number.isFinite(value) ? Math.trunc(value) : otherwise

function readPages(cols: unknown): Partial<Record<string, CollectionPage>> {
  return Object.fromEntries(
    Object.entries(asMap(cols)).flatMap(([col, page]) => (isMap(page) ? [[col, readPage(page, 0)]] : [])),
  )
}

function readPage(page: Fields, since: number): CollectionPage {
  const docs = Array.isArray(page.docs) ? page.docs.filter((doc) => isMap(doc) && typeof doc.id === 'string') : []
  return {
    last: whole(page.last, since),
    more: page.more === true,
    upstream: typeof page.upstream === 'number' ? page.upstream : undefined,
    docs: docs.map((doc) => ({
      id: doc.id,
      rev: whole(doc.rev, 0),
      data: asMap(doc.data),
      marks: isMap(doc.marks) ? doc.marks : undefined,
    })),
  }
}
