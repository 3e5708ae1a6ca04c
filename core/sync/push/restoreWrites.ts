import { defaultRestoreRule } from '../../database/documents/docFamily.ts'
import type { Families } from '../../database/documents/Families.ts'
import type { SyncWrite } from '../protocol.ts'
import { sumsOf } from '../syncedRecords.ts'

/**
 * The writes that bring back one record or document of a restored backup, given as a whole with its figures.
 *
 * Stock and balances at the target include all that happened after the backup was made, so they stay, and so do the
 * entries that explain them. Each family says what its documents are: see `RestoreRule`.
 */
export function restoreWrites(families: Families, write: SyncWrite): SyncWrite[] {
  const { col, id, set = {} } = write
  const family = families.of(col, id)
  const kept = family?.keptOnRestore ?? sumsOf(col)
  if (kept.length > 0) {
    // Whole, a document that is only marked as deleted there would come back without its figures.
    const comesBack = family !== undefined && set.deleted === false
    const others = Object.entries(set).filter(([name]) => !kept.includes(name) && !(comesBack && name === 'deleted'))
    return [
      // A removed record still has its figures at the target. A removed document has not.
      family ? { col, id, set, onlyIfMissing: true, revive: true } : { ...write, onlyIfMissing: true },
      { col, id, set: Object.fromEntries(others) },
      ...(comesBack
        ? [{ col, id, edit: true as const, set: { deleted: false }, unset: ['deletedAt', 'deleted_at'] }]
        : []),
    ]
  }
  // The cash of an expense that was deleted is in the drawer again.
  const rule = col === 'expenses' ? 'keep' : (family?.onRestore ?? defaultRestoreRule(col))
  if (rule === 'overwrite') return [{ col, id, set, whole: true }]
  return [{ col, id, set, onlyIfMissing: true, ...(rule === 'revive' && { revive: true }) }]
}
