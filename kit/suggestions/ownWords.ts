import { plainLetters } from '#core/formats/texts.ts'
import { beginsSo, distanceFrom, inWords, matchesSearch, rowMarked } from '../formats/matchesSearch.ts'
import type { SuggestionRow } from './rankSuggestions.ts'
import type { Suggestion } from './Suggestion.ts'

/** A word of the shop, or a record with what tells it from others. */
export type OwnWord = string | Suggestion

const wordsOf = new WeakMap<Element, readonly OwnWord[]>()

/** A field that asks for one of the shop's own words, such as a category, is offered these and nothing else. */
export const offerOwn = (field: Element, words: readonly OwnWord[]): unknown => wordsOf.set(field, words)

export const ownWords = (field: Element): readonly OwnWord[] | undefined => wordsOf.get(field)

/** The name, and what tells it from others: a phone number, but not the balance behind it. */
const textsOf = ({ text, detail = '' }: Suggestion) => [text, detail.split('•')[0]]

const SHOWN = 8
/** Before a letter is typed, the first of more words than this say nothing. */
const SHORT = 40

const textOf = (word: OwnWord) => (typeof word === 'string' ? word : word.text)

/** Words that begin with what is typed, then those that contain it; none when it is one of them. */
export function rankOwn(typed: string, words: readonly OwnWord[]): SuggestionRow[] {
  const query = plainLetters(typed.trim())
  if (query === '' && words.length > SHORT) return []
  if (words.some((word) => plainLetters(textOf(word)) === query)) return []
  const matches = matchesSearch(query)
  const found = words.filter((word) => (typeof word === 'string' ? matches(word) : matches(...textsOf(word))))
  const distance = distanceFrom(query)
  const byDistance = Map.groupBy(found, (word) => distance([textOf(word)]))
  return [0, 1, 2]
    .flatMap((far) => byDistance.get(far) ?? [])
    .slice(0, SHOWN)
    .map((word) => ({ ...(typeof word === 'string' ? { text: word } : word), from: 'match' }))
}

/**
 * What is offered under a name for which a khata would be opened. Enter takes the first row where it begins so, and the last one
 * keeps what was typed.
 */
export function rankParties(typed: string, words: readonly OwnWord[]): { rows: SuggestionRow[]; highlighted: number } {
  const rows = rankOwn(typed, words)
  // nobody is called by a number: it is somebody's phone, or his shop's
  if (/^[\s+]*\d[\d\s-]*$/.test(typed)) return { rows, highlighted: rowMarked(rows, typed, textsOf) }
  if (rows.length === 0 || !inWords(typed) || !beginsSo(typed, [rows[0].text])) return { rows, highlighted: -1 }
  return { rows: [...rows, { text: typed.trim(), from: 'new', icon: 'user_add' }], highlighted: 0 }
}
