/*
 * Gathers the figures of one period from the shop's lists and hands them to `computeMobileDay`,
 * which makes the summary. Bills come through `salesBetween`, which searches the sorted sales; the
 * other documents are walked in full and picked by their own moment. Cash sales, refunds, expenses
 * and `wasooli` come ready from `periodFigures`.
 */
import type { DateRange } from '../records/DateRange.ts'
import { imeiUnits } from '../records/imeiRecord.ts'
import { installmentPlans } from '../records/installmentPlan.ts'
import { computeMobileDay, type MobileDaySummary } from '../records/mobileDay.ts'
import { supplierPayments } from '../records/partyPayment.ts'
import { purchaseBills } from '../records/purchaseBill.ts'
import { walletTxs } from '../records/walletTx.ts'
import { periodFigures } from './dayFigures.ts'
import type { ShopController } from './ShopController.ts'
import { salesBetween } from './salesBetween.ts'

/** What the phone shop sold, earned and took in a period. */
export function summarizeMobileDay(shop: ShopController, period: DateRange): MobileDaySummary {
  // Both ends belong to the period, as they do in `salesBetween`.
  const isWithin = (at: number) => at >= period.start && at <= period.end
  const figures = periodFigures(shop, period)
  // The items of returned sales drop out here; refunds are taken off `billCash` below.
  const kept = salesBetween(shop, period.start, period.end).filter((sale) => !sale.isReturned)
  const sum = <T>(records: readonly T[], at: (record: T) => number, amount: (record: T) => number) =>
    records.reduce((total, record) => (isWithin(at(record)) ? total + amount(record) : total), 0)
  // Bills of kind `imei` stay out of `supplierPaid`; cash paid for units is added up from the
  // units, as `cashPurchases`.
  const bills = shop.docs.of(purchaseBills).filter((bill) => bill.kind !== 'imei')
  const at = (record: { at: number }) => record.at
  return computeMobileDay({
    items: kept.flatMap((sale) => shop.saleItems.where('saleId', sale.id)),
    // Gives undefined for a product that the list does not hold.
    categoryOf: (productId) => shop.products.get(productId)?.category,
    loads: shop.docs.of(walletTxs).filter((tx) => tx.type === 'load' && isWithin(tx.createdAt)),
    billCash: figures.cashSale - figures.refunds,
    cashPurchases: sum(
      shop.docs.of(imeiUnits),
      (unit) => unit.addedAt,
      (unit) => unit.paidCash,
    ),
    expenses: figures.expenses,
    installments: sum(
      shop.docs.of(installmentPlans).flatMap((plan) => plan.payments),
      at,
      (payment) => payment.amount,
    ),
    customerPayments: figures.wasooli,
    supplierPaid:
      sum(shop.docs.of(supplierPayments), at, (payment) => payment.amount) + sum(bills, at, (bill) => bill.paid),
  })
}
