import { isDeepStrictEqual } from 'node:util'
import { type Collection, type Fields, isDocCollection, isRemoved } from '#core/database/documents/collections.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { asMarks, type Edits, fieldOf, laterEdits, takeFields } from '#core/sync/marks.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { isEditable, sumsOf } from '#core/sync/syncedRecords.ts'
import type { HubStore } from './HubStore.ts'
import { isThere, tombstone } from './mergeWrite.ts'
import { madeAt, minute } from './stockCounts.ts'
import { type DeviceChange, keyOf, type Writers } from './writers.ts'

/*
 * Of two edits of one field the later one holds, whichever way they take. So a store notes beside each record when its fields
 * were last changed.
 */

/** A restored backup, by whose edits nothing is older: what was changed after it may come with the wrong time. */
const nobody = ''

/** A record may have come here with somebody's data before the write that made it, and what others have changed since stays. */
function asMade(write: SyncWrite, edits: Edits): SyncWrite {
  const edited = new Set(Object.keys(edits).map(fieldOf))
  const made = Object.entries(write.set ?? {}).filter(([key]) => !edited.has(key))
  return { ...write, set: Object.fromEntries(made) }
}

/**
 * An edit may arrive hours after it was made, when a Main device has internet again. What somebody else has changed since
 * stays. One that arrives at once always counts, whatever the clocks say.
 */
export function withoutOlder(store: HubStore, write: SyncWrite, edits: Edits, change?: DeviceChange): SyncWrite {
  const { changed, creates, set } = write
  if (creates && set) return asMade(write, edits)
  if (!changed || !set || !change) return write
  const at = madeAt(store, write)
  const seen = asMarks(write.marks).edits
  const isOlder = (key: string) => {
    const [time, device] = edits[key] ?? [0, nobody]
    if (time <= at || time > store.now() || device === nobody || device === change.device) return false
    // Another store may have noted the same edit a moment before.
    const [seenAt, seenOf] = seen[key] ?? [0, nobody]
    return seenOf !== device || time - seenAt > minute
  }
  return { ...write, changed: changed.filter((key) => !isOlder(key)) }
}

/** The fields that a write has changed. What is written whole has changed where it differs. */
function takenFields(
  { col, creates, edit, changed, set = {} }: SyncWrite,
  { stored, merged }: Versions,
  { keys }: Writers,
  change?: DeviceChange,
): string[] {
  if (!change || !(edit || changed)) {
    if (!stored || !isThere(col, stored) || (creates && isDocCollection(col))) return []
    const differs = (key: string) => !isDeepStrictEqual(stored[key], merged[key])
    return Object.keys(set).filter(differs)
  }
  const own = `${change.device}/`
  const taken = Object.entries(keys).filter(([entry, number]) => number === change.number && entry.startsWith(own))
  return taken.map(([entry]) => keyOf(entry)).filter((key) => !changed || changed.includes(key))
}

interface Versions {
  stored?: Fields
  merged: Fields
  known: Edits
}

/** Notes when the fields were changed that a write has edited. */
export function noteEdits(
  store: HubStore,
  write: SyncWrite,
  { stored, merged, known }: Versions,
  writers: Writers,
  change?: DeviceChange,
): Edits {
  const by = change ? ([change.device, change.number] as const) : ([nobody] as const)
  // What this store has taken last is the latest here, even if it was made before.
  const edited = (name: string) => [name, [Math.max(madeAt(store, write), (known[name]?.[0] ?? 0) + 1), ...by]] as const
  // Who makes a document says so. Any other one was removed before, also where nobody has heard of it.
  const comesBack =
    !stored && change && isDocCollection(write.col) && !write.edit && !write.creates && !write.onlyIfMissing
  if (comesBack || isRemoved(merged) !== (stored !== undefined && isRemoved(stored)))
    return Object.fromEntries([edited('removed')])
  if (isRemoved(merged)) return known
  const fields = takenFields(write, { stored, merged, known }, writers, change).filter((key) =>
    isEditable(write.col, fieldOf(key)),
  )
  return fields.length > 0 ? { ...known, ...Object.fromEntries(fields.map(edited)) } : known
}

/** What a record holds together with another version of it: of each field the later one. None: it holds all that already. */
export function joinFields(
  col: Collection,
  stored: Fields,
  known: Edits,
  set: Fields,
  edits: Edits,
): Fields | undefined {
  const later = Object.keys(laterEdits(edits, known)).filter((name) => isEditable(col, fieldOf(name)))
  if (later.length === 0) return undefined
  const comesOrGoes = later.includes('removed')
  // Whoever owes something by now stays.
  const { balanceToGet, balanceToGive = balanceToGet } = stored
  if (comesOrGoes && isRemoved(set) && !isRemoved(stored))
    return showsAsZero(Number(balanceToGive ?? 0)) ? tombstone(col, { ...stored, ...set }) : undefined
  if (comesOrGoes && !isRemoved(set)) {
    const entered = isDocCollection(col) ? set : { ...stored, ...set }
    // Its removal may not have come here before. What was edited since then stays, and so do the figures.
    const kept = isRemoved(stored) ? [] : [...sumsOf(col), ...Object.keys(laterEdits(known, edits))]
    return takeFields(entered, stored, kept)
  }
  // An edit brings nothing back that somebody else has removed.
  return isRemoved(stored) ? undefined : takeFields(stored, set, later)
}
