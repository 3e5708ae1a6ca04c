import type { Fields } from '../database/documents/collections.ts'
import { mergeList } from '../database/documents/listItems.ts'
import { isMap } from '../database/field.ts'
import { asTotals, type Totals } from './totals.ts'

/**
 * When a field of a record was last changed, by the clock of the store that got the change, at which device, and with which of
 * its changes. An element of a list stands under `key#id`, and under `removed` that somebody has removed the record or entered it
 * again. What has never been changed has none.
 */
export type Edits = Record<string, Edit>
type Edit = readonly [at: number, device: string, number?: number]

/**
 * What goes beside a record wherever it goes: who is in its figures, and how old its fields are. With them two versions of it
 * can be joined, whatever has become of the stores that they come from.
 */
export interface Marks {
  totals: Totals
  edits: Edits
}

const isEdit = (edit: unknown) => Array.isArray(edit) && Number.isFinite(edit[0]) && typeof edit[1] === 'string'

export const noMarks = (): Marks => ({ totals: {}, edits: {} })

export function asMarks(value: unknown): Marks {
  const { totals, edits } = isMap(value) ? value : {}
  return {
    totals: asTotals(totals),
    edits: isMap(edits) && Object.values(edits).every(isEdit) ? (edits as unknown as Edits) : {},
  }
}

/** The lines of a list may come and go for years. */
const mostEdits = 500

function newestEdits(edits: Edits): Edits {
  const all = Object.entries(edits)
  if (all.length <= mostEdits) return edits
  return Object.fromEntries(all.toSorted(([, [a]], [, [b]]) => b - a).slice(0, mostEdits))
}

/** As it is stored and sent: most records have no marks at all. */
export function marksText({ totals, edits }: Marks): string {
  const parts = Object.entries({ totals, edits: newestEdits(edits) }).filter(([, part]) => Object.keys(part).length > 0)
  return parts.length > 0 ? JSON.stringify(Object.fromEntries(parts)) : ''
}

/** The field of a record that an edit is about: of an element, its list. */
export const fieldOf = (name: string) => (name.includes('#') ? name.slice(0, name.indexOf('#')) : name)

/** The times of one device's edits may be those of several clocks, so these go by their numbers. */
function isAfter([at, device, number]: Edit, [before, other, last]: Edit = [0, '']): boolean {
  return number && last && device === other ? number > last : at > before
}

/** The fields that were edited later than here, and after the record was last removed or entered again. */
export function laterEdits(edits: Edits, known: Edits): Edits {
  const isLater = ([name, edit]: [string, Edit]) => isAfter(edit, known[name]) && isAfter(edit, known.removed)
  return Object.fromEntries(Object.entries(edits).filter(isLater))
}

/** A record with what was edited as another version of it has that: whole, if somebody has removed it or entered it again. */
export function takeFields(stored: Fields, other: Fields, edited: readonly string[]): Fields {
  if (edited.includes('removed')) return other
  const fields = new Map(Object.entries(stored))
  for (const [key, names] of Map.groupBy(edited, fieldOf)) {
    const ids = names.includes(key) ? undefined : names.map((name) => name.slice(key.length + 1))
    const value = ids ? mergeList(stored[key], other[key], ids) : other[key]
    if (value === undefined || value === null) fields.delete(key)
    else fields.set(key, value)
  }
  return Object.fromEntries(fields)
}
