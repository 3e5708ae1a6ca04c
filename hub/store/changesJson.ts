import { type Collection, collections, isCollection } from '#core/database/documents/collections.ts'
import { asMap } from '#core/database/field.ts'
import { maxBatchBytes, pageSize } from '#core/sync/protocol.ts'
import { cloudCursor } from './cloudCursors.ts'
import type { HubStore } from './HubStore.ts'
import { positionOf } from './history.ts'
import { damageOf } from './openOrBeginAnew.ts'
import { badRequest } from './validateWrites.ts'
import { leavesOutPhotos, ofLightData } from './withoutPhotos.ts'

/*
 * Answers are put together from the stored texts as they are: a shop's first sync carries hundreds of thousands of
 * documents, and nothing here needs to know what is in them.
 */

const maxPage = 2000
const maxAnswerDocs = 3000

const whole = (value: unknown) => Math.max(0, Math.trunc(Number(value)) || 0)
const pageLimit = (value: unknown) => Math.min(Math.max(Math.trunc(Number(value)) || pageSize, 1), maxPage)

interface Page {
  last: number
  more: boolean
  docs: string[]
  bytes: number
}

const asStored = (expression: string) => expression

/** The documents of one collection changed after `since`, as many as fit. The first of an answer may have any size. */
function readPage(
  { database }: HubStore,
  col: Collection,
  since: number,
  limit: number,
  maxBytes: number,
  of = asStored,
): Page {
  const sizes = database.all<{ rev: number; size: number }>(
    `SELECT rev, ${of('octet_length(data)')} + octet_length(marks) AS size FROM docs WHERE col = ? AND rev > ? ORDER BY rev LIMIT ?`,
    col,
    since,
    limit + 1,
  )
  let count = 0
  let bytes = 0
  const fits = (size: number) => bytes + size <= maxBytes || (count === 0 && maxBytes === maxBatchBytes)
  while (count < Math.min(sizes.length, limit) && fits(sizes[count].size)) bytes += sizes[count++].size
  const last = count > 0 ? sizes[count - 1].rev : since
  const rows = database.all<{ id: string; rev: number; data: string; isWhole: number; marks: string }>(
    `SELECT id, rev, ${of('data')} AS data, ${of('json_valid(data)')} AS isWhole, iif(json_valid(marks), marks, '') AS marks
      FROM docs WHERE col = ? AND rev > ? AND rev <= ? ORDER BY rev`,
    col,
    since,
    last,
  )
  // one broken text would make every answer with it unreadable
  const broken = rows.find((row) => !row.isWhole)
  if (broken) throw damageOf(`${col}/${broken.id}`)
  const docs = rows.map(({ id, rev, data, marks }) => {
    const beside = marks && `,"marks":${marks}`
    return `{"id":${JSON.stringify(id)},"rev":${rev},"data":${data}${beside}}`
  })
  return { last, more: sizes.length > count, docs, bytes }
}

/** A Main device also says how far it has read the collection of the internet server. */
function pageText(store: HubStore, col: Collection, { last, more, docs }: Page): string {
  const upstream = store.forwards ? `,"upstream":${cloudCursor(store, col)}` : ''
  return `"last":${last},"more":${more},"docs":[${docs.join(',')}]${upstream}`
}

/** What is new in one collection. */
export function pullJson(store: HubStore, col: unknown, since: unknown, limit?: unknown): string {
  if (!isCollection(col)) throw badRequest('Unknown collection.')
  const page = readPage(store, col, whole(since), pageLimit(limit), maxBatchBytes)
  return `{"ok":true,"col":"${col}",${pageText(store, col, page)}}`
}

/** What is new in all the collections that `cursors` names, for a device that last saw the revision `known`. */
export function syncJson(
  store: HubStore,
  known: unknown,
  cursors: unknown,
  limit?: unknown,
  mayLackPhotos = false,
): string {
  const { name, rev } = store
  const head = `"ok":true,"store":"${name}","position":${JSON.stringify(positionOf(store))},"rev":${rev},"time":${store.now()}`
  if (whole(known) > 0 && whole(known) === rev) return `{${head},"changed":false}`
  const since = asMap(cursors)
  const withoutPhotos = mayLackPhotos && leavesOutPhotos(store)
  let docsLeft = maxAnswerDocs
  let bytesLeft = maxBatchBytes
  let anyMore = false
  const cols: string[] = []
  for (const col of collections) {
    const cursor = whole(since[col])
    if (!Object.hasOwn(since, col) || cursor >= rev) continue
    const isFull = docsLeft <= 0 || bytesLeft <= 0
    const page = isFull
      ? { last: cursor, more: true, docs: [], bytes: 0 }
      : readPage(
          store,
          col,
          cursor,
          Math.min(pageLimit(limit), docsLeft),
          bytesLeft,
          withoutPhotos && col === 'products' ? ofLightData : asStored,
        )
    if (page.docs.length === 0 && !page.more) continue
    docsLeft -= page.docs.length
    bytesLeft -= page.bytes
    anyMore ||= page.more
    cols.push(`"${col}":{${pageText(store, col, page)}}`)
  }
  const note = withoutPhotos ? '"withoutPhotos":true,' : ''
  return `{${head},"changed":true,${note}"more":${anyMore},"cols":{${cols.join(',')}}}`
}
