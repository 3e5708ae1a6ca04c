import { samePhone } from '#core/formats/texts.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { customerCalled } from '#core/khata/customerNamed.ts'
import { advanceOf } from '#core/khata/openBills.ts'
import { isWalkInName } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { askWhoseKhata } from '#editions/shared/questions/askWhoseKhata.ts'
import { money } from '#kit/formats/money.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import type { TypedCustomer } from './customerFilling.ts'

/**
 * Whose khata udhaar goes on, where the typed name may mean a known customer: his number comes with his name. Nothing when the
 * user went back.
 */
export async function askCustomer<Typed extends TypedCustomer>(
  shop: ShopController,
  typed: Typed,
  udhaar: number,
): Promise<Typed | undefined> {
  if (udhaar <= 0 || isWalkInName(typed.customerName)) return typed
  const customerName = await askWhoseKhata(shop.customers.rows, typed.customerName)
  if (customerName === undefined) return undefined
  if (customerName === typed.customerName) return typed
  return { ...typed, customerName, phone: customerCalled(shop, customerName)?.phone || typed.phone }
}

/**
 * A bill finds its khata by the customer's name. Another number was typed beside it than his: of two of one name one would get
 * the other's udhaar, or use up his advance. The same where money stands in a khata that has no number.
 */
export function anothersKhata(
  shop: ShopController,
  { customerName, phone }: TypedCustomer,
  udhaar: number,
): Doubt | undefined {
  const known = isWalkInName(customerName) ? undefined : customerCalled(shop, customerName)
  if (!known || !phone.trim() || !(udhaar > 0 || advanceOf(known) > 0)) return undefined
  if (!known.phone && showsAsZero(known.balanceToGet)) return undefined
  const isTyped = (number: string) => samePhone(number, phone)
  // one who has a second number was asked about it before
  const hadUdhaar = shop.sales
    .where('customerUid', known.uid)
    .some(({ customerPhone, balanceDue }) => balanceDue > 0 && isTyped(customerPhone))
  if (isTyped(known.phone || known.name) || hadUdhaar) return undefined
  const balance = `${money(Math.abs(known.balanceToGet))} ${known.balanceToGet > 0 ? 'udhaar' : 'advance'}`
  const khata = known.phone ? `number ${known.phone}` : `koi number nahi aur ${balance}`
  return {
    title: `Kya ye wohi "${known.name}" hai?`,
    text: `"${known.name}" ke khate mein ${khata} hai, yahan ${phone.trim()} likha hai.\n\nKoi aur hai to naam ke saath pehchan likhein, jaise gali ya kaam.`,
    yes: 'Haan, wohi hai',
  }
}
