import { type DateRange, isWithin } from '../formats/dates.ts'
import { roundMoney } from '../formats/rounding.ts'
import type { BillAddOns } from '../sales/billAddOns.ts'
import { isBankMethod } from '../sales/billFigures.ts'
import { sumOfAmounts } from '../sales/namedAmount.ts'
import type { Sale } from '../sales/sale.ts'
import { exchangesOf, type SaleExtras } from '../sales/saleExtras.ts'

/** What came into the drawer and went out of it in a period, and what was sold. */
export interface DayFigures {
  opening: number
  cashSale: number
  /** paid on bills outside the drawer */
  cardOnline: number
  udhaarGiven: number
  wasooli: number
  expenses: number
  supplierPaid: number
  /** cash paid back for goods that were returned */
  refunds: number
  bills: number
  sales: number
  profit: number
  /** the cash that should be in the drawer */
  expected: number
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
}

/**
 * A bill's cash stays in the drawer of the day it was made, and what is paid back counts on the day of the return; all
 * other figures leave returned bills out. A bill made and returned in one period shows in neither row.
 */
export function computeDayFigures(period: DateRange, opening: number, records: DayRecords): DayFigures {
  const sum = (amounts: readonly Dated[]) =>
    amounts.reduce((total, { at, amount }) => (isWithin(period, at) ? total + amount : total), 0)
  const made = records.sales.filter((sale) => isWithin(period, sale.timestamp))
  const returned = records.sales.filter((sale) => sale.isReturned && isWithin(period, sale.returnedAt))
  const kept = made.filter((sale) => !sale.isReturned)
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
  const total = (amountOf: (sale: Sale) => number) => roundMoney(kept.reduce((all, sale) => all + amountOf(sale), 0))
  const figures = {
    opening: roundMoney(opening),
    cashSale: roundMoney(cashSale),
    cardOnline: total((sale) => paidOutsideDrawer(sale, records)),
    udhaarGiven: total((sale) => sale.balanceDue),
    wasooli: roundMoney(sum(records.customerPayments)),
    expenses: roundMoney(sum(records.expenses)),
    supplierPaid: roundMoney(sum(records.supplierPayments)),
    refunds: roundMoney(refunds),
    bills: kept.length,
    sales: total((sale) => sale.grandTotal),
    profit: total((sale) => sale.totalProfit),
  }
  const { wasooli, expenses, supplierPaid } = figures
  const expected = figures.opening + figures.cashSale + wasooli - expenses - supplierPaid - figures.refunds
  return { ...figures, expected: roundMoney(expected) }
}

const splitPart = (sale: Sale, { addOnsOf }: DayRecords) =>
  Math.min(sumOfAmounts(addOnsOf(sale.uid)?.pays ?? []), sale.amountPaid)

function paidOutsideDrawer(sale: Sale, records: DayRecords): number {
  if (!isBankMethod(sale.paymentMethod)) return splitPart(sale, records)
  return Math.max(sale.amountPaid - (records.extrasOf(sale.uid)?.cnAmt ?? 0), 0)
}

/** A return refunds from the drawer only what was paid in cash, not by credit note or account. */
function cashPaidBack(sale: Sale, records: DayRecords): number {
  if (isBankMethod(sale.paymentMethod)) return 0
  return Math.max(sale.amountPaid - splitPart(sale, records) - (records.extrasOf(sale.uid)?.cnAmt ?? 0), 0)
}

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
