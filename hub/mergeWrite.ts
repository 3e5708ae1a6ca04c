import type { Fields, SyncWrite } from '../core/sync/protocol.ts'

/** What a document holds after a write, or nothing when the write leaves it as it is. */
export function mergeWrite(stored: Fields | undefined, write: SyncWrite): Fields | undefined {
  if (write.onlyIfMissing === true && isThere(stored)) return undefined
  const fields = { ...stored, ...write.set }
  // Built by definition, not by assignment: a field may have any name, `__proto__` included.
  const sums = Object.entries(write.inc ?? {}).map(([field, amount]) => [field, addNumber(fields[field], amount)])
  const merged = { ...fields, ...Object.fromEntries(sums) }
  // An account chooses its kind of business once.
  const kind = write.col === 'profile' && stored?.businessType
  return kind && typeof kind === 'string' ? { ...merged, businessType: kind } : merged
}

const addedFields = new Set(['stockQuantity', 'balanceToGet', 'totalPurchases', 'balanceToGive', 'totalOrders'])

/** Sales may arrive before the product they sold. Such a document is not there yet: the record itself brings the sum. */
export const isThere = (stored: Fields | undefined): stored is Fields => {
  const names = stored && Object.keys(stored)
  return names !== undefined && !(names.length > 0 && names.every((name) => addedFields.has(name)))
}

function addNumber(current: unknown, amount: number): number {
  const start = typeof current === 'number' && Number.isFinite(current) ? current : 0
  const sum = start + amount
  return Number.isInteger(start) && Number.isInteger(amount) ? sum : Math.round(sum * 1e6) / 1e6
}
