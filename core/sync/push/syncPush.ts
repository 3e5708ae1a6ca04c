import { parseMap } from '../../database/field.ts'
import { type OutboxStatus, outbox } from '../../database/outbox.ts'
import type { Tx } from '../../database/Tx.ts'
import { outboxKey, type SyncWrite } from '../protocol.ts'
import { installId } from '../syncKeys.ts'
import { type BlockedDocs, isBlocked } from './blockedDocs.ts'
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
): NextChange | undefined {
  const found = tx.query(
    "SELECT * FROM pending_sync WHERE id > ? AND status IN ('NEW', 'FAILED') ORDER BY id LIMIT 1",
    after,
  )[0]
  if (!found) return undefined
  const row = outbox.read(found)
  const waiting = { row: row.id, writes: [] as SyncWrite[] }
  if (heldCollections.includes(row.entityType)) {
    tx.update(outbox, row.id, { status: 'HOLD' })
    return waiting
  }
  try {
    waiting.writes = toWrites(tx, row)
  } catch (error) {
    tx.update(outbox, row.id, { status: 'FAILED', lastError: String(error) })
    return waiting
  }
  if (waiting.writes.length === 0) tx.remove(outbox, row.id)
  if (waiting.writes.length === 0 || isBlocked(blocked, waiting.writes)) return waiting
  tx.update(outbox, row.id, { status: 'IN_FLIGHT', attempts: row.attempts + 1, lastError: '' })
  // A change that came with a backup keeps the key it had on the device that made it.
  const { origin = installId(tx) } = parseMap(row.payload || '{}')
  return { ...waiting, opKey: outboxKey(String(origin), row.id, row.createdAt) }
}

export function endSending(tx: Tx, row: number, outcome: 'SENT' | OutboxStatus, lastError = ''): void {
  const entry = tx.get(outbox, row)
  if (!entry) return
  if (outcome === 'SENT') tx.remove(outbox, row)
  else tx.update(outbox, row, { status: outcome, lastError })
}
