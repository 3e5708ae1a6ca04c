import { quantityText } from '#core/formats/numberText.ts'
import type { StickerSettings } from '#core/products/stickerSettings.ts'

export const stickerDesigns: Readonly<Record<StickerSettings['design'], string>> = {
  classic: 'Classic',
  side: 'Side price',
  ticket: 'Ticket',
}

/** Width and height of the label in millimetres. */
export const stickerSize = ({ w, h }: Pick<StickerSettings, 'w' | 'h'>): string =>
  `${quantityText(w)} x ${quantityText(h)}`

/** What the shop has set up, in one line. */
export function describeTagLayout(layout: StickerSettings): string {
  if (!layout.on) return 'Purana A4 tag sheet (3 x 6). Sticker size / roll ke liye "Badlein"'
  const paper = layout.roll ? `Roll, ${layout.cols} column` : 'A4 sheet'
  return `${stickerSize(layout)} mm • ${paper} • ${stickerDesigns[layout.design]}`
}
