import { alphabetical, type Doc } from '#core/database/documents/docFamily.ts'
import { type Fields, list, looseDecimal, looseInteger, looseText, type ValuesOf } from '#core/database/field.ts'
import { accountsOf, booksFamily, type Prefix } from '../records.ts'

const partyFields = {
  name: looseText(),
  phone: looseText(),
  /** what was owed when the khata began; below 0 for an advance */
  opening: looseDecimal(),
  note: looseText(),
  /** also the date of the opening balance */
  createdAt: looseInteger(),
}

const customerFields = { ...partyFields, kind: looseText() }
const supplierFields = { ...partyFields, company: looseText() }

export const tradeCustomerFields = {
  kind: looseText('retail'),
  address: looseText(),
  /** the most udhaar; 0 for no limit */
  limit: looseDecimal(),
  /** vehicles or building sites */
  sites: list<string>(looseText()),
}

export type BooksCustomer = Doc<ValuesOf<typeof customerFields>>
export type BooksSupplier = Doc<ValuesOf<typeof supplierFields>>
export type TradeCustomer = BooksCustomer & ValuesOf<typeof tradeCustomerFields> & { city?: string; salesman?: string }

export function customerFamily<Own extends Fields>(prefix: Prefix, own: Own) {
  const { receivable } = accountsOf(prefix)
  return booksFamily(`${prefix}_cfg`, 'cust_', [customerFields, own], {
    tag: 'cust',
    order: alphabetical('name'),
    keptOnRestore: ['opening'],
    post: (customer, post) => post(receivable, customer.uid, customer.opening),
  })
}

export function supplierFamily<Own extends Fields>(prefix: Prefix, side: 'sup' | 'dist', own: Own) {
  const { payable } = accountsOf(prefix)
  return booksFamily(`${prefix}_cfg`, `${side}_`, [supplierFields, own], {
    tag: side,
    order: alphabetical('name'),
    keptOnRestore: ['opening'],
    post: (supplier, post) => post(payable, supplier.uid, supplier.opening),
  })
}
