/*
 * Defines how a customer's payment is stored and what has to hold before one is added. addPayment
 * checks customer and amount inside the transaction, then creates the document; the family's post
 * adds the amount to the customer's tallies, from which balances come. A negative amount is money
 * handed back and is capped by the advance.
 */
import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { createDoc } from '#core/database/documents/familyDocs.ts'
import { looseDecimal, looseInteger, looseText, oneOf } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { exceeds, isPositive } from '#core/formats/tolerances.ts'
import { customerBooks, requireCustomer, storedBalance } from '../khata/customer.ts'

export const methodField = oneOf('cash', 'bank', 'jc', 'ep')
export type PaymentMethod = ReturnType<typeof methodField.read>

export const methodLabels: Record<PaymentMethod, string> = {
  cash: 'Cash',
  jc: 'JazzCash',
  ep: 'EasyPaisa',
  bank: 'Bank',
}

/** Each payment is a document of its own, so that it never competes with another device's change of the order. */
export const payments = docFamily(
  'xk_log',
  'pay_',
  {
    date: looseInteger(),
    cust: looseText(),
    /** below 0 an advance went back */
    amount: looseDecimal(),
    method: methodField,
    bank: looseText(),
    ref: looseText(),
    /** the order that it pays first; empty for a payment on account */
    ord: looseText(),
    note: looseText(),
    createdAt: looseInteger(),
  },
  {
    tag: 'pay',
    load: 'history',
    onRestore: 'keep',
    time: 'createdAt',
    order: newestFirst('date', 'createdAt'),
    indexes: { cust: ({ cust }) => [cust] },
    lookups: ['ord'],
    // The amount is posted with its sign, so a payback lowers the paid total without a branch of
    // its own, yet still counts as one record.
    post({ cust, amount }, post) {
      post(customerBooks.paid, cust, amount)
      post(customerBooks.records, cust, 1)
    },
  },
)

export type PrintPayment = DocOf<typeof payments>

export const methodText = ({ method, bank }: PrintPayment): string =>
  method === 'bank' && bank ? `Bank (${bank})` : methodLabels[method]

type NewPayment = Pick<PrintPayment, 'date' | 'cust' | 'amount' | 'method'> &
  Partial<Pick<PrintPayment, 'bank' | 'ref' | 'ord' | 'note'>>

export function addPayment(tx: Tx, payment: NewPayment, uid?: string): PrintPayment {
  requireCustomer(tx, payment.cust)
  if (!isPositive(Math.abs(payment.amount))) refuse('Raqam likhein')
  // The balance is what is owed, so an advance is a negative one: -500 gives 500 here, while 300
  // owed gives 0.
  const advance = Math.max(-storedBalance(tx, payment.cust), 0)
  // With 500 in advance, -700 is refused because 700 exceeds 500. A normal payment makes the left
  // side negative and passes at any size.
  if (exceeds(-payment.amount, advance)) refuse(`Is khate mein sirf ${amountText(advance)} jama hain`)
  // The payment is spread last, so that its own fields win over the empty defaults.
  return createDoc(tx, payments, { bank: '', ref: '', ord: '', note: '', ...payment }, uid)
}
