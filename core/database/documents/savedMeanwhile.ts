import { isMap } from '../field.ts'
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

/** The lines without the others, each of which takes away one that equals it. */
function without(lines: readonly unknown[], others: readonly unknown[]): unknown[] {
  const left = others.map(textOf)
  return lines.filter((line) => {
    const place = left.indexOf(textOf(line))
    if (place >= 0) left.splice(place, 1)
    return place < 0
  })
}

/**
 * What a form shows after such a refusal: what the user has typed, and for the rest the record as it is now. `seen` and
 * `newer` are the form's values for the record as it was and as it is. A line that both have changed stands there twice.
 */
export function withNewer<T>(typed: T, seen: T, newer: T): T {
  if (Array.isArray(typed) && Array.isArray(seen) && Array.isArray(newer))
    return [...without(typed, without(seen, newer)), ...without(newer, seen)] as T
  if (isMap(typed) && isMap(seen) && isMap(newer)) {
    const keys = Object.keys({ ...newer, ...typed })
    return Object.fromEntries(keys.map((key) => [key, withNewer(typed[key], seen[key], newer[key])])) as T
  }
  return textOf(typed) === textOf(seen) ? newer : typed
}
