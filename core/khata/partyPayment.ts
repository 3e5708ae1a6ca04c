import { type DocOf, docFamily, oldestFirst } from '../database/documents/docFamily.ts'
import { flag, listOf, looseDecimal, text } from '../database/field.ts'

/** Names the way of what did not pass through the drawer. */
export const wayText = ({ method }: { method: string }): string => (method === 'bank' ? 'Bank / JazzCash' : '')

/** Money received from a customer outside a sale; a negative amount was paid back. */
export const customerPayments = docFamily(
  'offers',
  'rp_',
  {
    customerUid: text(),
    customerName: text(),
    amount: looseDecimal(),
    at: looseDecimal(),
    /** `bank` does not pass through the drawer */
    method: text('cash'),
    note: text(),
    /** what of it was taken as installments, by the plan's uid */
    plans: listOf({ uid: text(), amount: looseDecimal() }),
    deleted: flag(),
  },
  { onRestore: 'keep', load: 'history', order: oldestFirst('at'), deletion: 'mark' },
)

export type CustomerPayment = DocOf<typeof customerPayments>

/** Money paid to a supplier outside a purchase bill; a negative amount came back. */
export const supplierPayments = docFamily(
  'offers',
  'sp_',
  {
    supplierUid: text(),
    supplierName: text(),
    amount: looseDecimal(),
    at: looseDecimal(),
    method: text('cash'),
    note: text(),
    deleted: flag(),
  },
  { onRestore: 'keep', load: 'history', order: oldestFirst('at'), deletion: 'mark' },
)

export type SupplierPayment = DocOf<typeof supplierPayments>
