import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { priceText } from '#kit/formats/money.ts'
import type { TradeStore } from '../BooksStore.ts'
import { baseQty, billNumberText } from '../bills/bill.ts'
import { billPartyName, customerName, supplierName } from '../parties/balances.ts'
import { shiftText } from './stockMove.ts'

export interface ItemHistoryLine {
  date: number
  /** `ret` came back from a customer, `sret` went back to a supplier, `adj` is a correction */
  kind: 'pur' | 'sale' | 'ret' | 'sret' | 'shift' | 'adj'
  /** what happened: "Purchase" */
  what: string
  /** the two lines of a short list */
  title: string
  detail: string
  /** the number of the bill, or the note */
  ref: string
  /** base units that came in (above 0) or went out; of a shift, those that were moved */
  qty: number
  party?: string
  /** of one base unit */
  rate?: number
  /** of a sale */
  site?: string
  bill?: string
}

/** "+5 pc", "-2 pc" */
export const signedQuantity = (qty: number, unit = ''): string => (qty > 0 ? '+' : '') + quantityText(qty, unit)

/** Every movement of an item but its opening stock, newest first. */
export const itemHistory = (books: TradeStore, id: string): ItemHistoryLine[] =>
  [bought, sold, moved, returned].flatMap((lines) => lines(books, id)).sort((a, b) => b.date - a.date)

const linesOf = <Line extends { item: string }>(record: { lines: Line[] }, id: string) =>
  record.lines.filter((line) => line.item === id)

const bought = (books: TradeStore, id: string): ItemHistoryLine[] =>
  books.purchases.where('item', id).flatMap((purchase) =>
    linesOf(purchase, id).map((line) => {
      const party = supplierName(books, purchase.sup)
      const rate = priceText(line.rate)
      return {
        date: purchase.date,
        kind: 'pur',
        what: 'Purchase',
        title: `Purchase • ${party}`,
        detail: dotted(quantityText(line.qty, line.unit), !books.hidesCost && rate),
        ref: purchase.billNo && `Bill ${purchase.billNo}`,
        qty: baseQty(line),
        party,
        rate: line.rate / line.f,
      }
    }),
  )

const sold = (books: TradeStore, id: string): ItemHistoryLine[] =>
  books.bills.where('item', id).flatMap((bill) =>
    (bill.cancelled ? [] : linesOf(bill, id)).map((line) => {
      const party = billPartyName(books, bill)
      const ref = billNumberText(books, bill)
      return {
        date: bill.date,
        kind: 'sale',
        what: 'Sale',
        title: `Sale • ${party}`,
        detail: `Bill ${ref}`,
        ref,
        qty: -baseQty(line),
        party,
        rate: line.price / line.f,
        site: bill.site,
        bill: bill.uid,
      }
    }),
  )

const moved = (books: TradeStore, id: string): ItemHistoryLine[] =>
  books.stockMoves.where('item', id).map(({ date, kind, loc, qty, note }) => {
    const what = kind === 'shift' ? shiftText(loc) : 'Stock theek kiya'
    return { date, kind: kind === 'shift' ? kind : 'adj', what, title: what, detail: note, ref: note, qty }
  })

const returned = (books: TradeStore, id: string): ItemHistoryLine[] =>
  books.returns.where('item', id).flatMap((goods) =>
    linesOf(goods, id).map((line) => {
      const { date, party, note } = goods
      const toSupplier = goods.kind === 'sup'
      const what = toSupplier ? 'Supplier ko wapas' : 'Customer se wapas'
      return {
        date,
        kind: toSupplier ? 'sret' : 'ret',
        what,
        title: what,
        detail: note,
        ref: note,
        qty: toSupplier ? -baseQty(line) : baseQty(line),
        party: toSupplier ? supplierName(books, party) : party ? customerName(books, party) : 'Walk-in',
        rate: line.rate / line.f,
      }
    }),
  )
