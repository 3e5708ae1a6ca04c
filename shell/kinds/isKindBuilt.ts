import type { BusinessType } from '../../core/kinds.ts'
import { hasOwnShell } from '../../kit/keyboard/menusOfKind.ts'
import type { EntryId } from '../menu/EntryId.ts'
import type { ShellParts } from '../menu/ShellParts.ts'

/** What a shop of the general shell could not do without, besides the store's own screens. */
const needs: Partial<Record<BusinessType, EntryId>> = {
  mobile: 'mobileSale',
  garments: 'articles',
  easypaisa: 'walletSale',
}

/** Whether this version has the screens that a kind of business works with. Others are not offered. */
export function isKindBuilt(kind: BusinessType, { entries, editions }: ShellParts): boolean {
  if (hasOwnShell(kind)) return editions[kind] !== undefined
  const needed = needs[kind]
  return needed === undefined || entries.some((entry) => entry.id === needed)
}
