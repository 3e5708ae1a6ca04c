import { type DateRange, dayKey } from '../formats/dates.ts'
import { customerPayments, supplierPayments } from '../khata/partyPayment.ts'
import { purchaseBills } from '../purchases/purchaseBill.ts'
import { billAddOns, billAddOnsUid } from '../sales/billAddOns.ts'
import { saleExtras, saleExtrasUid } from '../sales/saleExtras.ts'
import { salesOfPeriod } from '../sales/saleQueries.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { dayClosings, openingCash } from './dayClosing.ts'
import { type CashRow, computeDayFigures, type DayFigures } from './dayFigures.ts'

/** The cash that a kind takes in and pays out by records of its own. */
export type OwnCash = (shop: ShopController, period: DateRange) => readonly CashRow[]

/** What came in, went out and was sold in any period. */
export function periodFigures(
  shop: ShopController,
  period: DateRange,
  opening = 0,
  ownCash: readonly OwnCash[] = [],
): DayFigures {
  shop.needHistory()
  return computeDayFigures(period, opening, {
    sales: salesOfPeriod(shop, period),
    addOnsOf: (uid) => shop.docs.get(billAddOns, billAddOnsUid(uid)),
    extrasOf: (uid) => shop.docs.get(saleExtras, saleExtrasUid(uid)),
    customerPayments: shop.docs.of(customerPayments).rows,
    expenses: shop.expenses.rows.map(({ dateTimestamp, amount }) => ({ at: dateTimestamp, amount })),
    supplierPayments: [
      ...shop.docs.of(supplierPayments).rows,
      ...shop.docs.of(purchaseBills).rows.map(({ at, paid }) => ({ at, amount: paid })),
    ],
    otherCash: ownCash.flatMap((cashOf) => cashOf(shop, period)),
  })
}

/** The cash that the drawer holds in the morning. */
const openingCashFor = (shop: ShopController, dayStart: number): number =>
  openingCash(shop.docs.of(dayClosings).rows, dayKey(dayStart))

/** The figures of one day, from its midnight to the next. */
export function dayFigures(
  shop: ShopController,
  dayStart: number,
  ownCash?: readonly OwnCash[],
  opening = openingCashFor(shop, dayStart),
): DayFigures {
  const next = new Date(dayStart)
  next.setDate(next.getDate() + 1)
  return periodFigures(shop, { start: dayStart, end: next.getTime() - 1 }, opening, ownCash)
}
