import { phoneKey, sameName } from '../formats/texts.ts'
import type { ShopController } from '../shop/ShopController.ts'
import type { Customer } from './party.ts'

/** The one that `findByName` finds in the database. */
export const customerCalled = (shop: ShopController, name: string): Customer | undefined =>
  shop.customers.rows
    .filter((customer) => sameName(customer.name, name))
    .sort((a, b) => a.createdAt - b.createdAt || (a.uid < b.uid ? -1 : 1))[0]

/** Finds a customer by typed text: by name, or by a phone number that only one customer has. */
export function customerNamed(shop: ShopController, typed: string): Customer | undefined {
  const { rows } = shop.customers
  const named = typed.trim() ? customerCalled(shop, typed) : undefined
  if (named || !/^[\d\s+()-]{7,}$/.test(typed.trim())) return named
  const number = phoneKey(typed)
  const withNumber = rows.filter(({ phone }) => phoneKey(phone) === number)
  return withNumber.length === 1 ? withNumber[0] : undefined
}
