import { asMap, isMap } from '../field.ts'

// Two devices that change different lines of one list both keep their change: a write names the lines that it changed.

/** A list's elements by their ids; none when it is no list, or an element has no id of its own. */
function elementsById(value: unknown): Map<string, unknown> | undefined {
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
  const changed = [...new Set([...old.keys(), ...now.keys()])].filter(differs)
  // A new order of the lines is a change of the list itself.
  const merged = elementsById(mergeList(before, after, changed))
  return String([...merged!.keys()]) === String([...now.keys()]) ? changed : undefined
}

/** The stored list with these elements as the written one has them; the written list where the two cannot be merged. */
export function mergeList(stored: unknown, written: unknown, ids: readonly string[]): unknown {
  const [merged, now] = [elementsById(stored), elementsById(written)]
  if (!merged || !now) return written
  for (const id of ids) {
    if (now.has(id)) merged.set(id, now.get(id))
    else merged.delete(id)
  }
  return [...merged.values()]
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
