import { noteCount } from '#core/database/documents/countedSums.ts'
import { tally } from '#core/database/documents/tallies.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { TradeKind } from '../BooksKind.ts'
import { addRecord, neededRecord } from '../records.ts'
import { type BooksStockMove, type Place, stockAt } from './stockMove.ts'

const places: readonly Place[] = ['godam', 'vodevu']

interface StockEntry {
  item: string
  loc: Place
  /** in base units */
  qty: number
  note?: string
  date?: number
}

/** Moves goods from `loc` to the other place, also more than the books have there. */
export function shiftStock(tx: Tx, kind: TradeKind, uid: string, shift: StockEntry): BooksStockMove {
  neededRecord(tx, kind.families.items, shift.item, kind.words.item)
  if (!(shift.qty > 0)) refuse('Miqdar likhein')
  return addRecord(tx, kind.families.stockMoves, uid, { ...shift, kind: 'shift' })
}

type Count = Omit<StockEntry, 'loc'> & Partial<Pick<StockEntry, 'loc'>>

/**
 * Makes the stock of a place what was counted, or without a place the whole stock. Stores the difference to the stock as
 * it is now, if there is one.
 */
export function countStock(tx: Tx, kind: TradeKind, uid: string, count: Count): BooksStockMove | undefined {
  neededRecord(tx, kind.families.items, count.item, kind.words.item)
  if (!(count.qty >= 0)) refuse('Asal stock likhein')
  const sums = (count.loc ? [count.loc] : places).map((place) => [stockAt(kind.prefix, place), count.item] as const)
  const known = sumOf(sums, ([book, key]) => tally(tx, book, key))
  const qty = roundTo3Decimals(count.qty - known)
  if (qty === 0) return undefined
  const { stockMoves } = kind.families
  const move = addRecord(tx, stockMoves, uid, { ...count, qty, kind: 'adj', note: count.note || 'Ginti' })
  noteCount(tx, sums, stockMoves.collection, move.uid)
  return move
}
