import type { Customer } from '../records/party.ts'
import { roundMoney } from '../records/rounding.ts'
import { madeOnce } from './madeOnce.ts'
import type { ListView } from './RecordList.ts'
import type { ShopController } from './ShopController.ts'

interface Receivable {
  total: number
  /** who owes something */
  customers: number
}

const added = madeOnce((customers: ListView<Customer>): Receivable => {
  const owing = customers.rows.filter((customer) => customer.balanceToGet > 0)
  return {
    total: roundMoney(owing.reduce((sum, { balanceToGet }) => sum + balanceToGet, 0)),
    customers: owing.length,
  }
})

/** What the customers owe the shop. Money paid in advance by one does not lessen what another owes. */
export const totalReceivable = (shop: ShopController): Receivable => added(shop.customers)
