import { alphabetical, type DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseText, oneOf, type ValuesOf } from '#core/database/field.ts'
import { type AgencyBooks, agencyRecords, sumIn } from '../../access/record.ts'
import { stockBook } from '../../parties/supplier.ts'

export const itemKind = oneOf('stock', 'service')

const itemFields = {
  sku: looseText(),
  name: looseText(),
  kind: itemKind,
  category: looseText(),
  unit: looseText('pcs'),
  /** of the latest buy, or as typed */
  buy_rate: looseDecimal(),
  /** the moving average; 0 while there is none */
  avg_cost: looseDecimal(),
  sale_rate: looseDecimal(),
  low_alert: looseDecimal(),
  /** of the latest buy */
  supplier_id: looseText(),
  /** base64 */
  photo: looseText(),
  barcode: looseText(),
}

export type ItemValues = ValuesOf<typeof itemFields>

/** What the agency sells over its counter. The average cost follows from buys, which a restore leaves alone. */
export const inventoryItems = agencyRecords('jd_cfg', 'itm_', itemFields, {
  order: alphabetical('name'),
  keptOnRestore: ['avg_cost'],
})

export type InventoryItem = DocOf<typeof inventoryItems>

/** Opening stock and adjustments. */
export const stockMovements = agencyRecords(
  'jd_log',
  'iadj_',
  {
    item_id: looseText(),
    /** below 0 for goods that left */
    qty: looseDecimal(),
    reason: looseText(),
    /** of one unit */
    cost: looseDecimal(),
    date: looseText(),
  },
  { post: ({ item_id, qty }, post) => post(stockBook, item_id, qty) },
)

export const openingStockReason = 'Opening stock'

export const stockIsLeft = 'Pehle stock 0 karein (History → Stock Adjust).'

export const isService = ({ kind }: Pick<ItemValues, 'kind'>): boolean => kind === 'service'

export const itemUnitCost = (item: ItemValues): number => (item.avg_cost > 0 ? item.avg_cost : item.buy_rate)

/** Buys and movements less sales. Below 0 when two counters sold the same units; without meaning for a service. */
export const itemStock = (books: AgencyBooks, item: InventoryItem): number => sumIn(books, stockBook, item.uid)

/** What one unit costs once more have come in at this cost. Stock below 0 counts as none. */
export function averageCostWith(books: AgencyBooks, item: InventoryItem, quantity: number, cost: number): number {
  const held = Math.max(0, itemStock(books, item))
  return held > 0 ? (held * itemUnitCost(item) + quantity * cost) / (held + quantity) : cost
}
