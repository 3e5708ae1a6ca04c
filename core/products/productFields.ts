import { docFamily } from '../database/documents/docFamily.ts'
import { list, text } from '../database/field.ts'
import { type BusinessType, kinds } from '../kinds.ts'

/** Optional fields of the product form, in the form's order. */
export const productFields = [
  'urdu',
  'brand',
  'margin',
  'dealer',
  'mrp',
  'minrate',
  'rack',
  'maxstock',
  'wholesale',
  'expiry',
  'pack',
  'wsqty',
  'tax',
  'photo',
  'desc',
  'rental',
] as const

/** Optional fields of garment articles, in the order of their switches. */
export const garmentFields = ['brand', 'season', 'design', 'mrp', 'gws', 'minrate', 'rack', 'urdu'] as const

export type ProductFieldKey = (typeof productFields)[number] | (typeof garmentFields)[number]

const saada: readonly ProductFieldKey[] = ['wholesale', 'expiry', 'pack', 'photo', 'rental']

export const productFieldPresets: Readonly<Record<'saada' | 'darmiyana' | 'sab', readonly ProductFieldKey[]>> = {
  saada,
  darmiyana: [...saada, 'urdu', 'brand', 'mrp', 'minrate', 'rack', 'wsqty'],
  sab: productFields,
}

/** The switched-on fields: one document with one list, so that a field left out is off for every device. */
export const productFieldSwitches = docFamily('offers', 'st_fld', { on: list(text()) })
export const productFieldSwitchesUid = 'st_fld'

const garmentDefaults = [...saada, 'brand', 'season', 'design', 'mrp']

/** What is on until the shop has chosen. Always the same list, so that screens can follow it. */
export const defaultProductFields = (businessType: BusinessType): readonly string[] =>
  kinds[businessType].hasVariants ? garmentDefaults : saada
