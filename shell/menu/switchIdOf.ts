import type { BusinessType } from '../../core/kinds.ts'
import { moduleSections, storeSection } from './drawerSections.ts'
import type { EntryId } from './EntryId.ts'

/** By which name the server switches an entry off for accounts of this kind; what has no row in the drawer is always on. */
export function switchIdOf(kind: BusinessType, id: EntryId): string | undefined {
  const rows = [...(moduleSections[kind]?.rows ?? []), ...(kind === 'easypaisa' ? [] : storeSection.rows)]
  const row = rows.find((candidate) => candidate.id === id)
  return row && `${kind}.${row.key}`
}
