import { type ComponentType, createContext, use } from 'react'
import type { BusinessType } from '../../core/kinds.ts'
import type { MenuEntry } from './MenuEntry.ts'
import type { RecordScreens } from './RecordScreens.ts'

/** What the folders above the shell hand in when the page is put together. */
export interface ShellParts {
  entries: readonly MenuEntry[]
  records: Partial<RecordScreens>
  /** the home of each kind that does not work in the general shell */
  editions: Partial<Record<BusinessType, () => Promise<ComponentType>>>
  /** a kind's own card about its day, on the home */
  homeCards: Partial<Record<BusinessType, () => Promise<ComponentType<{ hidden: boolean }>>>>
}

export const ShellPartsContext = createContext<ShellParts>({ entries: [], records: {}, editions: {}, homeCards: {} })

export const useShellParts = (): ShellParts => use(ShellPartsContext)
