import { alphabetical, type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { removeDoc } from '#core/database/documents/familyDocs.ts'
import { tally } from '#core/database/documents/tallies.ts'
import { looseDecimal, looseInteger, looseText } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'

export const customers = docFamily(
  'xk_cfg',
  'cust_',
  {
    name: looseText(),
    phone: looseText(),
    address: looseText(),
    /** above 0 the customer owed the shop */
    opening: looseDecimal(),
    note: looseText(),
    createdAt: looseInteger(),
  },
  { tag: 'cust', time: 'createdAt', order: alphabetical('name'), keptOnRestore: ['opening'] },
)

export type PrintCustomer = DocOf<typeof customers>

/** Tallies by customer. `records` counts his orders, cancelled ones too, and his payments. */
export const customerBooks = { work: 'xk.work', paid: 'xk.paid', bills: 'xk.bills', records: 'xk.records' }

export const customerInUse = 'Is customer ke bills / payments hain, delete nahi ho sakta'

export function requireCustomer(tx: Tx, uid: string): void {
  if (!liveDoc(tx, customers, uid)) refuse('Pehle customer chunein')
}

/** Above 0 he owes; below 0 the shop holds an advance. */
export const storedBalance = (tx: Tx, uid: string): number =>
  (liveDoc(tx, customers, uid)?.opening ?? 0) + tally(tx, customerBooks.work, uid) - tally(tx, customerBooks.paid, uid)

export function deleteCustomer(tx: Tx, uid: string): void {
  if (tally(tx, customerBooks.records, uid) > 0) refuse(customerInUse)
  if (!showsAsZero(storedBalance(tx, uid))) refuse('Pehle customer ka purana baqi (opening) 0 karein')
  removeDoc(tx, customers, uid)
}
