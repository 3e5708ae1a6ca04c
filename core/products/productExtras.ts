import { docFamily } from '../database/documents/docFamily.ts'
import { flag, looseDecimal, oneOf, readFields, text, type ValuesOf } from '../database/field.ts'

const extraFields = {
  brand: text(),
  /** name in Urdu script, printed under the item */
  urdu: text(),
  dealer: looseDecimal(),
  /** the retail price printed on the packet */
  mrp: looseDecimal(),
  /** lowest rate allowed at the counter */
  minRate: looseDecimal(),
  rack: text(),
  maxStock: looseDecimal(),
  /** tax percent */
  gst: looseDecimal(),
  /** item discount in rupees */
  disc: looseDecimal(),
  /** quantity from which the wholesale rate applies */
  wsQty: looseDecimal(),
  desc: text(),
  season: text(),
  design: text(),
}

export type ProductExtras = ValuesOf<typeof extraFields>

/** What a shop may keep of a product beside its row: one document per product, keyed by the product's uid. */
export const extras = docFamily(
  'offers',
  'px_',
  { k: oneOf('px'), ...extraFields, deleted: flag() },
  { onRestore: 'overwrite' },
)

export const noExtras: Readonly<ProductExtras> = readFields(extraFields, {})

const names = Object.keys(noExtras) as (keyof ProductExtras)[]

export const sameExtras = (a: ProductExtras, b: ProductExtras): boolean => names.every((name) => a[name] === b[name])

export const hasExtras = (values: ProductExtras): boolean => !sameExtras(values, noExtras)

/** Only the extra fields of a record that may carry more, such as a stored document. */
export const onlyExtras = (values: ProductExtras): ProductExtras =>
  Object.fromEntries(names.map((name) => [name, values[name]])) as unknown as ProductExtras
