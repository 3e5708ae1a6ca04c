import { nameKey } from '../formats/texts.ts'
import { isPositive } from '../formats/tolerances.ts'
import { walkInCustomer } from '../sales/sale.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { settingsOf } from '../shop/shopOptions.ts'
import { buildCustomerKhata } from './customerKhata.ts'
import { installmentPlans } from './installmentPlan.ts'
import { owedSince } from './khata.ts'
import type { Customer } from './party.ts'
import { customerPayments } from './partyPayment.ts'

export interface UdhaarAge {
  customer: Customer
  /** whole days since the khata was last settled; a balance from before the program is at least as old as old udhaar */
  days: number
  /** 0 for never */
  lastPaymentAt: number
}

const day = 86_400_000

/** Everybody who owes something, and for how long. The shop's history is read once, not once per customer. */
export function udhaarAges(shop: ShopController, now = Date.now()): UdhaarAge[] {
  // Records from before a customer was added carry only the name.
  const byName = (name: string) => `name:${nameKey(name)}`
  const byOwner = <R extends { customerUid: string; customerName: string }>(rows: readonly R[]) =>
    Map.groupBy(rows, (row) => row.customerUid || byName(row.customerName))
  const bills = byOwner(shop.sales.rows.filter((sale) => sale.customerUid || sale.customerName !== walkInCustomer))
  const payments = byOwner(shop.docs.of(customerPayments).rows)
  const plans = shop.docs.of(installmentPlans).rows
  const { remindDays } = settingsOf(shop)
  return shop.customers.rows
    .filter((customer) => isPositive(customer.balanceToGet))
    .map((customer) => {
      const own = <R>(groups: Map<string, R[]>) =>
        [customer.uid, byName(customer.name)].flatMap((key) => groups.get(key) ?? [])
      const khata = buildCustomerKhata(customer, own(payments), plans, own(bills))
      const since = owedSince(khata)
      const isEarlier = khata[0]?.kind === 'open' && khata[0].at === since
      return {
        customer,
        days: Math.max(isEarlier ? remindDays : 0, Math.floor((now - (since || now)) / day)),
        lastPaymentAt: khata.findLast((row) => row.customerPayment && row.credit > 0)?.at ?? 0,
      }
    })
}
