import { type Collection, type Fields, isDocCollection, isRemoved } from '#core/database/documents/collections.ts'
import { mergeList } from '#core/database/documents/listItems.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { missingDocument, type SyncWrite } from '#core/sync/protocol.ts'
import { sumsOf, syncedRecords } from '#core/sync/syncedRecords.ts'
import { type DeviceChange, endEdits, isCopy, isLate, newerKeys, type Writers } from './writers.ts'

/** What a document holds after a write; undefined when the write is ignored. Brings `writers` up to date. */
export function mergeWrite(
  stored: Fields | undefined,
  write: SyncWrite,
  writers: Writers,
  change?: DeviceChange,
): Fields | undefined {
  const wasCopy = stored !== undefined && isCopy(writers)
  const merged =
    write.edit === true ? mergeEdit(stored, write, writers, change) : mergeSet(stored, write, writers, change)
  if (!merged) return undefined
  noteEnd(stored, merged, writers, change?.device)
  if (isRemoved(merged) && !(stored && isRemoved(stored))) {
    if (!isDocCollection(write.col)) endEdits(writers)
    Object.assign(writers, { keys: {}, awaitsCreation: wasCopy || (!stored && !change) || undefined })
    if (change) writers.whole[change.device] = change.number
  }
  if (isRemoved(merged)) return tombstone(write.col, merged)
  // An account chooses its kind of business once.
  const kind = write.col === 'profile' && stored?.businessType
  return kind && typeof kind === 'string' ? { ...merged, businessType: kind } : merged
}

export const isEnded = (data: Fields) => isRemoved(data) || data.isReturned === true

/** Notes who removed the document or took the bill back. */
function noteEnd(stored: Fields | undefined, merged: Fields, writers: Writers, device?: string): void {
  if (!isEnded(merged)) writers.removedBy = undefined
  else if (!stored || !isEnded(stored)) writers.removedBy = device
}

/** All that stays of what was removed. A record keeps its figures: an edit elsewhere or a backup may bring it back. */
export function tombstone(col: Collection, removed: Fields): Fields {
  const sums = sumsOf(col)
  const kept = ['uid', 'deleted', 'updatedAt', ...(sums.length > 0 ? ['owed', ...sums] : [])]
  return Object.fromEntries(Object.entries(removed).filter(([key]) => kept.includes(key)))
}

/** Some keys of a document. Even an edit without effect gives a new revision, so that its sender reads the result. */
function mergeEdit(stored: Fields | undefined, write: SyncWrite, writers: Writers, change?: DeviceChange): Fields {
  if (stored && isLate(writers, change)) return stored
  // A device can only edit what it removed itself after entering it again, and that write is still on its way.
  const isEnteredAgain = change !== undefined && writers.removedBy === change.device
  if (stored && isRemoved(stored) && !isEnteredAgain) return stored
  const newer = newerKeys(writers, change)
  const live = stored && !isRemoved(stored) ? stored : undefined
  if (live && isOvertaken(live, write, writers, change)) return live
  const entries = editedEntries(live, write, newer)
  if (change)
    for (const { key, items = [key] } of entries)
      for (const name of items) writers.keys[`${change.device}/${name}`] = change.number
  if (live) {
    const edited = { ...live, ...Object.fromEntries(entries.map(({ key, value }) => [key, value])) }
    for (const key of write.unset ?? []) if (!newer.has(key)) delete edited[key]
    return edited
  }
  if (!write.base) throw new ApiError(409, missingDocument, 'The document to be edited is not here.')
  writers.awaitsCreation = true
  return write.base
}

/** Whether somebody else has moved the document on. The device that moved it may still add to its own step. */
function isOvertaken(live: Fields, { onlyFrom = {}, set = {} }: SyncWrite, writers: Writers, change?: DeviceChange) {
  const isOwnStep = (key: string) => live[key] === set[key] && `${change?.device}/${key}` in writers.keys
  return Object.entries(onlyFrom).some(
    ([key, values]) => typeof live[key] === 'string' && !values.includes(live[key]) && !isOwnStep(key),
  )
}

/** The keys that an edit changes, of a list the single `items`: an earlier edit that comes late may have others. */
function editedEntries(live: Fields | undefined, write: SyncWrite, newer: ReadonlySet<string>) {
  const changedItems = new Map(Object.entries(write.items ?? {}))
  const lists = listsOf(newer)
  return Object.entries(write.set ?? {}).flatMap(([key, value]) => {
    const changed = changedItems.get(key)?.filter((id) => !newer.has(itemKey(key, id)))
    if (newer.has(key) || (!changed && lists.has(key))) return []
    const merged = changed && live ? mergeList(live[key], value, changed) : value
    return [{ key, value: merged, items: changed?.map((id) => itemKey(key, id)) }]
  })
}

/** An element of a list among the keys of its document. */
const itemKey = (key: string, id: string) => `${key}#${id}`

/** The lists of which single elements are among the keys. */
const listsOf = (keys: ReadonlySet<string>) =>
  new Set([...keys].flatMap((key) => (key.includes('#') ? key.slice(0, key.indexOf('#')) : [])))

/** What is meant for a product's unit, and for no other one. */
const ofUnit = ['unit', 'purchasePrice', 'salePrice', 'wholesalePrice']

/**
 * The same write with only those fields that were edited, where the record is still there. The price of a kilogram is none for
 * a bag: a new unit brings all its rates, and leaves out those that somebody else still types for the old one.
 */
export function withoutUnchanged(
  write: SyncWrite,
  stored: Fields | undefined,
  { keys }: Writers,
  change?: DeviceChange,
): SyncWrite {
  const { changed, set, ...others } = write
  if (!changed || !set || !stored || !isThere(write.col, stored)) return write
  if (isRemoved(stored)) return { ...others, set }
  const edited = new Set([...changed, 'updatedAt'])
  if (stored.unit && set.unit && stored.unit !== set.unit) {
    // The edit in which the sender chose the unit may come later than this one.
    const isOld = !changed.includes('unit') && Object.keys(keys).some((entry) => isUnitOfOther(entry, change))
    for (const key of ofUnit) edited[isOld ? 'delete' : 'add'](key)
  }
  return { ...write, set: Object.fromEntries(Object.entries(set).filter(([key]) => edited.has(key))) }
}

const isUnitOfOther = (entry: string, change?: DeviceChange) =>
  entry.endsWith('/unit') && !entry.startsWith(`${change?.device}/`)

/** A whole record or document, its removal, or additions to its figures. */
function mergeSet(
  stored: Fields | undefined,
  write: SyncWrite,
  writers: Writers,
  change?: DeviceChange,
): Fields | undefined {
  const { col, set, inc } = write
  if (set && write.revive === true && stored && isRemoved(stored)) return set
  if (set && (write.onlyIfMissing === true || isLate(writers, change))) {
    if (!isThere(col, stored)) return complete(col, { ...stored }, write)
    // Of a late change only the additions still count.
    return write.onlyIfMissing === true ? undefined : inc && withAdditions({ ...stored }, inc)
  }
  if (!set) return withAdditions({ ...stored }, inc)
  // Whoever has changed or removed a record before its creation arrives here knew what it was made with.
  if (write.creates && !isDocCollection(col) && stored && (isRemoved(stored) || !isCopy(writers))) {
    if (change) writers.whole[change.device] = change.number
    return complete(col, stored, write)
  }
  // Another device has removed the copy that got here first.
  const isOvertaken = write.creates && writers.awaitsCreation && change && !(change.device in writers.whole)
  if (isOvertaken && isDocCollection(col) && stored && isRemoved(stored)) {
    writers.awaitsCreation = undefined
    return stored
  }
  // The edit of a record is no whole one, and only its creation says that it is one.
  const newer = newerKeys(writers, change, isDocCollection(col) ? !isRemoved(set) : write.creates)
  if (change && !write.changed) writers.whole[change.device] = change.number
  else if (change)
    for (const key of Object.keys(set)) if (!newer.has(key)) writers.keys[`${change.device}/${key}`] = change.number
  // Its sender has entered the document again since this removal.
  if (isRemoved(set) && newer.size > 0) return stored
  if (!isRemoved(set)) writers.awaitsCreation = undefined
  const isWhole = write.whole === true || comesBack(stored, write)
  const lists = listsOf(newer)
  const isNewer = (key: string) => newer.has(key) || lists.has(key)
  const entries = Object.entries(set).filter(([key]) => !isNewer(key))
  const kept = Object.entries(stored ?? {}).filter(([key]) => !isWhole || isNewer(key))
  return withAdditions(Object.fromEntries([...kept, ...entries]), inc)
}

/** Uses `fromEntries`, not assignment, because a field may have any name, `__proto__` included. */
const withAdditions = (fields: Fields, additions: Fields = {}): Fields => {
  const sums = Object.entries(additions).map(([field, amount]) => [field, addNumber(fields[field], Number(amount))])
  return { ...fields, ...Object.fromEntries(sums) }
}

/** A document entered again after its removal has nothing of the old one. Records keep what is added to them. */
const comesBack = (stored: Fields | undefined, { col, set }: SyncWrite) =>
  isDocCollection(col) && stored?.deleted === true && set?.deleted === false

/**
 * Whether there is a record. Sales may arrive before the product they sold, and a return before its bill: such a
 * document only waits for its record.
 */
export function isThere(col: Collection, stored: Fields | undefined): boolean {
  if (!stored) return false
  return isDocCollection(col) || stored.deleted === true || Boolean(stored[syncedRecords[col].needs])
}

/** Stores a record that arrives after writes to it. Their additions are added to its figures, and the fields they set stay. */
function complete(col: Collection, early: Fields, { set, inc }: SyncWrite): Fields {
  const isSum = ([field]: [string, unknown]) => sumsOf(col).includes(field)
  const entries = Object.entries(early)
  const fields = { ...set, ...Object.fromEntries(entries.filter((entry) => !isSum(entry))) }
  return withAdditions(withAdditions(fields, inc), Object.fromEntries(entries.filter(isSum)))
}

export function addNumber(current: unknown, amount: number): number {
  const start = typeof current === 'number' && Number.isFinite(current) ? current : 0
  const sum = start + amount
  return Number.isInteger(start) && Number.isInteger(amount) ? sum : Math.round(sum * 1e6) / 1e6
}
