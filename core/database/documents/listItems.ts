import { asMap, isMap } from '../field.ts'

// Two devices that change different lines of one list both keep their change: a write names the lines that it changed.

/** By key, the ids of a list's changed elements. */
export type ListItems = Record<string, string[]>

/** A list's elements by their ids; none when it is no list, or an element has no id of its own. */
export function elementsById(value: unknown): Map<string, unknown> | undefined {
  if (!Array.isArray(value)) return undefined
  const elements = new Map(value.map((element) => [isMap(element) ? element.id : undefined, element]))
  const hasIds = elements.size === value.length && [...elements.keys()].every((id) => typeof id === 'string' && id)
  return hasIds ? (elements as Map<string, unknown>) : undefined
}

/** The ids of the elements in which two versions of a list differ; none where only the whole list can be sent. */
export function changedItems(before: unknown, after: unknown): string[] | undefined {
  const [old, now] = [elementsById(before), elementsById(after)]
  if (!old || !now) return undefined
  const differs = (id: string) => JSON.stringify(old.get(id)) !== JSON.stringify(now.get(id))
  return [...new Set([...old.keys(), ...now.keys()])].filter(differs)
}

/** What two edits of a document have changed together. A list that either of them wrote whole stays whole. */
export function joinItems(first: Record<string, unknown>, second: Record<string, unknown>): ListItems | undefined {
  const [a, b] = [first, second].map(({ keys, items }) => ({
    keys: keys as string[],
    items: asMap(items) as ListItems,
  }))
  const isPartial = (key: string) => [a, b].every(({ keys, items }) => !keys.includes(key) || items[key])
  const names = Object.keys({ ...a.items, ...b.items }).filter(isPartial)
  const joined = names.map((key) => [key, [...new Set([...(a.items[key] ?? []), ...(b.items[key] ?? [])])]])
  return joined.length > 0 ? Object.fromEntries(joined) : undefined
}

/** The stored list with these elements as the written one has them; the written list where the two cannot be merged. */
export function mergeList(stored: unknown, written: unknown, ids: readonly string[]): unknown {
  const [old, now] = [elementsById(stored), elementsById(written)]
  if (!old || !now) return written
  for (const id of ids) {
    if (now.has(id)) old.set(id, now.get(id))
    else old.delete(id)
  }
  return [...old.values()]
}
