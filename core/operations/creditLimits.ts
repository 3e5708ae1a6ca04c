import { updateCustomer } from '../database/customers.ts'
import { upsertDoc } from '../database/documents.ts'
import type { Tx } from '../database/Tx.ts'
import { creditLimits } from '../records/creditLimit.ts'
import { customers } from '../records/party.ts'

/** Gives a customer an own udhaar limit; none brings back the shop's default, 0 means no limit. */
export function setCustomerCreditLimit(tx: Tx, customerId: number, limit?: number): void {
  const stored = tx.get(customers, customerId)
  const customer = stored?.uid ? stored : updateCustomer(tx, customerId, {})
  if (!customer) return
  upsertDoc(tx, creditLimits.write({ k: 'climit', limit: limit ?? -1, name: customer.name }, `cx_${customer.uid}`))
}
