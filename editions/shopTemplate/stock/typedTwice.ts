import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { docsBetween } from '#core/database/documents/familyDocs.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import type { Tx } from '#core/database/Tx.ts'
import { countedTwice, type GoodsBill, piecesOf, typedAgainWithin } from '#core/products/stock/typedTwice.ts'
import type { BooksKind } from '../BooksKind.ts'
import type { BooksBill } from '../bills/bill.ts'
import { accountsOf, addRecord } from '../records.ts'
import type { BooksReturn } from '../returns/return.ts'

interface Dated {
  date: number
  createdAt: number
}

/** What a record has moved in the stock, whatever its lines are like. */
function goodsOf<V extends Dated>({ prefix }: BooksKind, family: DocFamily<V>, record: Doc<V>): GoodsBill {
  const { godam, vodevu, stock } = accountsOf(prefix)
  const moved: [goods: string, quantity: number][] = []
  family.post?.(record, (book, key, amount) => {
    if ([godam, vodevu, stock].includes(book)) moved.push([key, amount])
  })
  return { at: Math.max(record.date, record.createdAt), pieces: piecesOf(moved) }
}

/**
 * Call it when a purchase or a bill is taken out of the books: of one that was typed twice the goods stay where they were
 * counted. The moves that this takes are those of the `occasion`.
 */
export function leaveWhereCounted<V extends Dated>(
  tx: Tx,
  kind: BooksKind,
  family: DocFamily<V>,
  bill: Doc<V>,
  partyOf: (bill: Doc<V>) => string,
  occasion = bill.uid,
): void {
  const near = docsBetween(tx, family, bill.date - typedAgainWithin, bill.date + typedAgainWithin)
  // what has come back has moved, so it is no other bill's twin
  const cameBack = ({ uid }: Doc<V>) => talliesOf(tx, accountsOf(kind.prefix).returned, `${uid}/`).size > 0
  const others = near.filter((other) => other.uid !== bill.uid && partyOf(other) === partyOf(bill) && !cameBack(other))
  const { stockMoves } = kind.families
  const found = countedTwice(
    goodsOf(kind, family, bill),
    others.map((other) => goodsOf(kind, family, other)),
    (item, since) =>
      docsBetween(tx, stockMoves, since + 1, Number.MAX_SAFE_INTEGER).filter((move) => kind.countedItem(move) === item),
  )
  for (const { goods, qty, count } of found) {
    const note = 'Do dafa likha tha, ginti theek thi'
    addRecord(tx, stockMoves, stockMoves.keyOf(`${occasion}_counted_${goods}`), { ...count, qty, note })
  }
}

/** The same for a bill that is cancelled, or whose goods all come back. Walk-in customers' bills are too much alike. */
export function leaveSoldWhereCounted(tx: Tx, kind: BooksKind, bill: BooksBill, back?: BooksReturn): void {
  const { bills, returns } = kind.families
  const returned = back && goodsOf(kind, returns, back).pieces
  const isWhole = [...goodsOf(kind, bills, bill).pieces].every(
    ([item, qty]) => !returned || returned.get(item) === -qty,
  )
  if (bill.cust && isWhole) leaveWhereCounted(tx, kind, bills, bill, ({ cust }) => cust, back?.uid)
}
