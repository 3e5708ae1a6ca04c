import { isPhoneNumber, phoneKey, phoneKeys } from '../formats/texts.ts'
import type { Sale } from '../sales/sale.ts'
import type { ShopController } from '../shop/ShopController.ts'
import type { Customer } from './party.ts'
import { partyCalled } from './partyCalled.ts'

export const customerCalled = (shop: ShopController, name: string): Customer | undefined =>
  partyCalled(shop.customers.rows, name)

/** Finds a customer by typed text: by name, or by a phone number that only one customer has, or is called by. */
export function customerNamed(shop: ShopController, typed: string): Customer | undefined {
  const { rows } = shop.customers
  const named = typed.trim() ? customerCalled(shop, typed) : undefined
  if (named || !isPhoneNumber(typed)) return named
  const number = phoneKey(typed)
  const withNumber = rows.filter(({ phone, name }) => phoneKeys(phone || name).includes(number))
  // a khata that was opened under the number alone is of nobody else
  const people = withNumber.filter(({ name }) => !isPhoneNumber(name))
  return people.length > 1 ? undefined : (people[0] ?? withNumber[0])
}

export type Buyer = Pick<Sale, 'customerName' | 'customerPhone'>

/** What papers tell of a customer. */
export const customerFacts = ({ name, phone }: Customer): Buyer => ({ customerName: name, customerPhone: phone })

/**
 * Who bought, by his name of today: after he was renamed, another may have the name that the bill was made with. A number that was
 * typed on the bill stays, for he may have another in his khata.
 */
export function buyerNow(shop: ShopController, sale: Buyer & Pick<Sale, 'customerUid'>): Buyer {
  const { customerUid, customerName, customerPhone } = sale
  const customer = shop.customers.byUid(customerUid)
  const facts = customer ? customerFacts(customer) : { customerName, customerPhone }
  return { ...facts, customerPhone: customerPhone || facts.customerPhone }
}
