import type { SyncWrite } from '#core/sync/protocol.ts'
import type { HubStore } from './HubStore.ts'

/*
 * The batches that wait at the Main device for the internet server, in their order, and those that the server refused.
 */

interface WaitingBatch {
  seq: number
  op_key: string
  writes: string
  created_at: number
}

export function addToOutbox({ database, now }: HubStore, opKey: string, writes: SyncWrite[]): void {
  const sql = 'INSERT INTO outbox (op_key, writes, created_at) VALUES (?, ?, ?)'
  database.all(sql, opKey, JSON.stringify(writes), now())
}

export const outboxCount = ({ database }: HubStore): number =>
  database.all<{ n: number }>('SELECT count(*) AS n FROM outbox')[0].n

export const nextInOutbox = ({ database }: HubStore): WaitingBatch | undefined =>
  database.all<WaitingBatch>('SELECT seq, op_key, writes, created_at FROM outbox ORDER BY seq LIMIT 1')[0]

export function outboxDone({ database }: HubStore, seq: number): void {
  database.all('DELETE FROM outbox WHERE seq = ?', seq)
}

export const refusedCount = ({ database }: HubStore): number =>
  database.all<{ n: number }>('SELECT count(*) AS n FROM refused')[0].n

export const wasRefusedWith = ({ database }: HubStore, reason: string): boolean =>
  database.all('SELECT 1 FROM refused WHERE last_error = ? LIMIT 1', reason).length > 0

export const refusedWrites = ({ database }: HubStore): string[] =>
  database.all<{ writes: string }>('SELECT writes FROM refused').map((row) => row.writes)

/** Takes a batch that the server will not have out of the way of the others, without losing it. */
export function setAside(store: HubStore, seq: number, reason: string): void {
  store.tx(() => {
    store.database.all(
      `INSERT OR REPLACE INTO refused (seq, op_key, writes, created_at, last_error)
        SELECT seq, op_key, writes, created_at, ? FROM outbox WHERE seq = ?`,
      reason,
      seq,
    )
    outboxDone(store, seq)
  })
}

/** Puts the batches that were set aside back in their old place. */
export function retryRefused(store: HubStore): void {
  store.tx(() => {
    store.database.all(
      `INSERT INTO outbox (seq, op_key, writes, created_at, last_error)
        SELECT seq, op_key, writes, created_at, last_error FROM refused`,
    )
    store.database.all('DELETE FROM refused')
  })
}
