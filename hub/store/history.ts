import type { Position } from '#core/sync/position.ts'
import type { HubStore } from './HubStore.ts'

/*
 * A store notes the time of each of its commits. One that is put back to an older copy counts the same revisions again,
 * but at other times: so a device's position tells whether the store still has what that device has seen.
 */

const day = 86_400_000
/** A device whose answer was lost sends its change again under the same key. After a year its login has ended. */
const keyDays = 400

/**
 * Ends a commit or a download that reached this revision. The history itself stays: a backup or a device of any age must still
 * be told whether its position was lost.
 */
export function advanceTo(store: HubStore, rev: number): void {
  if (rev === store.rev) return
  const before = lastCommit(store).at
  const at = Math.max(store.now(), before + 1)
  if (Math.floor(at / day) > Math.floor(before / day))
    store.database.all('DELETE FROM applied_ops WHERE at < ?', at - keyDays * day)
  store.database.all('INSERT INTO history (rev, at) VALUES (?, ?)', rev, at)
  store.setMeta('rev', rev)
}

export const lastCommit = ({ database }: HubStore) =>
  database.all<{ rev: number; at: number }>('SELECT rev, at FROM history ORDER BY rev DESC LIMIT 1')[0]

export const positionOf = (store: HubStore): Position => ({ store: store.hubId, ...lastCommit(store) })

/** Whether this store was never at that position: it was put back to before it, or has taken another one's place. */
export const wasLost = ({ database }: HubStore, { rev, at }: Position): boolean =>
  database.all('SELECT 1 FROM history WHERE rev = ? AND at = ?', rev, at).length === 0
