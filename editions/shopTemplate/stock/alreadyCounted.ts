import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { docsBetween, removeDoc } from '#core/database/documents/familyDocs.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { type GoodsBill, hasFound, piecesOf, twinSince, typedAgainWithin } from '#core/products/stock/alreadyCounted.ts'
import type { BooksKind } from '../BooksKind.ts'
import type { BooksBill } from '../bills/bill.ts'
import { accountsOf, addRecord } from '../records.ts'
import type { BooksReturn } from '../returns/return.ts'

interface Dated {
  date?: number
  createdAt: number
}

/** On a shelf, which is a place or a batch. */
interface Moved {
  shelf: string
  goods: string
  loc?: string
  qty: number
}

/** What a record has moved in the stock, whatever its lines are like. */
function movedBy<V>({ goodsOn }: BooksKind, family: DocFamily<V>, record: Doc<V>, sign = 1): Moved[] {
  const moved: Moved[] = []
  family.post?.(record, (book, key, amount) => {
    const goods = goodsOn(book, key)
    if (goods) moved.push({ ...goods, shelf: `${book}/${key}`, qty: sign * amount })
  })
  return moved
}

const typedAt = ({ date = 0, createdAt }: Dated) => Math.max(date, createdAt)

const goodsOf = <V extends Dated>(kind: BooksKind, family: DocFamily<V>, record: Doc<V>): GoodsBill => ({
  at: typedAt(record),
  pieces: piecesOf(movedBy(kind, family, record).map(({ goods, qty }) => [goods, qty])),
})

/**
 * Call it when the books had too much since a record was typed in `at` that time, and have it no more. Where that `isCertain` it
 * was missing at the first count of its shelf; else it was if counts had found that out. The moves that this takes are those of
 * the `occasion`.
 */
function leaveWhereCounted(
  tx: Tx,
  kind: BooksKind,
  tooMuch: readonly Moved[],
  { at, occasion, isCertain = false }: { at: number; occasion: string; isCertain?: boolean },
): void {
  const { stockMoves } = kind.families
  const shelves = [...Map.groupBy(tooMuch, ({ shelf }) => shelf).values()]
    .map((moved) => ({ ...moved[0], qty: roundTo3Decimals(sumOf(moved, ({ qty }) => qty)) }))
    .filter(({ qty }) => qty !== 0)
  // most corrections are of prices
  const moves = shelves.length > 0 ? docsBetween(tx, stockMoves, at + 1, Number.MAX_SAFE_INTEGER) : []
  for (const { shelf, goods, loc, qty } of shelves) {
    const counts = moves.filter((move) => kind.countedItem(move) === goods)
    const isOfShelf = (count: (typeof moves)[number]) =>
      count.all || movedBy(kind, stockMoves, count).some((one) => one.shelf === shelf)
    // what another bill has explained already is no difference any more
    const found = sumOf(counts, (one) => one.qty)
    const count = isCertain
      ? counts.findLast((one) => !one.uid.includes(mark) && isOfShelf(one))
      : hasFound(found, qty) && counts.find((one) => hasFound(one.qty, qty))
    if (!count) continue
    const uid = stockMoves.keyOf(`${occasion}${mark}${count.uid}${loc ?? ''}`)
    const missed = roundTo3Decimals(qty + (removeDoc(tx, stockMoves, uid)?.qty ?? 0))
    const note = 'Bill theek kiya, ginti theek thi'
    if (missed !== 0) addRecord(tx, stockMoves, uid, { ...count, ...(loc && { loc }), qty: missed, note })
  }
}

/** In the keys of these moves. */
const mark = '_counted_'

/** Who corrects a record moves no goods. */
export function leaveCorrectedWhereCounted<V extends Dated>(
  tx: Tx,
  kind: BooksKind,
  family: DocFamily<V>,
  before: Doc<V>,
  after: Doc<V>,
): void {
  const moved = [...movedBy(kind, family, before), ...movedBy(kind, family, after, -1)]
  // what only changes its shelf moves there
  const left = piecesOf(moved.map(({ goods, qty }) => [goods, qty]))
  const shelves = [...Map.groupBy(moved, ({ shelf }) => shelf).values()]
  const tooMuch = shelves.map((same) => {
    const [{ goods }, qty, all] = [same[0], sumOf(same, (one) => one.qty), left.get(same[0].goods) ?? 0]
    const own = qty * all > 0 ? Math.sign(all) * Math.min(Math.abs(qty), Math.abs(all)) : 0
    left.set(goods, all - own)
    return { ...same[0], qty: own }
  })
  // they stay when the record goes
  leaveWhereCounted(tx, kind, tooMuch, { at: typedAt(before), occasion: `was_${before.uid}`, isCertain: true })
}

/** For a return that is deleted. */
export function leaveDeletedWhereCounted<V extends Dated>(tx: Tx, kind: BooksKind, family: DocFamily<V>, gone: Doc<V>) {
  leaveWhereCounted(tx, kind, movedBy(kind, family, gone), { at: typedAt(gone), occasion: gone.uid })
}

/** For a purchase or a bill, whose goods may have gone with it, unless it was typed twice. */
export function leaveTwinWhereCounted<V extends Dated>(
  tx: Tx,
  kind: BooksKind,
  family: DocFamily<V>,
  bill: Doc<V>,
  partyOf: (bill: Doc<V>) => string,
  occasion = bill.uid,
): void {
  const { date = bill.createdAt } = bill
  const near = docsBetween(tx, family, date - typedAgainWithin, date + typedAgainWithin)
  // what has come back has moved, so it is no other bill's twin
  const cameBack = ({ uid }: Doc<V>) => talliesOf(tx, accountsOf(kind.prefix).returned, `${uid}/`).size > 0
  const others = near.filter((other) => other.uid !== bill.uid && partyOf(other) === partyOf(bill) && !cameBack(other))
  const at = twinSince(
    goodsOf(kind, family, bill),
    others.map((other) => goodsOf(kind, family, other)),
  )
  if (at) leaveWhereCounted(tx, kind, movedBy(kind, family, bill), { at, occasion })
}

/** The same for a bill that is cancelled, or whose goods all come back. Walk-in customers' bills are too much alike. */
export function leaveSoldWhereCounted(tx: Tx, kind: BooksKind, bill: BooksBill, back?: BooksReturn): void {
  const { bills, returns } = kind.families
  const returned = back && goodsOf(kind, returns, back).pieces
  const isWhole = [...goodsOf(kind, bills, bill).pieces].every(
    ([item, qty]) => !returned || returned.get(item) === -qty,
  )
  if (bill.cust && isWhole) leaveTwinWhereCounted(tx, kind, bills, bill, ({ cust }) => cust, back?.uid)
}
