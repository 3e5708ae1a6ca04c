import { asMap, decimal, type Field, flag, integer, oneOf, readFields, type ValuesOf } from '../database/field.ts'

const between = (field: Field<number>, least: number, most: number): Field<number> => ({
  read: (value) => Math.min(Math.max(field.read(value), least), most),
})

const fields = {
  /** off: the plain A4 sheet of 3 by 6 tags */
  on: flag(),
  /** label width and height in millimetres */
  w: between(decimal(38), 15, 120),
  h: between(decimal(25), 10, 100),
  /** a roll, one row of labels a page, instead of an A4 sheet */
  roll: flag(),
  /** labels in one row of the roll */
  cols: between(integer(1), 1, 4),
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
  font: between(decimal(7), 5, 14),
  bold: flag(true),
}

/** The layout of barcode stickers. */
export type StickerSettings = ValuesOf<typeof fields>

export const readStickerSettings = (map?: unknown): StickerSettings => readFields(fields, asMap(map))
