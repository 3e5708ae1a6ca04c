/*
 * Checks the order and origin of the rows that rankSuggestions gives for four items and optional
 * recent texts.
 */
import { expect, test } from 'vitest'
import { rankSuggestions } from './rankSuggestions.ts'

const items = ['Sabz Chai', 'Machai', 'Chai Patti', 'Cheeni'].map((text) => ({ text, tag: 'Item' }))
const texts = (typed: string, recents: string[] = []) =>
  rankSuggestions(typed, recents, items).map((row) => `${row.from}: ${row.text}`)

test('an empty field offers what was typed before', () => {
  const recents = Array.from({ length: 12 }, (_, place) => `naam ${place}`)
  expect(texts(' ', recents)).toEqual(recents.slice(0, 8).map((text) => `recent: ${text}`))
})

test('recent texts come first, then words that begin with the letters, then the rest', () => {
  // The recent 'chai' is dropped because it equals the query, so picking it would change nothing.
  expect(texts('chai', ['chai', 'Doodh chai'])).toEqual([
    'recent: Doodh chai',
    'match: Sabz Chai',
    'match: Chai Patti',
    'match: Machai',
  ])
})

test('from three letters on the nearest thing is offered when nothing matches', () => {
  // Five letter pairs are shared out of 6 and 9, so the score is 10 / 15, about 0.67, over the
  // 0.38 needed.
  expect(texts('ch pati')).toEqual(['guess: Chai Patti'])
  expect(texts('xy')).toEqual([])
})
