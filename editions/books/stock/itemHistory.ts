/*
 * Builds the movement list of one stock item from purchases, bills, stock moves and returns. Each
 * source is looked up by the item, its matching lines become rows of one shape with a signed
 * quantity, and the four lists are merged by date. Nothing is stored, so the list is worked out
 * anew on each call.
 */
import { quantityText } from '../../../core/formats/numberText.ts'
import { money } from '../../../kit/formats/money.ts'
import type { TradeStore } from '../BooksStore.ts'
import { baseQty, billNumberText } from '../bills/bill.ts'
import { billPartyName, supplierName } from '../parties/balances.ts'
import { dotted } from '../records.ts'
import { otherPlace, type Place, placeLabel, placeOf } from './stockMove.ts'

export interface ItemHistoryLine {
  date: number
  title: string
  detail: string
  /** base units that came in (above 0) or went out; of a shift, those that were moved */
  qty: number
  place: Place | 'shift'
}

/** Every movement of an item but its opening stock, newest first. */
export function itemHistory(books: TradeStore, id: string): ItemHistoryLine[] {
  // A record can hold other items beside this one, or this one on several lines; each matching
  // line gives a row of its own.
  const linesOf = <Line extends { item: string }>(record: { lines: Line[] }) =>
    record.lines.filter((line) => line.item === id)
  const bought = books.purchases.where('item', id).flatMap((purchase) =>
    linesOf(purchase).map((line) => ({
      date: purchase.date,
      title: `Purchase • ${supplierName(books, purchase.sup)}`,
      detail: dotted(
        quantityText(line.qty, line.unit),
        !books.hidesCost && money(line.rate, { decimals: Number.isInteger(line.rate) ? 0 : 2 }),
      ),
      qty: baseQty(line),
      place: placeOf(purchase.loc),
    })),
  )
  // A cancelled bill gives no row at all, rather than a sale and its opposite.
  const bills = books.bills.where('item', id).filter((bill) => !bill.cancelled)
  const sold = bills.flatMap((bill) =>
    linesOf(bill).map((line) => ({
      date: bill.date,
      title: `Sale • ${billPartyName(books, bill)}`,
      detail: `Bill ${billNumberText(books, bill)}`,
      qty: -baseQty(line),
      place: placeOf(bill.loc),
    })),
  )
  // The quantity is taken over with the sign it was stored with, and a shift reads from `loc` to
  // the other place.
  const moved = books.stockMoves.where('item', id).map(({ date, kind, loc, qty, note }): ItemHistoryLine => {
    const title = kind === 'shift' ? `${placeLabel(loc)} → ${placeLabel(otherPlace(loc))}` : 'Stock theek kiya'
    return { date, title, detail: note, qty, place: kind === 'shift' ? 'shift' : placeOf(loc) }
  })
  const returned = books.returns.where('item', id).flatMap((goods) =>
    linesOf(goods).map((line) => ({
      date: goods.date,
      title: goods.kind === 'sup' ? 'Supplier ko wapas' : 'Customer se wapas',
      detail: goods.note,
      qty: goods.kind === 'sup' ? -baseQty(line) : baseQty(line),
      place: placeOf(goods.loc),
    })),
  )
  // The sort is stable, so rows of one date stay in the order purchases, sales, moves, returns.
  return [...bought, ...sold, ...moved, ...returned].sort((a, b) => b.date - a.date)
}
