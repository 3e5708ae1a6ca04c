import { asMap, parseMap } from '#core/database/field.ts'
import { type Position, type Recovery, readPosition } from '#core/sync/position.ts'
import type { HubStore } from './HubStore.ts'

/*
 * A store notes the time of each of its commits. One that is put back to an older copy counts the same revisions again,
 * but at other times: so a device's position tells whether the store still has what that device has seen.
 */

const day = 86_400_000
/** For so long after a store was put back, a device's figures can still take the place of the copy's. */
const logDays = 90
/** A device whose answer was lost sends its change again under the same key. After a year its login has ended. */
const keyDays = 400

/** Ends a commit or a download that reached this revision. */
export function advanceTo(store: HubStore, rev: number): void {
  if (rev === store.rev) return
  const before = lastCommit(store).at
  const at = Math.max(store.now(), before + 1)
  if (Math.floor(at / day) > Math.floor(before / day)) {
    pruneWriteLog(store, at - logDays * day)
    store.database.all('DELETE FROM applied_ops WHERE at < ?', at - keyDays * day)
  }
  store.database.all('INSERT INTO history (rev, at) VALUES (?, ?)', rev, at)
  store.setMeta('rev', rev)
}

/** The history itself stays: a backup or a device of any age must still be told whether its position was lost. */
function pruneWriteLog(store: HubStore, upTo: number): void {
  const sql = 'SELECT rev FROM history WHERE at <= ? ORDER BY rev DESC LIMIT 1'
  const rev = store.database.all<{ rev: number }>(sql, upTo)[0]?.rev ?? 0
  if (rev <= logPrunedTo(store)) return
  store.database.all('DELETE FROM write_log WHERE rev <= ?', rev)
  store.setMeta('log_pruned_to', rev)
}

const logPrunedTo = (store: HubStore) => Number(store.meta('log_pruned_to') ?? 0)

export const lastCommit = ({ database }: HubStore) =>
  database.all<{ rev: number; at: number }>('SELECT rev, at FROM history ORDER BY rev DESC LIMIT 1')[0]

export const positionOf = (store: HubStore): Position => ({
  store: store.hubId,
  ...lastCommit(store),
  countsAs: store.countsAs,
  ...(store.isOwn && { isOwn: true }),
  upstream: store.meta('cloud_is_own') === '1' ? undefined : cloudPositions(store),
})

/** How far a Main device has come with the internet server. Undefined until it has downloaded everything once. */
export function cloudPositions(store: HubStore): Recovery | undefined {
  const seen = readPosition(parseMap(store.meta('cloud_seen') ?? '{}'))
  const last = readPosition(parseMap(store.meta('cloud_position') ?? '{}'))
  return seen && last && { seen, last }
}

/** Whether this store was once at that position and has since been put back to before it. */
export const wasLost = (store: HubStore, { store: id, rev, at }: Position): boolean =>
  id === store.hubId && store.database.all('SELECT 1 FROM history WHERE rev = ? AND at = ?', rev, at).length === 0

/** The last revision up to this position that the store still has: after a loss, the copy's. */
const revOfCopy = ({ database }: HubStore, { rev, at }: Position): number =>
  database.all<{ rev: number }>(
    'SELECT rev FROM history WHERE rev <= ? AND at <= ? ORDER BY rev DESC LIMIT 1',
    rev,
    at,
  )[0]?.rev ?? 0

/**
 * After the store was put back to an older copy, decides whether a device's data takes the place of what is here: the device must
 * have read all that the copy holds, and no device that had seen more may have come before it. If so, it answers the copy's
 * revision; what was written since is laid over the device's data.
 */
export function acceptRecovery(store: HubStore, recovery: unknown): number | undefined {
  const seen = readPosition(asMap(recovery).seen)
  const last = readPosition(asMap(recovery).last)
  if (!seen || !last || seen.store !== last.store || !wasLost(store, last)) return undefined
  const rev = revOfCopy(store, last)
  // Without all the writes since, the device's data would undo some of them.
  if (rev < logPrunedTo(store) || seen.rev < rev) return undefined
  const [bestSeen = 0, bestLast = 0]: number[] = JSON.parse(store.meta('best_recovery') ?? '[]')
  if ((seen.at - bestSeen || last.at - bestLast) < 0) return undefined
  store.setMeta('best_recovery', JSON.stringify([seen.at, last.at]))
  return rev
}
