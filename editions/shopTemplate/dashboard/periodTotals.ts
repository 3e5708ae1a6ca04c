import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { BooksStore } from '../BooksStore.ts'
import { type BooksBill, billNet, billProfit, goodsSale, isCash } from '../bills/bill.ts'
import type { BooksReturn } from '../returns/return.ts'

/** What was sold, less what came back. `cash`, `udhaar` and `other` add up to `sale`. */
export interface PeriodTotals {
  bills: number
  sale: number
  profit: number
  udhaar: number
  cash: number
  /** what was paid by card or online */
  other: number
}

export function totalsOf(
  books: BooksStore,
  bills: readonly BooksBill[],
  returns: readonly BooksReturn[],
): PeriodTotals {
  const totals = { bills: bills.length, sale: 0, profit: 0, udhaar: 0, cash: 0, other: 0 }
  for (const bill of bills) {
    const net = billNet(bill)
    const paid = Math.min(bill.paid, net)
    totals.sale += net
    totals.profit += billProfit(bill)
    totals.udhaar += net - paid
    totals[isCash(bill.method) ? 'cash' : 'other'] += paid
  }
  for (const goods of returns) {
    const paidBack = books.kind.returnTotal(goods)
    totals.sale -= paidBack
    totals.profit += sumOf(returnedGoods(books, goods), ({ sale, cost }) => sale - cost)
    totals[books.kind.isSetOff(goods) ? 'udhaar' : 'cash'] -= paidBack
  }
  return totals
}

/** The bills of a period that are not cancelled, newest first. */
export const periodBills = (books: BooksStore, range: DateRange): BooksBill[] =>
  datedIn(books.bills.rows, range).filter(({ cancelled }) => !cancelled)

/** What customers brought back in a period, whenever it was sold. */
export const periodReturns = (books: BooksStore, range: DateRange): BooksReturn[] =>
  datedIn(books.returns.rows, range).filter(({ kind }) => kind !== books.kind.supplierSide)

export const periodTotals = (books: BooksStore, range: DateRange): PeriodTotals =>
  totalsOf(books, periodBills(books, range), periodReturns(books, range))

/** The records of a period, out of a list that has the newest first. Both ends belong to the period. */
export function datedIn<R extends { date: number }>(records: readonly R[], { start, end }: DateRange): R[] {
  const found: R[] = []
  for (const record of records) {
    if (record.date < start) break
    if (record.date <= end) found.push(record)
  }
  return found
}

/** Goods of one line of a bill. Of what came back, quantity and amounts are below 0. */
export interface SoldGoods {
  item: string
  name: string
  /** in base units */
  qty: number
  /** after their share of the bill's discount, without freight and GST */
  sale: number
  cost: number
  /** the paint shade, in hardware */
  shade?: string
  /** missing for goods that came back without one */
  bill?: BooksBill
  isReturn?: true
}

/** What came back with a customer's return. Its GST was no sale, and is none now. */
export function returnedGoods(books: BooksStore, goods: BooksReturn): SoldGoods[] {
  const bill = books.bills.get(goods.bill)
  const sale = bill ? goodsSale(bill) : 0
  const untaxed = bill?.tax && sale > 0 ? sale / (sale + bill.tax) : 1
  return books.kind.returnedLines(goods).map((back) => {
    const { item, name, qty, amount } = back
    const ofItem = bill?.lines.filter((line) => line.item === item) ?? []
    const sold = ofItem.find(({ unit, price }) => unit === back.unit && price === back.price) ?? ofItem.at(0)
    const figures = { qty: -qty, sale: -amount * untaxed, cost: -qty * (back.cost ?? sold?.cost ?? 0) }
    return { item, name, ...figures, shade: sold?.shade, bill, isReturn: true }
  })
}
