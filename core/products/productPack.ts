import { docFamily } from '../database/documents/docFamily.ts'
import { type Field, flag, looseDecimal, oneOf, text } from '../database/field.ts'
import { isSameRate } from '../formats/tolerances.ts'
import { changeRateByPercent } from './productRates.ts'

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

export interface ProductPack {
  productUid: string
  name: string
  size: number
  rate: number
  wsRate: number
}

/**
 * Whether a pack's rate belongs to that of its units: a little less than they cost alone, or as much. Otherwise one of the
 * two was mistyped, and the other does not follow when it is corrected.
 */
export const packFits = (rate: number, units: number, unitRate: number): boolean =>
  rate >= 0.5 * units * unitRate && rate <= 1.2 * units * unitRate

/** What a pack is sold for once its units have another sale rate. */
export const packRateAfter = (
  { rate, size }: Pick<ProductPack, 'rate' | 'size'>,
  before: number,
  now: number,
): number =>
  now > 0 && !isSameRate(before, now) && packFits(rate, size, before)
    ? changeRateByPercent(rate, (now / before - 1) * 100, 1)
    : rate

/** A pack that can be counted in: more than one unit, with a rate and a name. */
export const isUsablePack = (pack: ProductPack | undefined): pack is ProductPack =>
  !!pack && pack.size > 1 && pack.rate > 0 && pack.name.trim() !== ''
