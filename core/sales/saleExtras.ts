import { type DocOf, docFamily } from '../database/documents/docFamily.ts'
import { looseDecimal, text } from '../database/field.ts'

/** Offers, credit notes, exchanges and the earlier balance behind a bill: one document per sale that has any of it. */
export const saleExtras = docFamily('offers', 'sx_', {
  /** titles of the offers whose discount the bill took */
  offer: text(),
  offerAmt: looseDecimal(),
  /** the credit note spent on the bill, and how much of it */
  cnUsed: text(),
  cnAmt: looseDecimal(),
  /** the bill that an exchange ended and this one took the place of */
  exFrom: text(),
  /** what had been paid on that bill */
  exCredit: looseDecimal(),
  /** cash paid back at the exchange, or the credit note given instead */
  refund: looseDecimal(),
  cnIssued: text(),
  /** what the customer owed before this bill */
  prevDue: looseDecimal(),
  /** what was given back when all of this bill's goods came back and no new bill was made */
  endRefund: looseDecimal(),
  endNote: text(),
})

export type SaleExtras = DocOf<typeof saleExtras>

export const saleExtrasUid = (saleUid: string): string => `sx_${saleUid}`
