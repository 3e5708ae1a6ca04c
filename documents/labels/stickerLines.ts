import type { StickerSettings } from '../../core/products/stickerSettings.ts'
import type { Tag } from './Tag.ts'

export interface StickerLine {
  text: string
  /** points */
  size: number
  bold: boolean
}

/** the size of what counts less than the name */
export const smallSize = ({ font }: StickerSettings): number => Math.min(Math.max(font - 1, 4.5), 10)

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
