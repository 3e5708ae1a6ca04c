import { type DocOf, newestFirst } from '../../../core/database/documents/docFamily.ts'
import { listOf, looseInteger, looseText, optional } from '../../../core/database/field.ts'
import { booksFamily } from '../../books/records.ts'

const shadeFields = {
  /** empty for a formula that belongs to no customer */
  cust: looseText(),
  brand: looseText(),
  code: looseText(),
  name: looseText(),
  /** RRGGBB */
  color: looseText('F1E4C9'),
  product: looseText(),
  /** the pack that the tints are measured for */
  size: looseText('gallon'),
  /** name, quantity as free text, colour */
  tints: listOf({ n: looseText(), q: looseText(), c: optional(looseText()) }),
  note: looseText(),
  createdAt: looseInteger(),
}

/** Saved tint formulas. */
export const shades = booksFamily('hw_cfg', 'shade_', [shadeFields, {}], {
  tag: 'shade',
  order: newestFirst('createdAt'),
})

export type PaintShade = DocOf<typeof shades>

export const shadeDisplayName = ({ code, name }: Pick<PaintShade, 'code' | 'name'>): string =>
  [code, name].filter(Boolean).join(' ')
