import { type Collection, type Fields, isDocCollection, type SyncWrite } from '../core/sync/protocol.ts'
import { syncedRecords } from '../core/sync/syncedRecords.ts'

/**
 * What a document holds after a write, or nothing when the write leaves it as it is. Of one that comes late, after newer
 * ones of the same device, only the additions count, unless the record itself was still missing.
 */
export function mergeWrite(stored: Fields | undefined, write: SyncWrite, isLate = false): Fields | undefined {
  const { col, set, inc } = write
  if (write.onlyIfMissing === true) return isThere(col, stored) ? undefined : complete(col, { ...stored }, write)
  if (isLate)
    return isThere(col, stored) ? inc && withAdditions({ ...stored }, inc) : complete(col, { ...stored }, write)
  const isWhole = write.whole === true || comesBack(stored, write)
  const merged = withAdditions({ ...(!isWhole && stored), ...set }, inc)
  // An account chooses its kind of business once.
  const kind = col === 'profile' && stored?.businessType
  return kind && typeof kind === 'string' ? { ...merged, businessType: kind } : merged
}

/** Built by definition, not by assignment: a field may have any name, `__proto__` included. */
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

/** The record comes at last. What was added before it is added to its figures, what was set before it stays. */
function complete(col: Collection, early: Fields, { set, inc }: SyncWrite): Fields {
  const sums: readonly string[] = isDocCollection(col) ? [] : syncedRecords[col].sums
  const isSum = ([field]: [string, unknown]) => sums.includes(field)
  const entries = Object.entries(early)
  const fields = { ...set, ...Object.fromEntries(entries.filter((entry) => !isSum(entry))) }
  return withAdditions(withAdditions(fields, inc), Object.fromEntries(entries.filter(isSum)))
}

export function addNumber(current: unknown, amount: number): number {
  const start = typeof current === 'number' && Number.isFinite(current) ? current : 0
  const sum = start + amount
  return Number.isInteger(start) && Number.isInteger(amount) ? sum : Math.round(sum * 1e6) / 1e6
}
