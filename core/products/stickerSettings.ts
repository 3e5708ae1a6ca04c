import { asMap, decimal, flag, integer, oneOf, readFields, type ValuesOf, within } from '../database/field.ts'

const fields = {
  /** off: the plain A4 sheet of 3 by 6 tags */
  on: flag(),
  /** label width and height in millimetres */
  w: within(15, 120, decimal(38)),
  h: within(10, 100, decimal(25)),
  /** a roll, one row of labels a page, instead of an A4 sheet */
  roll: flag(),
  /** labels in one row of the roll */
  cols: within(1, 4, integer(1)),
  design: oneOf('classic', 'side', 'ticket'),
  /** what is printed on the label */
  shop: flag(true),
  name: flag(true),
  size: flag(true),
  price: flag(true),
  mrp: flag(),
  code: flag(true),
  brand: flag(),
  /** text size in points */
  font: within(5, 14, decimal(7)),
  bold: flag(true),
}

/** The layout of barcode stickers. */
export type StickerSettings = ValuesOf<typeof fields>

export const readStickerSettings = (map?: unknown): StickerSettings => readFields(fields, asMap(map))
