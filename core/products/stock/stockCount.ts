import { type DocOf, docFamily } from '../../database/documents/docFamily.ts'
import { upsertDoc } from '../../database/documents/documents.ts'
import { docsBetween } from '../../database/documents/familyDocs.ts'
import { docsWhere } from '../../database/documents/lookups.ts'
import { decimal, integer, mapOf, text } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import { quantityText } from '../../formats/numberText.ts'
import { roundTo3Decimals } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { deviceCode } from '../../sales/billNumber.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { type Product, products } from '../product.ts'
import { adjustStock } from '../productWrites.ts'
import { noteStockLoss } from './stockLoss.ts'

/**
 * What counts have corrected in a product's stock so far, by device. So a second person who counted the same shelf does not
 * take the missing pieces off once more.
 */
export const countCorrections = docFamily(
  'offers',
  'sc_',
  {
    productUid: text(),
    total: decimal(),
    /** the newest correction, and what each other device had corrected before it, as far as this one knew */
    last: decimal(),
    at: integer(),
    seen: mapOf(decimal()),
  },
  { load: 'history', onRestore: 'keep', lookups: ['productUid'] },
)

type CountCorrection = DocOf<typeof countCorrections>

/** What somebody counted, with what the program knew at that moment. */
export interface ProductCount {
  counted: number
  /** the stock, and what earlier counts had corrected in it */
  stock: number
  corrected: number
}

/** What lay on the shelf when it was counted, beside what should have lain there; less what others have corrected since. */
export const countDifference = ({ counted, stock, corrected }: ProductCount, correctedNow: number): number =>
  roundTo3Decimals(counted - stock - (correctedNow - corrected))

/** What counts have corrected in a product's stock, on all devices. */
export const correctedByCounts = (shop: ShopController, { uid }: Pick<Product, 'uid'>): number =>
  uid ? sumOf(shop.docs.of(countCorrections).where('productUid', uid), ({ total }) => total) : 0

/**
 * Corrects the stock by what was found missing or too much. What was sold or bought since the count stays so. It takes a
 * slice of the products, skips those deleted meanwhile, and gives how many it changed.
 */
export function applyStockCount(
  tx: Tx,
  counts: readonly (readonly [productId: number, count: ProductCount])[],
): number {
  let missing = 0
  const changed = counts.filter(([productId, count]) => {
    const product = tx.get(products, productId)
    if (!product) return false
    const corrections = product.uid ? docsWhere(tx, countCorrections, 'productUid', product.uid) : []
    const difference = countDifference(
      count,
      sumOf(corrections, ({ total }) => total),
    )
    if (difference === 0) return false
    const note = `Stock ginti (pehle ${quantityText(product.stockQuantity)}, gina ${quantityText(count.counted)})`
    adjustStock(tx, productId, difference, note, 'ADJUSTMENT')
    if (product.uid) addCorrection(tx, product.uid, difference, corrections)
    missing -= difference * product.purchasePrice
    return true
  })
  noteStockLoss(tx, 'Stock ginti', missing)
  return changed.length
}

function addCorrection(tx: Tx, productUid: string, last: number, known: readonly CountCorrection[]): void {
  const uid = countCorrections.keyOf(`${productUid}_${deviceCode(tx)}`)
  const before = known.find((correction) => correction.uid === uid)?.total ?? 0
  const values = { productUid, last, at: tx.now, seen: totalsOf(known), total: roundTo3Decimals(before + last) }
  upsertDoc(tx, countCorrections.write(values, uid))
}

const totalsOf = (corrections: readonly CountCorrection[]) =>
  Object.fromEntries(corrections.map(({ uid, total }) => [uid, total]))

const day = 86_400_000

/**
 * Two devices that had not heard of each other have both taken off what was missing. The later count is the one that holds:
 * its device takes the earlier one back.
 */
export function mendDoubleCounts(tx: Tx): void {
  const own = `_${deviceCode(tx)}`
  const recent = docsBetween(tx, countCorrections, tx.now - 7 * day, tx.now + day)
  for (const mine of recent.filter(({ uid }) => uid.endsWith(own))) {
    const all = docsWhere(tx, countCorrections, 'productUid', mine.productUid)
    const double = all.filter(
      (other) =>
        other.uid !== mine.uid &&
        other.total !== mine.seen[other.uid] &&
        mine.total !== other.seen[mine.uid] &&
        (other.at < mine.at || (other.at === mine.at && other.uid < mine.uid)),
    )
    const product = double.length > 0 ? tx.find(products, 'uid', mine.productUid) : undefined
    if (!product) continue
    const back = -sumOf(double, ({ last }) => last)
    adjustStock(tx, product.id, back, 'Stock ginti (do dafa gina gaya)', 'ADJUSTMENT')
    noteStockLoss(tx, 'Stock ginti', -back * product.purchasePrice)
    const total = roundTo3Decimals(mine.total + back)
    upsertDoc(tx, countCorrections.write({ total, seen: totalsOf(all) }, mine.uid))
  }
}
