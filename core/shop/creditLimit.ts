import { creditLimits, creditLimitText, effectiveCreditLimit } from '../records/creditLimit.ts'
import type { Customer } from '../records/party.ts'
import { sameName } from '../records/sameName.ts'
import type { ShopController } from './ShopController.ts'
import { settingsOf } from './shopOptions.ts'

const storedLimit = (shop: ShopController, customer?: Customer) =>
  customer?.uid ? shop.docs.get(creditLimits, `cx_${customer.uid}`) : undefined

/** Whether a limit was set for this customer; else the shop's default holds. */
export const hasOwnCreditLimit = (shop: ShopController, customer: Customer): boolean =>
  (storedLimit(shop, customer)?.limit ?? -1) >= 0

/** How much udhaar a customer, or one who is new, may have; 0: any. */
const creditLimitOf = (shop: ShopController, customer?: Customer): number =>
  effectiveCreditLimit(storedLimit(shop, customer), settingsOf(shop).defaultLimit)

/** What the cashier is told when this udhaar would take the customer over the limit. */
export function creditLimitWarning(shop: ShopController, name: string, amount: number): string | undefined {
  const customer = shop.customers.rows.find((known) => sameName(known.name, name))
  const limit = creditLimitOf(shop, customer)
  return creditLimitText({ name, amount, customer, limit, currency: shop.prefs.currencySymbol })
}
