import { isReasonFor } from '../../closing/drawer.ts'
import { docsBetween } from '../../database/documents/familyDocs.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundTo3Decimals } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { products } from '../product.ts'
import { adjustStock } from '../productWrites.ts'
import { stockLosses } from './stockLoss.ts'

// A bill that leaves the books takes its goods along. Only of one that was typed twice they had never moved, and a count may
// have found that out before: then they lie where they were counted, and were no loss.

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

/**
 * A bill leaves the books while `others` of the same party stay. Gives the pieces that a count had missed, or found too much,
 * because one of these is the same bill, each with that count.
 */
export function countedTwice<Count extends { qty: number }>(
  { at, pieces }: GoodsBill,
  others: readonly GoodsBill[],
  countsOf: (goods: string, since: number) => readonly Count[],
): { goods: string; qty: number; count: Count }[] {
  const twins = others.filter((other) => {
    return other.pieces.size === pieces.size && [...pieces].every(([goods, qty]) => other.pieces.get(goods) === qty)
  })
  if (twins.length === 0) return []
  const since = Math.max(at, Math.min(...twins.map((twin) => twin.at)))
  return [...pieces].flatMap(([goods, qty]) => {
    const counts = countsOf(goods, since)
    const count = counts.find((found) => isReasonFor(-qty, found.qty))
    // what another bill has explained already is no difference any more
    const left = sumOf(counts, (found) => found.qty)
    return count && isReasonFor(-qty, left) ? [{ goods, qty, count }] : []
  })
}

/** For goods whose stock is a figure of their product: call it when the bill's goods have moved back. */
export function leaveWhereCounted(tx: Tx, bill: GoodsBill, others: readonly GoodsBill[]): void {
  const countsOf = (goods: string, since: number) => {
    const counts = docsBetween(tx, stockLosses, since + 1, Number.MAX_SAFE_INTEGER)
    const ofGoods = counts.filter(({ productUid }) => productUid === goods)
    const known = [tx.find(products, 'uid', goods)?.corrected ?? 0, ...ofGoods.map(({ corrected }) => corrected)]
    return ofGoods.map(({ corrected }, at) => ({ qty: roundTo3Decimals(known[at] - corrected) }))
  }
  for (const { goods, qty } of countedTwice(bill, others, countsOf)) {
    const product = tx.find(products, 'uid', goods)
    if (product) adjustStock(tx, product.id, qty, 'Do dafa likha tha, ginti theek thi', 'RECOUNT')
  }
}
