import { enqueue } from '../database/outbox.ts'
import { deleteRecord, enqueueEdit, findByName } from '../database/records.ts'
import { type Refused, refuse } from '../database/refusal.ts'
import type { Tx } from '../database/Tx.ts'
import { roundMoney } from '../formats/rounding.ts'
import { type Customer, customers, openKhataOf } from './party.ts'
import { settlePlans } from './planPayments.ts'

export const customerByName = (tx: Tx, name: string): Customer | undefined => findByName(tx, customers, name)

/** Whose an entry is. Who was deleted has no namesake in his place. */
export const customerOf = (tx: Tx, uid = '', name = ''): Customer | undefined =>
  uid ? tx.find(customers, 'uid', uid) : customerByName(tx, name)

/** On whose khata a bill goes: his whose it is, or that of the one who was entered anew under his name. */
export const customerToBill = (tx: Tx, uid = '', name = ''): Customer | undefined =>
  customerOf(tx, uid, name) ?? customerByName(tx, name)

export function addCustomer(tx: Tx, customer: Partial<Customer>): Customer {
  const stored = tx.insert(
    customers,
    customers.make({ createdAt: tx.now, ...customer, id: 0, uid: customer.uid || tx.newUid() }),
  )
  enqueue(tx, 'UPSERT', 'customer', stored.uid, {
    initialBalance: stored.balanceToGet,
    initialPurchases: stored.totalPurchases,
  })
  return stored
}

/**
 * Stores what was edited. `balanceChange` is what the user added to the balance that the form showed when it was
 * opened: sales and payments that came in meanwhile stay.
 */
export function updateCustomer(
  tx: Tx,
  id: number,
  edited: Partial<Omit<Customer, 'id' | 'uid' | 'balanceToGet' | 'totalPurchases' | 'createdAt'>>,
  balanceChange = 0,
): Customer | undefined {
  const stored = tx.get(customers, id)
  if (!stored) return undefined
  const uid = stored.uid || tx.newUid()
  const balanceToGet = roundMoney(stored.balanceToGet + balanceChange)
  const updated = tx.update(customers, id, { ...edited, uid, balanceToGet })!
  enqueueEdit(tx, customers, stored, updated)
  if (balanceChange !== 0) enqueue(tx, 'CUSTOMER_DELTA', 'customer', uid, { balance: balanceChange, purchases: 0 })
  return updated
}

/** Takes an amount off what the customer owes; a negative one puts it back. */
export function recordCustomerPayment(tx: Tx, id: number, amount: number): Customer | undefined {
  const stored = tx.get(customers, id)
  if (!stored || amount === 0) return stored
  let uid = stored.uid
  if (!uid) {
    uid = tx.newUid()
    enqueue(tx, 'UPSERT', 'customer', uid, {
      initialBalance: stored.balanceToGet,
      initialPurchases: stored.totalPurchases,
    })
  }
  enqueue(tx, 'CUSTOMER_DELTA', 'customer', uid, { balance: -amount, purchases: 0 })
  return tx.update(customers, id, { uid, balanceToGet: roundMoney(stored.balanceToGet - amount) })
}

export function deleteCustomer(tx: Tx, id: number): Refused | undefined {
  const customer = tx.get(customers, id)
  const refusal = customer && openKhataOf(customer)
  if (refusal) refuse(refusal)
  if (customer) settlePlans(tx, customer)
  return void deleteRecord(tx, customers, id)
}
