import type { Customer } from '../records/party.ts'
import { sameName } from '../records/sameName.ts'
import type { ShopController } from './ShopController.ts'

/** The last digits of a number are the same however it was written: 0300-1234567, +92 300 1234567. */
const numberOf = (phone: string) => phone.replace(/\D/g, '').slice(-10)

/** Whom a typed text means: the customer of this name, or the only one with this number. */
export function customerNamed(shop: ShopController, typed: string): Customer | undefined {
  const { rows } = shop.customers
  const named = typed.trim() ? rows.find(({ name }) => sameName(name, typed)) : undefined
  if (named || !/^[\d\s+()-]{7,}$/.test(typed.trim())) return named
  const number = numberOf(typed)
  const withNumber = rows.filter(({ phone }) => numberOf(phone) === number)
  return withNumber.length === 1 ? withNumber[0] : undefined
}
