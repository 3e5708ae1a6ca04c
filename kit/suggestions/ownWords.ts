import type { SuggestionRow } from './rankSuggestions.ts'

const wordsOf = new WeakMap<Element, readonly string[]>()

/** A field that asks for one of the shop's own words, such as a category, is offered these and nothing else. */
export const offerOwn = (field: Element, words: readonly string[]): unknown => wordsOf.set(field, words)

export const ownWords = (field: Element): readonly string[] | undefined => wordsOf.get(field)

/** Words that begin with what is typed, then those that contain it; none when it is one of them. */
export function rankOwn(typed: string, words: readonly string[]): SuggestionRow[] {
  const query = typed.trim().toLowerCase()
  if (words.some((word) => word.toLowerCase() === query)) return []
  const found = words.filter((word) => word.toLowerCase().includes(query))
  const begins = (word: string) => Number(word.toLowerCase().startsWith(query))
  return found
    .toSorted((a, b) => begins(b) - begins(a))
    .slice(0, 8)
    .map((text) => ({ text, from: 'match' }))
}
