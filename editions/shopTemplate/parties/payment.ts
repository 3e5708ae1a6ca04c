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

/** How money is paid to a supplier or received on a khata. */
export const paymentMethods = ['cash', 'cheque', 'online', 'card'] as const

const methodLabels = new Map([
  ['cash', 'Cash'],
  ['udhaar', 'Udhaar'],
  ['card', 'Card'],
  ['online', 'Online'],
  ['cheque', 'Cheque'],
])

export const methodLabel = (method: string): string => methodLabels.get(method) ?? method

export const methodChoices = paymentMethods.map((value: string) => ({ value, label: methodLabel(value) }))
