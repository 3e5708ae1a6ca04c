import type { ComponentType } from 'react'
import type { MenuEntry } from './MenuEntry.ts'

/** The screen behind an entry, by its name; none where the entry does something else, or is not there. */
export function screenOf(entries: readonly MenuEntry[], id: string): (() => Promise<ComponentType>) | undefined {
  const entry = entries.find((candidate) => candidate.id === id)
  return entry && 'screen' in entry ? entry.screen : undefined
}
