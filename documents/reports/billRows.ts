import { type DateRange, isWithin } from '#core/formats/dates.ts'
import type { Sale } from '#core/sales/sale.ts'

const amounts = [
  'totalAmount',
  'discountAmount',
  'grandTotal',
  'amountPaid',
  'balanceDue',
  'totalCost',
  'totalProfit',
] as const

/**
 * The bills that a period made or took back, as rows that add up to what it sold. What came back has a row of its own,
 * below zero and dated with its return, so that a report of an earlier period never changes.
 */
export const billRows = (sales: readonly Sale[], period: DateRange): Sale[] =>
  sales
    .flatMap((sale) => {
      const back = { ...sale, timestamp: sale.returnedAt || sale.timestamp }
      for (const key of amounts) back[key] = -sale[key] || 0
      return [{ ...sale, isReturned: false }, ...(sale.isReturned ? [back] : [])]
    })
    .filter(({ timestamp }) => isWithin(period, timestamp))
    .sort((a, b) => b.timestamp - a.timestamp)
