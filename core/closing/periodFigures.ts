import { type DateRange, dayStart, isWithin } from '../formats/dates.ts'
import { roundMoney } from '../formats/rounding.ts'
import { customerPayments, supplierPayments } from '../khata/partyPayment.ts'
import { purchaseBills } from '../purchases/purchaseBill.ts'
import { billAddOns, billAddOnsUid } from '../sales/billAddOns.ts'
import { saleExtras, saleExtrasUid } from '../sales/saleExtras.ts'
import { salesOfPeriod } from '../sales/saleQueries.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { storeClosings } from './dayClosing.ts'
import { computeDayFigures, type DayFigures, movementsOf } from './dayFigures.ts'
import { type Closing, dayRange, type Movement, openingOn } from './drawer.ts'

/** The cash that a kind takes in and pays out by records of its own; a movement's row is its label. */
export type OwnCash = (shop: ShopController, period: DateRange) => readonly Movement[]

/** Home asks after every sale, and a shop has the payments of years: only those of the period are looked at closely. */
function recordsOf(shop: ShopController, period: DateRange, ownCash: readonly OwnCash[]) {
  shop.needHistory()
  const isNow = ({ at }: { at: number }) => isWithin(period, at)
  return {
    sales: salesOfPeriod(shop, period),
    addOnsOf: (uid: string) => shop.docs.get(billAddOns, billAddOnsUid(uid)),
    extrasOf: (uid: string) => shop.docs.get(saleExtras, saleExtrasUid(uid)),
    customerPayments: shop.docs.of(customerPayments).rows.filter(isNow),
    expenses: shop.expenses.rows
      .filter(({ dateTimestamp }) => isWithin(period, dateTimestamp))
      .map(({ dateTimestamp: at, amount, method }) => ({ at, amount, method })),
    supplierPayments: [
      ...shop.docs.of(supplierPayments).rows.filter(isNow),
      ...shop.docs
        .of(purchaseBills)
        .rows.filter(isNow)
        .map(({ at, paid, method }) => ({ at, amount: paid, method })),
    ],
    own: ownCash.flatMap((cashOf) => cashOf(shop, period)),
  }
}

/** What came in, went out and was sold in any period. */
export const periodFigures = (
  shop: ShopController,
  period: DateRange,
  opening = 0,
  ownCash: readonly OwnCash[] = [],
): DayFigures => computeDayFigures(period, opening, recordsOf(shop, period, ownCash))

/** The cash with which a day begins, by the closings of the shop's kind. */
export const openingCashFor = (
  shop: ShopController,
  start: number,
  ownCash: readonly OwnCash[] = [],
  closings: readonly Closing[] = storeClosings(shop),
): number => openingOn(start, closings, (period) => movementsOf(period, recordsOf(shop, period, ownCash)))

/** The figures of one day, from its midnight to the next. */
export const dayFigures = (shop: ShopController, start: number, ownCash?: readonly OwnCash[]): DayFigures =>
  periodFigures(shop, dayRange(start), openingCashFor(shop, start, ownCash), ownCash)

/** What was too much on a closed day; below 0 it was missing. */
export const closingDifference = (shop: ShopController, closing: Closing, ownCash?: readonly OwnCash[]): number =>
  roundMoney(closing.counted - dayFigures(shop, dayStart(closing.day), ownCash).expected)
