import { type Doc, newestFirst, type Post } from '#core/database/documents/docFamily.ts'
import {
  type Field,
  type Fields,
  listOf,
  looseDecimal,
  looseInteger,
  looseText,
  optional,
  paperNumber,
  strictFlag,
  type ValuesOf,
} from '#core/database/field.ts'
import { memoize } from '#core/database/memoize.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { BooksKind } from '../BooksKind.ts'
import type { BooksStore } from '../BooksStore.ts'
import { accountsOf, booksFamily, factor, type Prefix } from '../records.ts'
import { stockAt } from '../stock/stockMove.ts'

/** What the lines of bills, purchases and returns have in common. `qty` counts in `unit`, which holds `f` base units. */
export const goodsFields = { item: looseText(), name: looseText(), unit: looseText(), f: factor, qty: looseDecimal() }

export const baseQty = ({ qty, f }: { qty: number; f: number }): number => qty * f

/** The keys under which a document with lines is found: `books.bills.where('item', id)`. */
export const itemsOf = (record: { lines: readonly { item: string }[] }): string[] =>
  record.lines.map((line) => line.item)

export interface BooksBillLine extends ValuesOf<typeof goodsFields> {
  /** tells the lines of a quotation apart, which several people may edit */
  id?: string
  /** of one unit */
  price: number
  /** of one base unit, when it was sold */
  cost: number
  /** the part number, in auto parts */
  pno?: string
  /** the paint shade, in hardware */
  shade?: string
}

const billLines: Field<BooksBillLine[]> = listOf({
  id: optional(looseText()),
  ...goodsFields,
  price: looseDecimal(),
  cost: looseDecimal(),
  pno: optional(looseText()),
  shade: optional(looseText()),
})

/** What bills and quotations have in common. */
export const saleFields = {
  no: paperNumber(),
  date: looseInteger(),
  /** empty for a walk-in customer, who may have a typed name and phone */
  cust: looseText(),
  custName: looseText(),
  phone: looseText(),
  site: looseText(),
  /** the party kind whose rates were used */
  rate: looseText('retail'),
  lines: billLines,
  disc: looseDecimal(),
  /** freight that the customer pays */
  delivery: looseDecimal(),
  note: looseText(),
  createdAt: looseInteger(),
}

const billFields = {
  ...saleFields,
  method: looseText('cash'),
  paid: looseDecimal(),
  /** the cash that the customer handed over */
  given: looseDecimal(),
  /** the quotation it was made from */
  quote: looseText(),
  /** the place that the goods left */
  loc: looseText('vodevu'),
  by: looseText(),
  cancelled: strictFlag(),
  cancelledAt: optional(looseInteger()),
}

/** Auto parts and the pharmacy name the salesman; only auto parts has commissions, in percent, and GST. */
export type BooksBill = Doc<ValuesOf<typeof billFields>> & { salesman?: string; smPct?: number; tax?: number }

/** `postGoods` takes a bill's goods out of stock, in the kind's own way. */
export function billFamily<Own extends Fields, Index extends string = never>(
  prefix: Prefix,
  own: Own,
  postGoods: (bill: BooksBill, post: Post) => void,
  indexes?: Record<Index, (bill: BooksBill) => string[]>,
  postVersion = 1,
) {
  const { receivable } = accountsOf(prefix)
  return booksFamily(`${prefix}_ord`, 'bill_', [billFields, own], {
    tag: 'bill',
    order: newestFirst('date', 'no'),
    indexes,
    postVersion,
    post: (bill, post) => {
      if (bill.cancelled) return
      postGoods(bill, post)
      if (bill.cust) post(receivable, bill.cust, billUnpaid(bill))
    },
  })
}

export const postSoldGoods = (prefix: Prefix) => (bill: BooksBill, post: Post) => {
  for (const line of bill.lines) post(stockAt(prefix, bill.loc), line.item, -baseQty(line))
}

type Priced = Pick<BooksBillLine, 'qty' | 'price'>
type Sale = Pick<BooksBill, 'disc' | 'delivery' | 'tax'> & { lines: readonly Priced[]; cancelled?: boolean }

export const lineAmount = ({ qty, price }: Priced): number => roundRupees(qty * price)

export const subtotalOf = (sale: Pick<Sale, 'lines'>): number => sumOf(sale.lines, lineAmount)

/** The total of a bill or a quotation; 0 for a cancelled bill. */
export const billNet = (sale: Sale): number =>
  sale.cancelled ? 0 : Math.max(subtotalOf(sale) - sale.disc + sale.delivery + (sale.tax ?? 0), 0)

/** What a bill has brought for its goods. Freight and GST are passed on, and no discount is larger than the bill. */
export const goodsSale = (bill: Sale): number => (bill.cancelled ? 0 : billNet(bill) - bill.delivery - (bill.tax ?? 0))

export const billProfit = (bill: BooksBill): number =>
  bill.cancelled ? 0 : goodsSale(bill) - sumOf(bill.lines, (line) => baseQty(line) * line.cost)

export const billUnpaid = (bill: BooksBill): number => (bill.cancelled ? 0 : Math.max(billNet(bill) - bill.paid, 0))

/** What is paid at once of an udhaar bill is cash. */
export const isCash = (method: string): boolean => method === 'cash' || method === 'udhaar'

export const billChange = (bill: BooksBill): number => Math.max(bill.given - billNet(bill), 0)

/** What the kind calls it when the goods of a bill come back. */
export const takeBackOf = ({ words }: Pick<BooksKind, 'words'>): string => words.bill?.takeBack ?? 'Maal wapas'

export const billNumberText = ({ settings }: BooksStore, { no }: { no: number }): string =>
  seriesText(settings.prefix, no)

/** By a list's array, which is changed in place. */
const lastCounted = new WeakMap<object, { length: number; highest: number }>()

/** The number that the next document of this list will get, as far as this device knows. */
export const nextNumber = memoize(({ rows }: { rows: readonly { no: number }[] }): number => {
  const last = lastCounted.get(rows)
  // After a sale the list has one more, which stands first: the years behind it need not be read again.
  const isNextOne = last && rows.length === last.length + 1 && Math.trunc(rows[0].no) === last.highest + 1
  const highest = Math.trunc(isNextOne ? rows[0].no : rows.reduce((most, { no }) => Math.max(most, no), 0))
  lastCounted.set(rows, { length: rows.length, highest })
  return highest + 1
})
