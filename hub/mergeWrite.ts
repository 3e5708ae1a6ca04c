import { type Fields, isDocCollection, type SyncWrite } from '../core/sync/protocol.ts'

/**
 * What a document holds after a write, or nothing when the write leaves it as it is. One that comes late, after newer
 * ones of the same device, only brings what is missing.
 */
export function mergeWrite(stored: Fields | undefined, write: SyncWrite, isLate = false): Fields | undefined {
  const isNew = write.onlyIfMissing === true
  if (isNew && isThere(stored)) return undefined
  const isWhole = isNew || write.whole === true || comesBack(stored, write)
  const fields = isLate ? { ...write.set, ...stored } : { ...(!isWhole && stored), ...write.set }
  const merged = withAdditions(withAdditions(fields, write.inc), isNew ? stored : undefined)
  // An account chooses its kind of business once.
  const kind = write.col === 'profile' && stored?.businessType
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

const addedFields = new Set(['stockQuantity', 'balanceToGet', 'totalPurchases', 'balanceToGive', 'totalOrders'])

/**
 * Whether there is a record. Sales may arrive before the product they sold: such a document is not there yet, and what
 * they took is added to what the record brings.
 */
export const isThere = (stored: Fields | undefined): boolean => {
  const names = stored && Object.keys(stored)
  return names !== undefined && !(names.length > 0 && names.every((name) => addedFields.has(name)))
}

export function addNumber(current: unknown, amount: number): number {
  const start = typeof current === 'number' && Number.isFinite(current) ? current : 0
  const sum = start + amount
  return Number.isInteger(start) && Number.isInteger(amount) ? sum : Math.round(sum * 1e6) / 1e6
}
