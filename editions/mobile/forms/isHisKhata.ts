import { phoneKey } from '#core/formats/texts.ts'
import { customerCalled } from '#core/khata/customerNamed.ts'
import { advanceOf } from '#core/khata/openBills.ts'
import { isWalkInName } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import type { TypedCustomer } from './customerFilling.ts'

/**
 * A bill finds its khata by the customer's name. Where another number was typed beside it than his, the user says whether it
 * is he: of two of one name one would get the other's udhaar, or use up his advance.
 */
export async function isHisKhata(
  shop: ShopController,
  { customerName, phone }: TypedCustomer,
  udhaar: number,
): Promise<boolean> {
  const known = isWalkInName(customerName) ? undefined : customerCalled(shop, customerName)
  if (!known?.phone || !phone.trim() || !(udhaar > 0 || advanceOf(known) > 0)) return true
  const isTyped = (number: string) => phoneKey(number) === phoneKey(phone)
  // one who has a second number was asked about it before
  const hadUdhaar = shop.sales
    .where('customerUid', known.uid)
    .some(({ customerPhone, balanceDue }) => balanceDue > 0 && isTyped(customerPhone))
  if (isTyped(known.phone) || hadUdhaar) return true
  return confirm({
    title: `Kya ye wohi "${known.name}" hai?`,
    text: `"${known.name}" ke khate mein number ${known.phone} hai, yahan ${phone.trim()} likha hai.\n\nKoi aur hai to naam ke saath pehchan likhein, jaise gali ya kaam.`,
    yes: 'Haan, wohi hai',
    no: 'Wapas',
    danger: true,
  })
}
