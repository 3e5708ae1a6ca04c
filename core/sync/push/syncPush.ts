import { parseMap } from '../../database/field.ts'
import { type OutboxEntry, type OutboxStatus, outbox } from '../../database/outbox.ts'
import type { Tx } from '../../database/Tx.ts'
import { outboxKey, type SyncWrite } from '../protocol.ts'
import { type BlockedDocs, isBlocked } from './blockedDocs.ts'
import { deviceOf, noteTaken, seriesOf, type Taken, withSeen, withSeries } from './ownMarks.ts'
import { toWrites } from './toWrites.ts'

/** What the sync status tells of the changes that wait to be sent. */
interface OutboxFigures {
  pending: number
  /** of them, refused by the target */
  failed: number
  lastFailure: string
}

export function outboxFigures(tx: Tx): OutboxFigures {
  const [counts] = tx.query<{ pending: number; failed: number }>(
    "SELECT count(*) AS pending, count(*) FILTER (WHERE status = 'FAILED') AS failed FROM pending_sync",
  )
  const last = counts.failed
    ? tx.query("SELECT lastError FROM pending_sync WHERE status = 'FAILED' ORDER BY id DESC LIMIT 1")[0]
    : undefined
  return { ...counts, lastFailure: String(last?.lastError ?? '') }
}

/** Before a push: what was under way when the page closed, and what an older server did not take, goes out again. */
export function readyOutbox(tx: Tx): void {
  tx.query("UPDATE pending_sync SET status = 'NEW' WHERE status IN ('IN_FLIGHT', 'HOLD')")
}

interface NextChange {
  row: number
  writes: SyncWrite[]
  /** none: the change has to wait, or there was nothing to send */
  opKey?: string
}

/** Takes the next change after a row and marks it as being sent, unless it has to wait for one that was refused. */
export function nextToSend(
  tx: Tx,
  after: number,
  blocked: BlockedDocs,
  heldCollections: readonly string[],
  syncUser = '',
): NextChange | undefined {
  const found = tx.query(
    `SELECT * FROM pending_sync AS row WHERE id > ? AND status IN ('NEW', 'FAILED')
      AND (once = '' OR id = (SELECT min(id) FROM pending_sync WHERE once = row.once)) ORDER BY id LIMIT 1`,
    after,
  )[0]
  if (!found) return undefined
  const row = outbox.read(found)
  const rows = rowsOfPress(tx, row)
  const waiting = { row: row.id, writes: [] as SyncWrite[] }
  if (rows.some(({ entityType }) => heldCollections.includes(entityType))) {
    endSending(tx, row.id, 'HOLD')
    return waiting
  }
  try {
    waiting.writes = rows.flatMap((one) => {
      const { at = one.createdAt } = parseMap(one.payload || '{}')
      return toWrites(tx, one).map((write) => ({ ...write, age: Math.max(0, tx.now - Number(at)) }))
    })
  } catch (error) {
    endSending(tx, row.id, 'FAILED', String(error))
    return waiting
  }
  if (waiting.writes.length === 0) endSending(tx, row.id, 'SENT')
  if (waiting.writes.length === 0 || isBlocked(blocked, waiting.writes)) return waiting
  const series = row.attempts > 0 ? row.series : seriesOf(tx, syncUser, row.id)
  const sent = { ...row, series }
  waiting.writes = waiting.writes.map((write) => withSeries(tx, withSeen(tx, write), sent))
  for (const { id, attempts } of rows)
    tx.update(outbox, id, { status: 'IN_FLIGHT', attempts: attempts + 1, lastError: '', series })
  // A change that came with a backup keeps the key it had on the device that made it.
  const opKey = outboxKey(deviceOf(tx, row), row.id, row.createdAt)
  if (!row.once) return { ...waiting, opKey }
  return {
    ...waiting,
    writes: waiting.writes.map((write) => ({ ...write, by: opKey, deed: row.deed })),
    opKey: row.once,
  }
}

/** What counts once or not at all is sent together. */
const rowsOfPress = (tx: Tx, row: OutboxEntry): OutboxEntry[] => (row.once ? tx.list(outbox, 'once', row.once) : [row])

export function endSending(tx: Tx, row: number, outcome: 'SENT' | OutboxStatus, lastError = '', taken?: Taken): void {
  const entry = tx.get(outbox, row)
  const rows = entry ? rowsOfPress(tx, entry) : []
  if (entry && taken) {
    const writes = rows.flatMap((one) => toWrites(tx, one))
    noteTaken(tx, writes, entry, taken)
  }
  for (const { id } of rows) {
    if (outcome === 'SENT') tx.remove(outbox, id)
    else tx.update(outbox, id, { status: outcome, lastError })
  }
}
