import type { Doc, DocFamily } from '../database/documents/docFamily.ts'
import { liveDoc } from '../database/documents/documents.ts'
import { changeDoc } from '../database/documents/familyDocs.ts'
import type { Tx } from '../database/Tx.ts'
import { asBefore, type PriceChange, type Purchase, priceChangeOf, writtenAlone } from './priceChange.ts'

/**
 * Goods take what a purchase says of them (`given`). Those of which it says nothing any more were on it by mistake, and get
 * back what they had before.
 */
export function givePrices<Goods extends object>(
  tx: Tx,
  [family, purchases]: readonly [goods: DocFamily<Goods>, purchases: DocFamily<Omit<Purchase, 'uid'>>],
  purchase: Purchase,
  goods: readonly string[],
  given: (goods: Doc<Goods>) => Partial<Goods>,
  before: (goods: Doc<Goods>, change: PriceChange<Doc<Goods>>) => Partial<Goods> = asBefore,
): void {
  const prices: Record<string, PriceChange> = {}
  const alone = writtenAlone(tx, purchases, purchase)
  for (const id of new Set([...goods, ...Object.keys(purchase.prices ?? {})])) {
    const stored = liveDoc(tx, family, id)
    if (!stored) continue
    const earlier = purchase.prices?.[id]
    const isBought = goods.includes(id)
    const written = isBought ? given(stored) : before(stored, alone(id) as PriceChange<Doc<Goods>>)
    changeDoc(tx, family, id, written)
    if (isBought) prices[id] = priceChangeOf<object>(stored, written, earlier)
  }
  changeDoc(tx, purchases, purchase.uid, { prices })
}
