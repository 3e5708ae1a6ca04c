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
export function restoreWrites(families: Families, { col, id, set = {} }: SyncWrite): SyncWrite[] {
  const family = families.of(col, id)
  const kept = family?.keptOnRestore ?? sumsOf(col)
  if (kept.length > 0) {
    const others = Object.fromEntries(Object.entries(set).filter(([name]) => !kept.includes(name)))
    return [
      // A removed record still has its figures at the target. A removed document has not.
      { col, id, set, onlyIfMissing: true, ...(family && { revive: true }) },
      { col, id, set: others },
    ]
  }
  const rule = family?.onRestore ?? defaultRestoreRule(col)
  if (rule === 'overwrite') return [{ col, id, set, whole: true }]
  return [{ col, id, set, onlyIfMissing: true, ...(rule === 'revive' && { revive: true }) }]
}
