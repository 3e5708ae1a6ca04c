import { isReasonFor } from '../../closing/drawer.ts'
import { docsBetween } from '../../database/documents/familyDocs.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundTo3Decimals } from '../../formats/rounding.ts'
import { products } from '../product.ts'
import { adjustStock } from '../productWrites.ts'
import { stockLosses } from './stockLoss.ts'

// What was counted lay there, whatever the papers said. So a paper from before the count that is put right moves no goods, and
// they were no loss. Only of one that leaves the books nobody knows whether its goods went with it: the count tells that.

export interface GoodsBill {
  /** when it was typed in */
  at: number
  /** by goods; below 0 they went out */
  pieces: ReadonlyMap<string, number>
}

/** Half a day: what comes or goes each morning was not typed twice. */
export const typedAgainWithin = 43_200_000

export function piecesOf(moved: Iterable<readonly [goods: string, quantity: number]>): Map<string, number> {
  const pieces = new Map<string, number>()
  for (const [goods, quantity] of moved) pieces.set(goods, roundTo3Decimals((pieces.get(goods) ?? 0) + quantity))
  return pieces
}

/** Since when one of `others`, of the same party, is this very bill. None where it was not typed twice. */
export function twinSince({ at, pieces }: GoodsBill, others: readonly GoodsBill[]): number | undefined {
  const twins = others.filter((other) => {
    return other.pieces.size === pieces.size && [...pieces].every(([goods, qty]) => other.pieces.get(goods) === qty)
  })
  return twins.length > 0 ? Math.max(at, Math.min(...twins.map((twin) => twin.at))) : undefined
}

/**
 * Whether counts that have found so much, or missed it (below 0), knew already that these pieces had never moved. Much else may be
 * missing, too; but who finds far more than went out counts goods whose stock was never typed in.
 */
export const hasFound = (found: number, pieces: number): boolean =>
  pieces > 0 ? -found > pieces / 2 : isReasonFor(-pieces, found)

/** For goods whose stock is a figure of their product: call it when a bill's goods have moved back and `others` of its party stay. */
export function leaveTwinWhereCounted(tx: Tx, bill: GoodsBill, others: readonly GoodsBill[]): void {
  const at = twinSince(bill, others)
  const counts = at ? docsBetween(tx, stockLosses, at + 1, Number.MAX_SAFE_INTEGER) : []
  for (const [goods, qty] of bill.pieces) {
    const first = counts.findLast(({ productUid }) => productUid && productUid === goods)
    const product = first && tx.find(products, 'uid', goods)
    if (product && hasFound(product.corrected - first.corrected, qty))
      adjustStock(tx, product.id, qty, 'Bill theek kiya, ginti theek thi', 'RECOUNT')
  }
}
