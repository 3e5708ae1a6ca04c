import type { Suggestion } from './Suggestion.ts'

export interface SuggestionRow extends Suggestion {
  /** typed here before, a matching record, the nearest thing when nothing matches, or what was typed as a new name */
  from: 'recent' | 'match' | 'guess' | 'new'
}

/** The rows to offer for what is typed: a few recent texts, then records whose words begin with it, then the rest. */
export function rankSuggestions(
  typed: string,
  recents: readonly string[],
  candidates: readonly Suggestion[],
): SuggestionRow[] {
  const query = typed.trim().toLowerCase()
  if (query === '') return recents.slice(0, 8).map(recentRow)
  const known = recents.filter((text) => text.toLowerCase() !== query && text.toLowerCase().includes(query))
  const rows = [...known.slice(0, 3).map(recentRow), ...matches(query, candidates)]
  return rows.length === 0 && query.length >= 3 ? guesses(query, candidates) : rows
}

const recentRow = (text: string): SuggestionRow => ({ text, from: 'recent' })

function matches(query: string, candidates: readonly Suggestion[]): SuggestionRow[] {
  const seen = new Set<string>()
  const atWordStart: SuggestionRow[] = []
  const inside: SuggestionRow[] = []
  for (const candidate of candidates) {
    const text = candidate.text.toLowerCase()
    const key = `${candidate.tag ?? ''}|${text}`
    if (text === '' || seen.has(key)) continue
    const startsWord = text.startsWith(query) || text.includes(` ${query}`)
    if (!startsWord && !text.includes(query) && !candidate.detail?.toLowerCase().includes(query)) continue
    seen.add(key)
    ;(startsWord ? atWordStart : inside).push({ ...candidate, from: 'match' })
    if (atWordStart.length === 7) break
  }
  return [...atWordStart, ...inside].slice(0, 7)
}

function guesses(query: string, candidates: readonly Suggestion[]): SuggestionRow[] {
  const near = candidates
    .map((candidate) => ({ candidate, score: suggestionSimilarity(query, candidate.text.toLowerCase()) }))
    .filter(({ score }) => score >= 0.38)
    .sort((a, b) => b.score - a.score)
  const byText = new Map<string, SuggestionRow>()
  for (const { candidate } of near) {
    const text = candidate.text.toLowerCase()
    if (!byText.has(text)) byText.set(text, { ...candidate, from: 'guess' })
    if (byText.size === 2) break
  }
  return [...byText.values()]
}

/** How alike two texts are, from 0 to 1, by the pairs of neighbouring letters they share. */
function suggestionSimilarity(a: string, b: string): number {
  const [pairsA, pairsB] = [suggestionBigrams(a), suggestionBigrams(b)]
  const total = pairsA.size + pairsB.size
  const shared = [...pairsA].filter((pair) => pairsB.has(pair)).length
  return total === 0 ? 0 : (2 * shared) / total
}

function suggestionBigrams(text: string): Set<string> {
  return new Set(Array.from({ length: Math.max(0, text.length - 1) }, (_, place) => text.slice(place, place + 2)))
}
