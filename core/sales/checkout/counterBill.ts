import { type BillAmounts, type BillFigures, billFigures } from '../billFigures.ts'
import { type BillLine, linesCost, linesTotal } from '../billLine.ts'
import type { OfferResult } from '../offers/offerDiscount.ts'

/** A bill as the counter hands it over. */
export interface CounterBill extends Omit<BillAmounts, 'subtotal' | 'cost' | 'noteRemaining'> {
  /** the sale's key, made before the user presses, so that the same press twice stores one bill */
  uid: string
  lines: readonly BillLine[]
  customer: string
  remarks: string
  salesman: string
  mrpSave: number
  /** the estimate that is being billed */
  estimate: string
  /** the credit note to be spent and what the user was shown as left on it */
  creditNote?: { uid: string; remaining: number }
  /** what the running offers give on these lines */
  offer: OfferResult
  warrantyMonths: number
  discountWithinProfit: boolean
}

/** The bill's figures as the checkout shows them and as they are stored. */
export const counterBillFigures = (bill: CounterBill): BillFigures =>
  billFigures({
    ...bill,
    subtotal: linesTotal(bill.lines),
    cost: linesCost(bill.lines),
    noteRemaining: bill.creditNote?.remaining ?? 0,
  })
