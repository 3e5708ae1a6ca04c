import type { Doc } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import type { Tx } from '#core/database/Tx.ts'
import { type PriceChange, priceChangeOf } from '#core/purchases/priceChange.ts'
import type { BooksKind } from '../BooksKind.ts'
import { ratesBefore } from '../items/rates.ts'
import type { BooksPurchase } from './purchase.ts'

/**
 * Goods take what a purchase says of them (`given`). Those of which it says nothing any more were on it by mistake, and get
 * back what they had before.
 */
export function givePrices<Goods extends object>(
  tx: Tx,
  { goods: family, families }: BooksKind,
  purchase: BooksPurchase,
  goods: readonly string[],
  given: (goods: Doc<Goods>) => Partial<Goods>,
): void {
  const prices: Record<string, PriceChange> = {}
  for (const id of new Set([...goods, ...Object.keys(purchase.prices ?? {})])) {
    const stored = liveDoc(tx, family, id) as Doc<Goods> | undefined
    if (!stored) continue
    const earlier = purchase.prices?.[id]
    const written = goods.includes(id) ? given(stored) : ratesBefore(stored, earlier!)
    changeDoc(tx, family, id, written)
    if (goods.includes(id)) prices[id] = priceChangeOf(stored, written, earlier)
  }
  changeDoc(tx, families.purchases, purchase.uid, { prices })
}
