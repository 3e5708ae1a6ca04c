import { type DateRange, isWithin } from '../formats/dates.ts'
import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import type { BillAddOns } from '../sales/billAddOns.ts'
import { paidParts } from '../sales/billFigures.ts'
import type { Sale } from '../sales/sale.ts'
import { exchangesOf, type SaleExtras } from '../sales/saleExtras.ts'
import { countIn } from '../sales/saleQueries.ts'

/** What came into the drawer and went out of it in a period, and what was sold. */
export interface DayFigures {
  opening: number
  cashSale: number
  /** paid on bills outside the drawer */
  cardOnline: number
  /** less what was taken off again for bills that came back */
  udhaarGiven: number
  wasooli: number
  expenses: number
  supplierPaid: number
  /** cash paid back for goods that were returned */
  refunds: number
  /** made in the period, and not taken back in it */
  bills: number
  /** below 0 when more came back than was sold; the same for the profit */
  sales: number
  profit: number
  /** what a kind takes in or pays out beside bills, payments and expenses; below 0 when it is paid out */
  otherCash: readonly CashRow[]
  /** the cash that should be in the drawer */
  expected: number
}

/** Cash that moved for one reason, such as phones bought or installments taken. */
export interface CashRow {
  label: string
  amount: number
}

interface Dated {
  at: number
  amount: number
}

interface DayRecords {
  /** at least the bills that were made or returned in the period */
  sales: readonly Sale[]
  addOnsOf(saleUid: string): Pick<BillAddOns, 'pays'> | undefined
  extrasOf(saleUid: string): SaleExtras | undefined
  customerPayments: readonly Dated[]
  expenses: readonly Dated[]
  supplierPayments: readonly Dated[]
  otherCash?: readonly CashRow[]
}

/**
 * A bill counts on the day it was made, and what comes back counts with a minus on the day of the return, so that no later
 * return changes a closed day. A bill made and returned in one period shows in no figure.
 */
export function computeDayFigures(period: DateRange, opening: number, records: DayRecords): DayFigures {
  const sum = (amounts: readonly Dated[]) =>
    amounts.reduce((total, { at, amount }) => (isWithin(period, at) ? total + amount : total), 0)
  const made = records.sales.filter((sale) => isWithin(period, sale.timestamp))
  const returned = records.sales.filter((sale) => sale.isReturned && isWithin(period, sale.returnedAt))
  const refundOf = exchangeRefunds([...made, ...returned], records)
  let cashSale = 0
  let refunds = 0
  for (const sale of made) cashSale += cashTaken(sale, records)
  for (const sale of returned) {
    const back = refundOf.get(sale.billNumber) ?? cashPaidBack(sale, records)
    const isHidden = isWithin(period, sale.timestamp) && !refundOf.has(sale.billNumber)
    const cancelled = isHidden ? Math.min(back, cashTaken(sale, records)) : 0
    cashSale -= cancelled
    refunds += back - cancelled
  }
  const counted = [...new Set([...made, ...returned])].map((sale) => [sale, countIn(period, sale)] as const)
  const total = (amountOf: (sale: Sale) => number) =>
    roundMoney(counted.reduce((all, [sale, count]) => all + count * amountOf(sale), 0))
  // an exchange leaves in the bank what had been paid there
  const leftInBank = sumOf(returned, (sale) => (refundOf.has(sale.billNumber) ? paidOutsideDrawer(sale, records) : 0))
  const figures = {
    opening: roundMoney(opening),
    cashSale: roundMoney(cashSale),
    cardOnline: roundMoney(total((sale) => paidOutsideDrawer(sale, records)) + leftInBank),
    udhaarGiven: total((sale) => sale.balanceDue),
    wasooli: roundMoney(sum(records.customerPayments)),
    expenses: roundMoney(sum(records.expenses)),
    supplierPaid: roundMoney(sum(records.supplierPayments)),
    refunds: roundMoney(refunds),
    bills: counted.filter(([, count]) => count > 0).length,
    sales: total((sale) => sale.grandTotal),
    profit: total((sale) => sale.totalProfit),
    otherCash: records.otherCash ?? [],
  }
  const { wasooli, expenses, supplierPaid, otherCash } = figures
  const other = sumOf(otherCash, ({ amount }) => amount)
  const expected = figures.opening + figures.cashSale + wasooli + other - expenses - supplierPaid - figures.refunds
  return { ...figures, expected: roundMoney(expected) }
}

const partsOf = (sale: Sale, { addOnsOf, extrasOf }: DayRecords) =>
  paidParts(sale, addOnsOf(sale.uid)?.pays, extrasOf(sale.uid)?.cnAmt)

const paidOutsideDrawer = (sale: Sale, records: DayRecords): number => partsOf(sale, records).bank

/** A return refunds from the drawer only what was paid in cash, not by credit note or account. */
const cashPaidBack = (sale: Sale, records: DayRecords): number => partsOf(sale, records).cash

/** What a bill brought into the drawer. What had been paid on an exchanged bill came in with that one. */
function cashTaken(sale: Sale, records: DayRecords): number {
  const madeBy = exchangesOf(records.extrasOf(sale.uid)).find(({ exFrom }) => exFrom !== sale.billNumber)
  return Math.max(cashPaidBack(sale, records) - (madeBy?.exCredit ?? 0), 0)
}

/** The cash that each exchange gave back, by the number of the bill that it ended. */
function exchangeRefunds(sales: readonly Sale[], records: DayRecords): Map<string, number> {
  const exchanges = sales.flatMap((sale) => exchangesOf(records.extrasOf(sale.uid)))
  return new Map(exchanges.map(({ exFrom, refund }) => [exFrom, refund]))
}
