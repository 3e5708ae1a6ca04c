import { type DataMap, isMap } from '../field.ts'
import { refuse } from '../refusal.ts'

// A form shows a record as it was when it opened. What somebody else saves meanwhile has to outlast the form's own save:
// the save refuses, the form takes in what is new, and the user saves again.

export const savedMeanwhile =
  'Ye abhi kisi aur ne bhi badla hai. Un ki tabdeeli yahan aa gayi hai, dekh kar dobara save karein.'

/** Lines in a form have a key that tells them apart on the screen only. */
const textOf = (value: unknown): string =>
  JSON.stringify(value, (name, inner) => (name === 'key' ? undefined : inner)) ?? ''

/** Refuses changes that would put a list in the place of one that is newer than the record as the form has `seen` it. */
export function refuseOverNewer<V extends object>(stored: V, changes: Partial<V>, seen: Partial<V> | undefined): void {
  for (const [key, value] of Object.entries(changes) as [keyof V, unknown][])
    if (seen && Array.isArray(value) && textOf(stored[key]) !== textOf(seen[key])) refuse(savedMeanwhile)
}

type RowsOf<V> = { [Key in keyof V]?: (record: V) => readonly unknown[] }

/**
 * The same for lists in which a single row is not stored, because it stands in the record's own fields: `rowsOf` reads
 * both. They count once there is a list, here or there.
 */
export function refuseOverNewerRows<V extends object>(
  stored: V,
  changes: Partial<V>,
  seen: V,
  rowsOf: RowsOf<V>,
): void {
  const versions = [stored, { ...seen, ...changes }, seen]
  for (const key of Object.keys(rowsOf) as (keyof V)[]) {
    if (versions.every((record) => (record[key] as unknown[]).length === 0)) continue
    const [newer, typed, before] = versions.map((record) => ({ rows: rowsOf[key]!(record) }))
    if (textOf(typed) !== textOf(before)) refuseOverNewer(newer, typed, before)
  }
}

/** The lines without the others, each of which takes away one that equals it. */
function without(lines: readonly unknown[], others: readonly unknown[]): unknown[] {
  const left = others.map(textOf)
  return lines.filter((line) => {
    const place = left.indexOf(textOf(line))
    if (place >= 0) left.splice(place, 1)
    return place < 0
  })
}

/** Keys by which a line is told apart without saying anything about it. */
const isOwnKey = (key: string) => key === 'key' || key === 'id'

/** The text that a line begins with, such as its name. A form may hold the line inside one of its own. */
function nameOf(line: unknown): string {
  if (!isMap(line)) return typeof line === 'string' ? line : ''
  const first = Object.entries(line).find(([key, value]) => !isOwnKey(key) && typeof value !== 'number')
  return nameOf(first?.[1])
}

/** One line with the changes of both; the two side by side when they have given one field different values. */
function mergedLine(typed: DataMap, seen: DataMap, newer: DataMap): DataMap[] {
  const isDisputed = (key: string) => new Set([typed, seen, newer].map((line) => textOf(line[key]))).size === 3
  const isClear = Object.keys(typed).every((key) => isOwnKey(key) || !isDisputed(key))
  return isClear ? [withNewer(typed, seen, newer)] : [typed, newer]
}

/** Lines that share their name with no other are merged in their place; of the rest each is taken as it stands. */
function mergedLines(typed: readonly unknown[], seen: readonly unknown[], newer: readonly unknown[]): unknown[] {
  const merged = new Map<unknown, DataMap[]>()
  for (const line of typed) {
    const name = nameOf(line)
    const versions = [typed, seen, newer].map((lines) => lines.filter((other) => nameOf(other) === name) as DataMap[])
    if (!isMap(line) || !name || versions.some(({ length }) => length !== 1)) continue
    const [[here], [before], [there]] = versions
    const lines = mergedLine(here, before, there)
    for (const version of [here, before, there]) merged.set(version, lines)
  }
  const [before, there] = [seen, newer].map((lines) => lines.filter((line) => !merged.has(line)))
  const gone = without(before, there).map(textOf)
  const kept = typed.flatMap((line) => {
    const place = gone.indexOf(textOf(line))
    if (place >= 0 && !merged.has(line)) gone.splice(place, 1)
    return merged.get(line) ?? (place < 0 ? [line] : [])
  })
  return [...kept, ...without(there, before)]
}

/**
 * What a form shows after such a refusal: what the user has typed, and for the rest the record as it is now. `seen` and
 * `newer` are the form's values for the record as it was and as it is. A line in which both have changed the same stands
 * there twice.
 */
export function withNewer<T>(typed: T, seen: T, newer: T): T {
  if (Array.isArray(typed) && Array.isArray(seen) && Array.isArray(newer)) return mergedLines(typed, seen, newer) as T
  if (isMap(typed) && isMap(seen) && isMap(newer)) {
    const keys = Object.keys({ ...newer, ...typed })
    return Object.fromEntries(keys.map((key) => [key, withNewer(typed[key], seen[key], newer[key])])) as T
  }
  return textOf(typed) === textOf(seen) ? newer : typed
}
