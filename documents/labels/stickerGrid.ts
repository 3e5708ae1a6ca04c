import type { StickerSettings } from '#core/products/stickerSettings.ts'

/** millimetres */
const gap = 2
const sheet = { width: 210, height: 297, margin: 7 }

interface StickerGrid {
  /** millimetres, like all here */
  page: { width: number; height: number }
  margin: number
  gap: number
  columns: number
  rows: number
}

/** How the shop's stickers lie on their paper: one row a page on a roll, else as many as an A4 sheet holds. */
export function stickerGrid({ w, h, roll, cols }: StickerSettings): StickerGrid {
  if (roll) {
    return { page: { width: cols * w + (cols - 1) * gap, height: h }, margin: 0, gap, columns: cols, rows: 1 }
  }
  const howMany = (length: number, label: number, most: number) =>
    Math.min(Math.max(Math.floor((length - 2 * sheet.margin) / (label + gap)), 1), most)
  return {
    page: sheet,
    margin: sheet.margin,
    gap,
    columns: howMany(sheet.width, w, 20),
    rows: howMany(sheet.height, h, 40),
  }
}

const tagsOnPlainSheet = 18

/** The pages that so many tags take; on a roll its rows. */
export function tagPages(layout: StickerSettings, tags: number): number {
  const { columns, rows } = stickerGrid(layout)
  return Math.ceil(tags / (layout.on ? columns * rows : tagsOnPlainSheet))
}
