/*
 * Checks how many tiles each section gets and that none is lost, doubled or moved.
 */
import { expect, test } from 'vitest'
import { dealTiles } from './dealTiles.ts'

// With 3 tiles for 2, 5 and 4, A takes 2, B the last one, and the empty C is dropped.
test.each([
  { tiles: 15, counts: [4, 5], dealt: { A: 4, B: 5, Aur: 6 } },
  { tiles: 3, counts: [2, 5, 4], dealt: { A: 2, B: 1 } },
  { tiles: 2, counts: [2], dealt: { A: 2 } },
])('$tiles tiles in sections of $counts', ({ tiles, counts, dealt }) => {
  const commands = Array.from({ length: tiles }, (_, place) => place)
  const sections = counts.map((count, place) => ({ title: 'ABC'[place]!, count }))
  const found = dealTiles(commands, sections)
  expect(Object.fromEntries(found.map((section) => [section.title, section.tiles.length]))).toEqual(dealt)
  expect(found.flatMap((section) => section.tiles)).toEqual(commands)
})
