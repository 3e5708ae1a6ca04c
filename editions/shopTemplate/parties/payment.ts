import { type Doc, newestFirst } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, type ValuesOf } from '#core/database/field.ts'
import { accountsOf, booksFamily, type Prefix } from '../records.ts'

const paymentFields = {
  date: looseInteger(),
  /** `cust` for money received, the kind's `supplierSide` for money paid */
  kind: looseText('cust'),
  party: looseText(),
  /** the vehicle or site that the money is for; empty for the whole khata */
  site: looseText(),
  /** below 0 it went the other way: an advance that was given back */
  amount: looseDecimal(),
  method: looseText('cash'),
  /** the number of a cheque or a transfer */
  ref: looseText(),
  note: looseText(),
  createdAt: looseInteger(),
}

export type BooksPayment = Doc<ValuesOf<typeof paymentFields>>

export function paymentFamily(prefix: Prefix, supplierSide: 'sup' | 'dist') {
  const { receivable, payable } = accountsOf(prefix)
  return booksFamily(`${prefix}_log`, 'pay_', [paymentFields, {}], {
    tag: 'pay',
    order: newestFirst('date', 'createdAt'),
    post: ({ kind, party, amount }, post) => {
      if (kind === 'cust') post(receivable, party, -amount)
      if (kind === supplierSide) post(payable, party, -amount)
    },
  })
}

/** The ways to pay in auto parts, hardware and pharmacy, by their stored names. */
const methods = Object.entries({
  cash: 'Cash',
  udhaar: 'Udhaar',
  cheque: 'Cheque',
  card: 'Card',
  online: 'Online',
}).map(([value, label]) => ({ value, label }))

export const methodLabel = (method: string): string => methods.find(({ value }) => value === method)?.label ?? method

/** How a bill is paid. */
export const billMethods = methods.filter(({ value }) => value !== 'cheque')

/** How money is paid to a supplier or received on a khata. */
export const paymentMethods = methods.filter(({ value }) => value !== 'udhaar')
