import { type DocOf, newestFirst } from '#core/database/documents/docFamily.ts'
import { changeDoc, createDoc, removeDoc } from '#core/database/documents/familyDocs.ts'
import { listOf, looseInteger, looseText, optional } from '#core/database/field.ts'
import type { Tx } from '#core/database/Tx.ts'
import { booksFamily, type Values } from '#editions/shopTemplate/records.ts'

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

/** What is mixed, whoever it is for. */
export type Formula = Omit<Values<PaintShade>, 'cust' | 'note' | 'createdAt'>

/** Stores a new formula, or writes over the one with this key. */
export function saveShade(tx: Tx, uid: string, cust: string, formula: Formula): PaintShade {
  const values = { ...formula, cust, note: '', createdAt: tx.now }
  return changeDoc(tx, shades, uid, values) ?? createDoc(tx, shades, values, uid)
}

export function deleteShade(tx: Tx, uid: string): void {
  removeDoc(tx, shades, uid)
}
