import { asMap, type DataMap, isMap, mapsIn } from '../field.ts'
import type { Tx } from '../Tx.ts'
import type { DocFamily } from './docFamily.ts'

// Two devices that change different lines of one list both keep their change: a write names the lines that it changed. A map
// of switches, such as somebody's rights, is merged in the same way.

/** A list's elements by their ids; none when it is no list, or an element has no id of its own. */
function elementsById(value: unknown): Map<string, unknown> | undefined {
  if (!Array.isArray(value)) return undefined
  const elements = new Map(value.map((element) => [isMap(element) ? element.id : undefined, element]))
  const hasIds = elements.size === value.length && [...elements.keys()].every((id) => typeof id === 'string' && id)
  return hasIds ? (elements as Map<string, unknown>) : undefined
}

const areSwitches = (value: unknown): value is Record<string, boolean> =>
  isMap(value) && Object.values(value).every((entry) => typeof entry === 'boolean')

/** As text with its keys in order: a line is stored as it was typed, and read in the order of its fields. */
const inOrder = (value: unknown): string =>
  JSON.stringify(value, (_, entry) => (isMap(entry) ? Object.fromEntries(Object.entries(entry).sort()) : entry))

/** The ids of the elements in which two versions of a list differ; none where only the whole list can be sent. */
export function changedItems(before: unknown, after: unknown): string[] | undefined {
  // A document may be older than its list.
  const stored = before ?? (Array.isArray(after) ? [] : {})
  if (areSwitches(stored) && areSwitches(after))
    return Object.keys({ ...stored, ...after }).filter((name) => stored[name] !== after[name])
  const [old, now] = [elementsById(stored), elementsById(after)]
  if (!old || !now) return undefined
  const differs = (id: string) => inOrder(old.get(id)) !== inOrder(now.get(id))
  return [...new Set([...old.keys(), ...now.keys()])].filter(differs)
}

/**
 * The stored list with these elements as the written one has them, and in its order; the written list where the two cannot
 * be merged. What the writer did not know of stays behind what it stood behind.
 */
export function mergeList(stored: unknown, written: unknown, ids: readonly string[]): unknown {
  const changed = new Set(ids)
  if (areSwitches(stored) && areSwitches(written)) {
    const isWritten = ([name]: [string, boolean]) => changed.has(name)
    const kept = Object.entries(stored).filter((entry) => !isWritten(entry))
    return Object.fromEntries([...kept, ...Object.entries(written).filter(isWritten)])
  }
  const [old, now] = [elementsById(stored), elementsById(written)]
  if (!old || !now) return written
  const first: unknown[] = []
  const behind = new Map<string, unknown[]>()
  let place = first
  for (const [id, element] of old) {
    if (now.has(id)) {
      place = []
      behind.set(id, place)
    } else if (!changed.has(id)) place.push(element)
  }
  const merged = [...now].flatMap(([id, element]) => {
    if (!changed.has(id) && !old.has(id)) return []
    return [changed.has(id) ? element : old.get(id), ...(behind.get(id) ?? [])]
  })
  return [...first, ...merged]
}

/** By key, the lines that two edits have changed together. A list that either of them wrote whole stays whole. */
export function joinItems(
  first: Record<string, unknown>,
  second: Record<string, unknown>,
): Record<string, string[]> | undefined {
  const edits = [first, second].map((edit) => ({
    keys: edit.keys as string[],
    items: asMap(edit.items) as Record<string, string[]>,
  }))
  const joined = edits
    .flatMap(({ items }) => Object.keys(items))
    .filter((key) => edits.every(({ keys, items }) => !keys.includes(key) || items[key]))
    .map((key) => [key, [...new Set(edits.flatMap(({ items }) => items[key] ?? []))]])
  return joined.length > 0 ? Object.fromEntries(joined) : undefined
}

interface Line {
  id?: string
  name?: string
}

/**
 * The lines with an id each, for a list that several people edit. A form need not know of ids: a line that has none gets
 * that of the stored line with the same content, else of one with the same name.
 */
export function withIds<L extends Line>(
  tx: Tx,
  lines: readonly L[],
  stored: readonly L[] = [],
): (L & { id?: string })[] {
  const left = [...stored]
  const idOf = (isSame: (line: L) => boolean) => {
    const place = left.findIndex((line) => line.id && isSame(line))
    return place < 0 ? undefined : left.splice(place, 1)[0].id
  }
  const content = (line: L) => JSON.stringify({ ...line, id: undefined })
  const known = lines.map((line) => line.id && idOf(({ id }) => id === line.id))
  const same = lines.map((line, place) => known[place] || idOf((other) => content(other) === content(line)))
  return lines.map((line, place) => ({
    ...line,
    id: same[place] || idOf(({ name }) => name === line.name) || tx.newUid().slice(-8),
  }))
}

/** The lists among a document's new values, with ids for their lines. */
export function listsWithIds(tx: Tx, { collection }: DocFamily, uid: string | undefined, values: object): DataMap {
  const stored = uid ? tx.getDoc(collection, uid)?.data : undefined
  const lists = Object.entries(values).filter(([, value]) => Array.isArray(value) && value.every(isMap))
  return Object.fromEntries(lists.map(([key, lines]) => [key, withIds(tx, lines, mapsIn(stored?.[key]))]))
}
