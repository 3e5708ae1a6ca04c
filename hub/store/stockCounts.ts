import type { Fields } from '#core/database/documents/collections.ts'
import { longestAway } from '#core/database/documents/countedSums.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { checkStoredBytes } from '../api/requestLimits.ts'
import type { HubStore } from './HubStore.ts'
import type { DeviceChange } from './writers.ts'

/*
 * Whoever counts a shelf counts what lies there at that moment. So the stock is what was counted and what was moved since,
 * in whatever order it arrives here: what others had moved before was counted with the rest. Of two counts the later holds.
 */

interface LastCount extends DeviceChange {
  at: number
}

const lastCount = ({ database }: HubStore, id: string): LastCount | undefined =>
  database.all<LastCount & object>('SELECT at, device, number FROM stock_counts WHERE id = ?', id)[0]

/**
 * When a change was made, by this store's clock. Nobody knows it of a device that does not say how long ago it was, or whose
 * clock was put right by years since.
 */
export const madeAt = ({ now }: HubStore, { age = 0 }: SyncWrite): number =>
  now() - (age > 0 && age < longestAway ? age : 0)

export const minute = 60_000

/** A device's clock may be hours off. Who compares the times of two changes needs them by one clock. */
export function inOwnTime(store: HubStore, write: SyncWrite): SyncWrite {
  const { age, set } = write
  const at = madeAt(store, write)
  const isOff = typeof set?.updatedAt === 'number' && Math.abs(set.updatedAt - at) > minute
  return age !== undefined && isOff ? { ...write, set: { ...set, updatedAt: at } } : write
}

/** What a write adds to a stock, after all counts and moves that have arrived here. */
export function withCounts(store: HubStore, write: SyncWrite, stored: Fields = {}, change?: DeviceChange): SyncWrite {
  const { col, id, inc, counted } = write
  if (col !== 'products' || !change || !inc?.stockQuantity) return write
  const { database } = store
  const { device, number } = change
  const at = madeAt(store, write)
  const last = lastCount(store, id)
  // A count that is still to come was made before this computer's clock was set back, or lost its years.
  const isPast = last && last.at <= store.now()
  const isBefore = last && (last.device === device ? number < last.number : isPast && at < last.at)
  if (counted === undefined) {
    const { stockQuantity, corrected = 0, ...others } = inc
    if (isBefore) return { ...write, inc: { ...others, corrected: corrected - stockQuantity } }
    // A count from before this may still be on its way.
    database.all('DELETE FROM shelf_moves WHERE id = ? AND at < ?', id, at - longestAway)
    const sql = 'INSERT INTO shelf_moves (id, at, device, number, pieces) VALUES (?, ?, ?, ?, ?)'
    database.all(sql, id, at, device, number, stockQuantity)
    return write
  }
  if (isBefore) return { ...write, inc: {} }
  database.all('REPLACE INTO stock_counts (id, at, device, number) VALUES (?, ?, ?, ?)', id, at, device, number)
  const known = typeof stored.stockQuantity === 'number' ? stored.stockQuantity : 0
  const difference = roundTo3Decimals(counted + movedSince(store, id, { at, device, number }) - known)
  return { ...write, inc: { stockQuantity: difference, corrected: difference } }
}

/** What was moved after a count. Of its own device, whose changes may come by two ways, the numbers tell. */
function movedSince({ database, now }: HubStore, id: string, { at, device, number }: LastCount): number {
  const sql = `SELECT total(pieces) AS moved FROM shelf_moves
    WHERE id = ? AND at <= ? AND iif(device = ?, number > ?, at > ?)`
  return database.all<{ moved: number }>(sql, id, now(), device, number, at)[0].moved
}

const bytesOfMove = 100

/** A count reads the moves of its product. Refused before that where a small request would read too many. */
export function checkCounts({ database }: HubStore, batch: readonly SyncWrite[]): void {
  const counts = batch.filter(({ counted }) => counted !== undefined)
  const sql = 'SELECT count(*) AS moves FROM shelf_moves WHERE id = ?'
  const reads = [...Map.groupBy(counts, ({ id }) => id)].map(
    ([id, same]) => same.length * database.all<{ moves: number }>(sql, id)[0].moves,
  )
  checkStoredBytes(bytesOfMove * sumOf(reads, (moves) => moves))
}
