import type { SyncWrite } from '#core/sync/protocol.ts'
import type { HubStore } from './HubStore.ts'
import { madeAt } from './stockCounts.ts'
import { type DeviceChange, keyOf, type Writers } from './writers.ts'

/**
 * An edit may arrive hours after it was made, when a Main device has internet again. What somebody else has changed since
 * stays. One that arrives at once always counts, whatever the clocks say.
 */
export function withoutOlder(store: HubStore, write: SyncWrite, writers: Writers, change?: DeviceChange): SyncWrite {
  const { changed, set } = write
  // A restored backup takes the place of all edits, so what is changed from then on is compared with none of them.
  if (!change && set && !write.onlyIfMissing) writers.times = undefined
  if (!changed || !set || !change) return write
  const { device } = change
  const { times = {} } = writers
  const at = madeAt(store, write)
  const isLater = ([entry, time]: [string, number]) =>
    time > at && time <= store.now() && !entry.startsWith(`${device}/`)
  const later = new Set(
    Object.entries(times)
      .filter(isLater)
      .map(([entry]) => keyOf(entry)),
  )
  const latest = changed.filter((key) => Object.hasOwn(set, key) && !later.has(key))
  for (const key of latest) times[`${device}/${key}`] = at
  writers.times = times
  return { ...write, changed: latest }
}
