import { asMap, parseMap } from '../core/database/field.ts'
import { type Position, type Recovery, readPosition } from '../core/sync/position.ts'
import type { HubStore } from './HubStore.ts'

/*
 * A store notes the time of each of its commits. One that is put back to an older copy counts the same revisions again,
 * but at other times: so a device's position tells whether the store still has what that device has seen.
 */

/** Ends a commit or a download that reached this revision. */
export function advanceTo(store: HubStore, rev: number): void {
  if (rev === store.rev) return
  const at = Math.max(store.now(), lastCommit(store).at + 1)
  store.database.all('INSERT INTO history (rev, at) VALUES (?, ?)', rev, at)
  store.setMeta('rev', rev)
}

const lastCommit = ({ database }: HubStore) =>
  database.all<{ rev: number; at: number }>('SELECT rev, at FROM history ORDER BY rev DESC LIMIT 1')[0]

export function positionOf(store: HubStore): Position {
  return { store: store.hubId, ...lastCommit(store), upstream: cloudPositions(store) }
}

/** How far a Main device has come with the internet server. Undefined until it has downloaded everything once. */
export function cloudPositions(store: HubStore): Recovery | undefined {
  const seen = readPosition(parseMap(store.meta('cloud_seen') ?? '{}'))
  const last = readPosition(parseMap(store.meta('cloud_position') ?? '{}'))
  return seen && last && { seen, last }
}

/** Whether this store was once at that position and has since been put back to before it. */
export const wasLost = (store: HubStore, { store: id, rev, at }: Position): boolean =>
  id === store.hubId && store.database.all('SELECT 1 FROM history WHERE rev = ? AND at = ?', rev, at).length === 0

/** The revision of the copy that the store was put back to. */
const revOfCopy = ({ database }: HubStore, lost: Position): number =>
  database.all<{ rev: number }>(
    'SELECT rev FROM history WHERE rev < ? AND at <= ? ORDER BY rev DESC LIMIT 1',
    lost.rev,
    lost.at,
  )[0]?.rev ?? 0

/**
 * Decides whether a device's data takes the place of the copy's: it must have read all that the copy holds, and no device
 * that had seen more may have come before it. Returns the copy's revision if so.
 */
export function acceptRecovery(store: HubStore, recovery: unknown): number | undefined {
  const seen = readPosition(asMap(recovery).seen)
  const last = readPosition(asMap(recovery).last)
  if (!seen || !last || seen.store !== last.store || !wasLost(store, last)) return undefined
  const copyRev = revOfCopy(store, last)
  const [bestSeen = 0, bestLast = 0]: number[] = JSON.parse(store.meta('best_recovery') ?? '[]')
  if (seen.rev < copyRev || (seen.at - bestSeen || last.at - bestLast) < 0) return undefined
  store.setMeta('best_recovery', JSON.stringify([seen.at, last.at]))
  return copyRev
}
