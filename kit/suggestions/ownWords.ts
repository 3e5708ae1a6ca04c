import { matchesSearch } from '../formats/matchesSearch.ts'
import type { SuggestionRow } from './rankSuggestions.ts'
import type { Suggestion } from './Suggestion.ts'

/** A word of the shop, or a record with what tells it from others. */
export type OwnWord = string | Suggestion

const wordsOf = new WeakMap<Element, readonly OwnWord[]>()

/** A field that asks for one of the shop's own words, such as a category, is offered these and nothing else. */
export const offerOwn = (field: Element, words: readonly OwnWord[]): unknown => wordsOf.set(field, words)

export const ownWords = (field: Element): readonly OwnWord[] | undefined => wordsOf.get(field)

const SHOWN = 8
/** Before a letter is typed, the first of more words than this say nothing. */
const SHORT = 40

const textOf = (word: OwnWord) => (typeof word === 'string' ? word : word.text).toLowerCase()

/** Words that begin with what is typed, then those that contain it; none when it is one of them. */
export function rankOwn(typed: string, words: readonly OwnWord[]): SuggestionRow[] {
  const query = typed.trim().toLowerCase()
  if (query === '' && words.length > SHORT) return []
  if (words.some((word) => textOf(word) === query)) return []
  const matches = matchesSearch(query)
  const found = words.filter((word) => (typeof word === 'string' ? matches(word) : matches(word.text, word.detail)))
  const begins = (word: OwnWord) => Number(textOf(word).startsWith(query))
  return found
    .toSorted((a, b) => begins(b) - begins(a))
    .slice(0, SHOWN)
    .map((word) => ({ ...(typeof word === 'string' ? { text: word } : word), from: 'match' }))
}
