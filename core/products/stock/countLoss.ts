import { dayKey } from '../../formats/dates.ts'
import { sumOf } from '../../formats/sumOf.ts'

interface Correction {
  date: number
  /** below 0 something was missing */
  qty: number
}

/** How a kind knows its corrections of an item's stock, the newest first, and what one piece of it had cost. */
interface Corrections<Move> {
  ofItem(move: Move): readonly Correction[]
  costOf(move: Move): number
  /** whether its stock had been typed in before it was first corrected */
  wasTyped(move: Move): boolean
}

/** What was missing or spoilt by these corrections, at cost; below 0 more was found. */
export const countLoss = <Move extends Correction>(moves: readonly Move[], known: Corrections<Move>): number =>
  sumOf(moves, (move) =>
    !known.wasTyped(move) && isFirstStock(move, known.ofItem(move)) ? 0 : -move.qty * known.costOf(move),
  )

/** Goods that were entered without their stock get it on the first day of their counts. That is no profit. */
function isFirstStock(move: Correction, all: readonly Correction[]): boolean {
  const day = dayKey(all.at(-1)?.date ?? move.date)
  return dayKey(move.date) === day && sumOf(all, ({ date, qty }) => (dayKey(date) === day ? qty : 0)) > 0
}
