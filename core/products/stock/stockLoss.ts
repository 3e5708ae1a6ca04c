import { type DocOf, docFamily, newestFirst } from '../../database/documents/docFamily.ts'
import { liveDoc } from '../../database/documents/documents.ts'
import { createDoc } from '../../database/documents/familyDocs.ts'
import { decimal, flag, integer, text } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import { type DateRange, isWithin } from '../../formats/dates.ts'
import { roundMoney, roundTo3Decimals } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import type { Product } from '../product.ts'
import { countLoss } from './countLoss.ts'

/** Goods that the shop has paid for and can no longer sell: thrown away, or missing at a count. */
export const stockLosses = docFamily(
  'offers',
  'sl_',
  {
    reason: text(),
    /** what they had cost; below 0 when a count found more than there should have been */
    cost: decimal(),
    at: integer(),
    /** of goods that were thrown away: it comes back with them */
    expiryDate: text(),
    /** of a count: the product, what a piece of it cost, and what counts had corrected in its stock before */
    productUid: text(),
    price: decimal(),
    corrected: decimal(),
    /** what lay there */
    counted: decimal(),
    /** More was found than the program had known of: the stock had not been typed in. */
    wasUntyped: flag(),
  },
  { load: 'history', onRestore: 'keep', order: newestFirst('at') },
)

type StockLoss = DocOf<typeof stockLosses>

/** Writes down what a write-off has cost the shop. With a key it is written down once, and can be taken back. */
export function noteStockLoss(tx: Tx, reason: string, cost: number, key?: string, expiryDate = ''): void {
  const loss = { reason, cost: roundMoney(cost), at: tx.now, expiryDate }
  if (loss.cost !== 0) createDoc(tx, stockLosses, loss, key && stockLosses.keyOf(key))
}

/** The money for it came back, if it was a loss at all. */
export function takeLossBack(tx: Tx, key: string): void {
  const loss = liveDoc(tx, stockLosses, stockLosses.keyOf(key))
  if (loss) noteStockLoss(tx, loss.reason, -loss.cost, `${key}_back`)
}

/** Writes down a count, with the product as it was before; also one without a cost, or the count before would have its pieces. */
export function noteCountLoss(tx: Tx, product: Product, difference: number, wasTyped: boolean): void {
  const { uid, purchasePrice, corrected, stockQuantity } = product
  const cost = roundMoney(-difference * purchasePrice)
  // Where another device has entered it, the quantity has to tell: of typed stock nobody finds twice as much.
  const wasUntyped = !wasTyped && difference > Math.max(stockQuantity, 0)
  const counted = roundTo3Decimals(stockQuantity + difference)
  const before = { productUid: uid, price: purchasePrice, corrected, counted, wasUntyped }
  createDoc(tx, stockLosses, { reason: 'Stock ginti', cost, at: tx.now, ...before })
}

/**
 * What was lost in a period. A count's own sum is what its device knew; what was really missing shows in what the next
 * count, or the product today, has as corrected.
 */
export function lossOf(shop: ShopController, period: DateRange): number {
  const next = new Map<string, number>()
  const foundBy = ({ productUid, price, corrected, cost }: StockLoss): number => {
    const known = next.get(productUid) ?? shop.products.byUid(productUid)?.corrected
    next.set(productUid, corrected)
    return known === undefined ? -cost / (price || 1) : known - corrected
  }
  const isNow = ({ at }: StockLoss) => isWithin(period, at)
  // the newest comes first
  const { rows } = shop.docs.of(stockLosses)
  const counts = rows
    .filter(({ productUid }) => productUid)
    .map((loss) => ({ ...loss, date: loss.at, qty: foundBy(loss) }))
  const ofProduct = Map.groupBy(counts, ({ productUid }) => productUid)
  const missing = countLoss(counts.filter(isNow), {
    ofItem: ({ productUid }) => ofProduct.get(productUid)!,
    costOf: ({ price }) => price,
    wasTyped: ({ productUid }) => !ofProduct.get(productUid)!.at(-1)!.wasUntyped,
  })
  const thrownAway = rows.filter((loss) => !loss.productUid && isNow(loss))
  return roundMoney(missing + sumOf(thrownAway, ({ cost }) => cost))
}
