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
  const at = madeAt(store, write)
  const isLater = ([entry, time]: [string, number]) =>
    time > at && time <= store.now() && !entry.startsWith(`${change.device}/`)
  const later = new Set(
    Object.entries(writers.times ?? {})
      .filter(isLater)
      .map(([entry]) => keyOf(entry)),
  )
  return { ...write, changed: changed.filter((key) => !later.has(key)) }
}

/** Notes when those fields were changed that a merged edit has set. */
export function noteTimes(store: HubStore, write: SyncWrite, writers: Writers, change?: DeviceChange): void {
  if (!write.changed || !change) return
  const entries = write.changed.map((key) => `${change.device}/${key}`)
  const taken = entries.filter((entry) => writers.keys[entry] === change.number)
  writers.times = { ...writers.times, ...Object.fromEntries(taken.map((entry) => [entry, madeAt(store, write)])) }
}
