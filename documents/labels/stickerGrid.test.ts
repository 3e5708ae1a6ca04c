import { expect, test } from 'vitest'
import { readStickerSettings } from '#core/products/stickerSettings.ts'
import { tagPages } from './stickerGrid.ts'
import { describeTagLayout } from './stickerSummary.ts'

test.each([
  [{ on: false }, 19, 2, 'Purana A4 tag sheet (3 x 6). Sticker size / roll ke liye "Badlein"'],
  [{ on: true, w: 38, h: 25 }, 85, 3, '38 x 25 mm • A4 sheet • Classic'],
  [{ on: true, roll: true, cols: 3, design: 'side' }, 7, 3, '38 x 25 mm • Roll, 3 column • Side price'],
  [{ on: true, w: 5, h: 5, design: 'ticket' }, 12 * 23 + 1, 2, '15 x 10 mm • A4 sheet • Ticket'],
  [{ on: true, w: 120, h: 100 }, 0, 0, '120 x 100 mm • A4 sheet • Classic'],
])('%o: %i tags take %i pages', (layout, tags, pages, said) => {
  const settings = readStickerSettings(layout)
  expect(tagPages(settings, tags)).toBe(pages)
  expect(describeTagLayout(settings)).toBe(said)
})
