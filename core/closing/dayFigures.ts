import { type DateRange, isWithin } from '../formats/dates.ts'
import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import type { BillAddOns } from '../sales/billAddOns.ts'
import { paidParts, waysBack } from '../sales/billFigures.ts'
import type { Sale } from '../sales/sale.ts'
import { exchangesOf, type SaleExtras } from '../sales/saleExtras.ts'
import { countIn, totalIn } from '../sales/saleQueries.ts'
import { cashByRow, cashOf, type Movement } from './drawer.ts'

/** What came into the drawer and went out of it in a period, and what was sold. */
export interface DayFigures {
  opening: number
  cashSale: number
  /** what came in outside the drawer, less what went out there */
  cardOnline: number
  /** less what was taken off again for bills that came back */
  udhaarGiven: number
  wasooli: number
  expenses: number
  supplierPaid: number
  /** udhaar that customers paid, and what went to expenses and suppliers, also outside the drawer */
  collected: number
  spent: number
  /** cash paid back for goods that were sold before the period */
  refunds: number
  /** made in the period, and not taken back in it */
  bills: number
  /** below 0 when more came back than was sold; the same for the profit */
  sales: number
  profit: number
  /** what a kind takes in or pays out beside bills, payments and expenses; below 0 when it is paid out */
  otherCash: readonly { label: string; amount: number }[]
  /** the cash that should be in the drawer */
  expected: number
}

interface Payment {
  at: number
  amount: number
  method?: string
}

interface DayRecords {
  /** at least the bills that were made or returned in the period */
  sales: readonly Sale[]
  addOnsOf(saleUid: string): Pick<BillAddOns, 'pays'> | undefined
  extrasOf(saleUid: string): SaleExtras | undefined
  customerPayments: readonly Payment[]
  expenses: readonly Payment[]
  supplierPayments: readonly Payment[]
  /** of records that only one kind has; a row is a label, or one of the rows that all have */
  own?: readonly Movement[]
}

const sharedRows = ['cashSale', 'wasooli', 'expenses', 'supplierPaid', 'refunds']

/** The money that the records of the main shell moved in a period. */
export function movementsOf(period: DateRange, records: DayRecords): Movement[] {
  const paid = (row: string, payments: readonly Payment[], sign: 1 | -1) =>
    payments
      .filter(({ at }) => isWithin(period, at))
      .map(({ at, amount, method }) => ({ at, row, amount: sign * amount, isBank: method === 'bank' }))
  return [
    ...billMovements(period, records),
    ...paid('wasooli', records.customerPayments, 1),
    ...paid('expenses', records.expenses, -1),
    ...paid('supplierPaid', records.supplierPayments, -1),
    ...(records.own ?? []),
  ]
}

/** What comes back is paid back on the day of the return, the way it came, so that no return changes a closed day. */
function billMovements(period: DateRange, { sales, addOnsOf, extrasOf }: DayRecords): Movement[] {
  const partsOf = (sale: Sale) => paidParts(sale, addOnsOf(sale.uid)?.pays, extrasOf(sale.uid)?.cnAmt)
  const made = sales.filter((sale) => isWithin(period, sale.timestamp))
  const returned = sales.filter((sale) => sale.isReturned && isWithin(period, sale.returnedAt))
  const exchanges = [...made, ...returned].flatMap((sale) => exchangesOf(extrasOf(sale.uid)))
  const refunds = new Map(exchanges.map((exchange) => [exchange.exFrom, exchange]))
  // What had been paid on an exchanged bill came in with that one.
  const cashIn = (sale: Sale) => {
    const madeBy = exchangesOf(extrasOf(sale.uid)).find(({ exFrom }) => exFrom !== sale.billNumber)
    return Math.max(partsOf(sale).cash - (madeBy?.exCredit ?? 0), 0)
  }
  const sold = made.flatMap((sale): Movement[] => {
    const move = { at: sale.timestamp, row: 'cashSale' }
    return [
      { ...move, amount: cashIn(sale) },
      { ...move, amount: partsOf(sale).bank, isBank: true },
    ]
  })
  const paidBack = returned.flatMap((sale): Movement[] => {
    // An exchange leaves in the bank what had been paid there.
    const exchange = refunds.get(sale.billNumber)
    const { cash, bank } = exchange
      ? paidParts({ amountPaid: exchange.refund, paymentMethod: exchange.refundByBank ? 'Online' : 'Cash' })
      : waysBack(sale, addOnsOf(sale.uid)?.pays, extrasOf(sale.uid))
    const ofPeriod = isWithin(period, sale.timestamp) ? Math.min(cash, cashIn(sale)) : 0
    return [
      { at: sale.returnedAt, row: 'cashSale', amount: -ofPeriod },
      { at: sale.returnedAt, row: 'refunds', amount: ofPeriod - cash },
      { at: sale.returnedAt, row: 'refunds', amount: -bank, isBank: true },
    ]
  })
  return [...sold, ...paidBack]
}

/** A bill counts on the day it was made, and what comes back counts with a minus on the day of the return. */
export function computeDayFigures(period: DateRange, opening: number, records: DayRecords): DayFigures {
  const moved = movementsOf(period, records)
  const rows = cashByRow(moved)
  const cash = (row: string) => rows.get(row) ?? 0
  const paidOut = (row: string) => 0 - cash(row)
  const anyWay = (...names: string[]) =>
    roundMoney(sumOf(moved, ({ row, amount }) => (names.includes(row) ? amount : 0)))
  const total = (amountOf: (sale: Sale) => number) => totalIn(period, records.sales, amountOf)
  return {
    opening: roundMoney(opening),
    cashSale: cash('cashSale'),
    cardOnline: roundMoney(sumOf(moved, ({ amount, isBank }) => (isBank ? amount : 0))),
    udhaarGiven: total((sale) => sale.balanceDue),
    wasooli: cash('wasooli'),
    expenses: paidOut('expenses'),
    supplierPaid: paidOut('supplierPaid'),
    collected: anyWay('wasooli'),
    spent: 0 - anyWay('expenses', 'supplierPaid'),
    refunds: paidOut('refunds'),
    bills: records.sales.filter((sale) => countIn(period, sale) > 0).length,
    sales: total((sale) => sale.grandTotal),
    profit: roundMoney(total((sale) => sale.totalProfit) + sumOf(moved, ({ profit = 0 }) => profit)),
    otherCash: [...rows].flatMap(([label, amount]) => (sharedRows.includes(label) ? [] : [{ label, amount }])),
    expected: roundMoney(opening + cashOf(moved)),
  }
}
