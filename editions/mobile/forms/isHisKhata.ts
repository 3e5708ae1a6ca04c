import { phoneKey } from '#core/formats/texts.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { customerCalled } from '#core/khata/customerNamed.ts'
import { advanceOf } from '#core/khata/openBills.ts'
import { isWalkInName } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import type { TypedCustomer } from './customerFilling.ts'

/**
 * A bill finds its khata by the customer's name. Where another number was typed beside it than his, the user says whether it
 * is he: of two of one name one would get the other's udhaar, or use up his advance. So he does where money stands in a khata
 * that has no number.
 */
export async function isHisKhata(
  shop: ShopController,
  { customerName, phone }: TypedCustomer,
  udhaar: number,
): Promise<boolean> {
  const known = isWalkInName(customerName) ? undefined : customerCalled(shop, customerName)
  if (!known || !phone.trim() || !(udhaar > 0 || advanceOf(known) > 0)) return true
  if (!known.phone && showsAsZero(known.balanceToGet)) return true
  const isTyped = (number: string) => phoneKey(number) === phoneKey(phone)
  // one who has a second number was asked about it before
  const hadUdhaar = shop.sales
    .where('customerUid', known.uid)
    .some(({ customerPhone, balanceDue }) => balanceDue > 0 && isTyped(customerPhone))
  if (isTyped(known.phone || known.name) || hadUdhaar) return true
  const balance = `${money(Math.abs(known.balanceToGet))} ${known.balanceToGet > 0 ? 'udhaar' : 'advance'}`
  const khata = known.phone ? `number ${known.phone}` : `koi number nahi aur ${balance}`
  return confirm({
    title: `Kya ye wohi "${known.name}" hai?`,
    text: `"${known.name}" ke khate mein ${khata} hai, yahan ${phone.trim()} likha hai.\n\nKoi aur hai to naam ke saath pehchan likhein, jaise gali ya kaam.`,
    yes: 'Haan, wohi hai',
    no: 'Wapas',
    danger: true,
  })
}
