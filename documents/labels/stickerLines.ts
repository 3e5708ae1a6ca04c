import { sumOf } from '#core/formats/sumOf.ts'
import type { StickerSettings } from '#core/products/stickerSettings.ts'
import { lineHeight } from '../pdf/writeText.ts'
import type { Tag } from './Tag.ts'

interface StickerLine {
  text: string
  /** points */
  size: number
  bold: boolean
}

/** the size of what counts less than the name */
export const smallSize = ({ font }: StickerSettings): number => Math.min(Math.max(font - 1, 4.5), 10)

/** the size of the number under the bars */
export const codeSize = ({ font }: StickerSettings): number => Math.min(Math.max(font - 1.5, 4.5), 9)

/** What appears over the barcode, as far as the shop wants it and the product has it. */
export function stickerLines(layout: StickerSettings, shopName: string, tag: Tag): StickerLine[] {
  const { font, bold } = layout
  const sizeAndColour = [tag.variant?.size, tag.variant?.color].filter(Boolean).join(' / ')
  const lines: (StickerLine | false)[] = [
    layout.shop && { text: (shopName.trim() || 'Tallivo').toUpperCase(), size: smallSize(layout), bold: true },
    layout.name && { text: tag.name, size: font, bold },
    layout.brand && { text: tag.brand, size: smallSize(layout), bold: false },
    layout.size && { text: sizeAndColour, size: font, bold: true },
  ]
  return lines.filter((line) => line !== false).filter(({ text }) => text !== '')
}

/** millimetres between a label's edge and what is printed on it */
export const stickerMargin = 1.2
/** millimetres; a scanner misses lower bars */
const lowestBars = 3
const smallestFont = 5
const mmPerPoint = 25.4 / 72

/** The layout with its writing made smaller where that would leave no room for the bars. */
export function withRoomForBars(layout: StickerSettings, shopName: string, tag: Tag): StickerSettings {
  const sizes = [
    ...stickerLines(layout, shopName, tag).map(({ size }) => size),
    layout.price && layout.design !== 'side' ? layout.font + 1 : 0,
    layout.code ? codeSize(layout) : 0,
  ]
  // in points; the ticket's black band is higher than its text
  const gaps = layout.price && layout.design === 'ticket' ? 4 : 1
  const bars = layout.h - 2 * stickerMargin - (sumOf(sizes, (size) => size * lineHeight) + gaps) * mmPerPoint
  if (bars >= lowestBars || layout.font <= smallestFont) return layout
  return withRoomForBars({ ...layout, font: Math.max(layout.font - 0.5, smallestFont) }, shopName, tag)
}
