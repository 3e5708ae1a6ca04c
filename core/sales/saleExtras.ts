import { type DocOf, docFamily, newestFirst } from '../database/documents/docFamily.ts'
import { flag, looseDecimal, mapOf, text } from '../database/field.ts'

/** Offers, credit notes, exchanges and the earlier balance behind a bill: one document per sale that has any of it. */
export const saleExtras = docFamily(
  'offers',
  'sx_',
  {
    /** titles of the offers whose discount the bill took */
    offer: text(),
    offerAmt: looseDecimal(),
    /** what was taken off the goods, by the product's uid; the rest of the bill's discount is on all of them alike */
    discountOn: mapOf(looseDecimal()),
    /** the credit note spent on the bill, and how much of it */
    cnUsed: text(),
    cnAmt: looseDecimal(),
    /** the bill came back whole, and what it took is on the note again */
    cnBack: flag(),
    /** the bill that an exchange ended; this bill's own number when everything came back and no new bill was made */
    exFrom: text(),
    /** what had been paid on that bill */
    exCredit: looseDecimal(),
    /** how much of that stayed in the bank */
    exBank: looseDecimal(),
    /** how much of it a credit note had paid, and which one */
    exNoteAmt: looseDecimal(),
    exNote: text(),
    /** what the goods that stayed with the customer were worth on it */
    exKept: looseDecimal(),
    /** cash paid back at the exchange, or the credit note given instead */
    refund: looseDecimal(),
    /** it was not paid back from the drawer */
    refundByBank: flag(),
    cnIssued: text(),
    /** what the customer owed before this bill */
    prevDue: looseDecimal(),
    /** the six keys of the exchange that made this bill, moved here when all its goods came back at a later one */
    firstExFrom: text(),
    firstExCredit: looseDecimal(),
    firstExKept: looseDecimal(),
    firstRefund: looseDecimal(),
    firstRefundByBank: flag(),
    firstCnIssued: text(),
  },
  { load: 'history', order: newestFirst('updatedAt'), lookups: ['cnUsed'] },
)

export type SaleExtras = DocOf<typeof saleExtras>

export const saleExtrasUid = (saleUid: string): string => `sx_${saleUid}`

export type Exchange = Pick<SaleExtras, 'exFrom' | 'exCredit' | 'exKept' | 'refund' | 'refundByBank' | 'cnIssued'>

/** The exchanges that a bill tells of, oldest first: the one that made it, the one at which all its goods came back. */
export function exchangesOf(extras: SaleExtras | undefined): Exchange[] {
  if (!extras) return []
  const { firstExFrom: exFrom, firstExCredit: exCredit, firstExKept: exKept } = extras
  const { firstRefund: refund, firstRefundByBank: refundByBank, firstCnIssued: cnIssued } = extras
  return [{ exFrom, exCredit, exKept, refund, refundByBank, cnIssued }, extras].filter((exchange) => exchange.exFrom)
}

/** The drawer of an earlier day depends on the exchange that made a bill, so a later one must not overwrite it. */
export function firstExchange(extras: SaleExtras | undefined): Partial<SaleExtras> {
  if (!extras?.exFrom) return {}
  const { exFrom, exCredit, exKept, refund, refundByBank, cnIssued } = extras
  return {
    firstExFrom: exFrom,
    firstExCredit: exCredit,
    firstExKept: exKept,
    firstRefund: refund,
    firstRefundByBank: refundByBank,
    firstCnIssued: cnIssued,
  }
}
