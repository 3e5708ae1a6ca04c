import { docFamily } from '../database/documents/docFamily.ts'
import { type Field, flag, looseDecimal, oneOf, text } from '../database/field.ts'

const packName: Field<string> = { read: (value) => (typeof value === 'string' && value) || 'Carton' }

/** The carton in which a product is also bought and sold: one document per product, keyed by the product's uid. */
export const packs = docFamily(
  'offers',
  'pk_',
  {
    k: oneOf('pack'),
    productUid: text(),
    name: packName,
    /** loose units in one pack */
    size: looseDecimal(1),
    /** sale rate of one pack */
    rate: looseDecimal(),
    /** wholesale rate of one pack; 0: the same as `rate` */
    wsRate: looseDecimal(),
    deleted: flag(),
  },
  { onRestore: 'overwrite', deletion: 'mark' },
)

export const packUid = (productUid: string): string => `pk_${productUid}`

export interface ProductPack {
  productUid: string
  name: string
  size: number
  rate: number
  wsRate: number
}

/** A pack that can be counted in: more than one unit, with a rate and a name. */
export const isUsablePack = (pack: ProductPack | undefined): pack is ProductPack =>
  !!pack && pack.size > 1 && pack.rate > 0 && pack.name.trim() !== ''
