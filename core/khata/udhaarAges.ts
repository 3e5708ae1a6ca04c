import { nameKey } from '../formats/texts.ts'
import { isPositive, showsAsZero } from '../formats/tolerances.ts'
import { goodsSoldAt } from '../sales/returns/goodsSoldAt.ts'
import { walkInCustomer } from '../sales/sale.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { openBills, unpaidOf } from './openBills.ts'
import type { Customer } from './party.ts'
import { customerPayments } from './partyPayment.ts'
import { planStates } from './planFigures.ts'

export interface UdhaarAge {
  customer: Customer
  /** whole days since the oldest bill that is still open; a balance that no bill explains is as old as its customer */
  days: number
  /** 0 for never */
  lastPaymentAt: number
}

const day = 86_400_000

/**
 * Everybody who owes something, and since when: who pays each week owes only his last bills, also if he never pays all. The
 * shop's history is read once, not once per customer.
 */
export function udhaarAges(shop: ShopController, now = Date.now()): UdhaarAge[] {
  // Records from before a customer was added carry only the name.
  const byName = (name: string) => `name:${nameKey(name)}`
  const byOwner = <R extends { customerUid: string; customerName: string }>(rows: readonly R[]) =>
    Map.groupBy(rows, (row) => row.customerUid || byName(row.customerName))
  const allBills = byOwner(shop.sales.rows.filter((sale) => sale.customerUid || sale.customerName !== walkInCustomer))
  const plans = planStates(shop)
  const installments = [...plans.values()].flatMap(({ plan, payments }) => {
    const { customerUid, customerName } = shop.sales.byUid(plan.saleUid) ?? { customerUid: '', customerName: '' }
    return payments.map(({ at, amount }) => ({ at, amount, customerUid, customerName }))
  })
  const allPayments = byOwner([...shop.docs.of(customerPayments).rows, ...installments])
  return shop.customers.rows
    .filter((customer) => isPositive(customer.balanceToGet))
    .map((customer) => {
      const own = <R>(groups: Map<string, R[]>) =>
        [customer.uid, byName(customer.name)].flatMap((key) => groups.get(key) ?? [])
      const bills = own(allBills).sort((a, b) => b.timestamp - a.timestamp)
      const { bills: open, older } = openBills(customer.balanceToGet, bills, unpaidOf, plans)
      // who pays in whole rupees is told that his khata is clear, and no rest of paisas makes what he buys next old
      const owed = [...open.values()].filter(({ left }) => !showsAsZero(left))
      const since = showsAsZero(older)
        ? Math.min(now, ...owed.map(({ bill }) => goodsSoldAt(shop, bill, bills)))
        : customer.createdAt
      const payments = own(allPayments).filter(({ amount }) => amount > 0)
      return {
        customer,
        days: Math.floor((now - (since || now)) / day),
        lastPaymentAt: Math.max(0, ...payments.map(({ at }) => at)),
      }
    })
}
