import { isReasonFor } from '#core/closing/drawer.ts'
import { docsBetween } from '#core/database/documents/familyDocs.ts'
import { tally } from '#core/database/documents/tallies.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { BooksKind } from '../BooksKind.ts'
import { accountsOf, addRecord } from '../records.ts'

function stockOf(tx: Tx, { prefix }: BooksKind, item: string): number {
  const { godam, vodevu, stock } = accountsOf(prefix)
  return sumOf([godam, vodevu, stock], (book) => tally(tx, book, item))
}

/**
 * Takes a mistake out of the books: `undo` deletes or corrects a record. A count knows the truth: what it had missed, or found
 * too much, because of this record lies where it was counted, and was no loss. All other goods move with the record. The
 * moves that this takes are those of the `occasion`.
 */
export function undoStock<T>(
  tx: Tx,
  kind: BooksKind,
  { date, createdAt = date }: { date: number; createdAt?: number },
  occasion: string,
  undo: () => T,
): T {
  const { stockMoves } = kind.families
  const counts = docsBetween(tx, stockMoves, Math.max(date, createdAt) + 1, Number.MAX_SAFE_INTEGER)
  const byItem = [...Map.groupBy(counts, (move) => kind.countedItem(move))].flatMap(([item, found]) =>
    item ? [{ item, found, before: stockOf(tx, kind, item) }] : [],
  )
  const undone = undo()
  for (const { item, found, before } of byItem) {
    const moved = stockOf(tx, kind, item) - before
    const difference = sumOf(found, ({ qty }) => qty)
    if (!moved || !isReasonFor(moved, difference)) continue
    const distance = ({ qty }: { qty: number }) => Math.abs(qty - moved)
    const count = found.reduce((nearest, one) => (distance(one) < distance(nearest) ? one : nearest))
    const qty = roundTo3Decimals(-Math.sign(moved) * Math.min(Math.abs(moved), Math.abs(difference)))
    const note = 'Ghalat entry hat gayi'
    addRecord(tx, stockMoves, stockMoves.keyOf(`${occasion}_counted_${item}`), { ...count, qty, note })
  }
  return undone
}
