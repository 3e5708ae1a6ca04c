import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, oneOf, paperNumber } from '#core/database/field.ts'
import { books, entryFields, paymentMode, postParties } from '../ledger/entries.ts'

const fields = {
  ...entryFields,
  dir: oneOf('out', 'in'),
  party: looseText(),
  amount: looseDecimal(),
  mode: paymentMode(),
  ref: looseText(),
  note: looseText(),
  /** how often it was edited */
  edits: looseInteger(),
  no: paperNumber(),
}

/** Money received from a party or paid to it. It belongs to the whole account, never to one ticket. */
export const payments = docFamily('zv_log', 'pay_', fields, {
  onRestore: 'keep',
  tag: 'pay',
  load: 'history',
  deletion: 'mark',
  order: newestFirst('date', 'createdAt'),
  post: (payment, post) => {
    postParties(post, payment.party)
    if (payment.no <= 0) post(books.unnumbered, seriesOf(payment), 1)
  },
})

export type AgencyPayment = DocOf<typeof payments>
export type Direction = 'in' | 'out'
export type PaymentValues = Pick<AgencyPayment, 'dir' | 'party' | 'amount' | 'mode' | 'date' | 'ref' | 'note'>

/** Receipts and payment vouchers are numbered apart. */
export const seriesOf = ({ dir }: { dir: Direction }): 'RV' | 'PV' => (dir === 'in' ? 'RV' : 'PV')
