import { accepted } from '#core/database/refusal.ts'
import { phoneKey, phoneKeys } from '#core/formats/texts.ts'
import { creditLimitWarning } from '#core/khata/creditLimit.ts'
import { customerCalled } from '#core/khata/customerNamed.ts'
import type { Customer } from '#core/khata/party.ts'
import { type Cart, changeCart } from '#core/sales/cart/cart.ts'
import { cartFigures } from '#core/sales/cart/cartFigures.ts'
import { completeSale } from '#core/sales/checkout/completeSale.ts'
import { isWalkInName, type Sale } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { refusalOfSave } from '#kit/overlays/openForm.tsx'
import { chooseCartImeis } from './ImeiChooserScreen.tsx'

/** Stores the cart as a sale. A refusal is shown as a notice and leaves cart and screen as they are. */
export async function confirmSale(shop: ShopController, values: Partial<Cart>): Promise<Sale | undefined> {
  const { saving, lines } = shop.cart
  // a second press, before the screen has gone
  if (saving || lines.length === 0) return undefined
  changeCart(shop, values)
  let sale: Sale | undefined
  const refused = await refusalOfSave(async () => {
    sale = await askAndStore(shop)
    return undefined
  })
  if (refused) notice(refused, true)
  return sale
}

async function askAndStore(shop: ShopController): Promise<Sale | undefined> {
  const { lines, customer } = shop.cart
  const { isUdhaar, balanceDue } = cartFigures(shop)
  if (isUdhaar && !(await agreesToUdhaar(shop, customer, balanceDue))) return undefined
  // a late item was scanned while the question stood
  if (shop.cart.lines !== lines) return askAndStore(shop)
  const choice = await chooseCartImeis(shop, lines)
  return choice && accepted(await completeSale(shop, choice))
}

/**
 * Asks before udhaar goes to a customer of that name whose `phone` is another, and before he goes over a limit that only warns. One
 * that blocks is checked when the bill is stored.
 */
export async function agreesToUdhaar(
  shop: ShopController,
  customer: string,
  amount: number,
  phone = '',
): Promise<boolean> {
  if (isWalkInName(customer)) return true
  const known = amount > 0 && phoneKey(phone) ? customerCalled(shop, customer) : undefined
  if (known?.phone && !phoneKeys(known.phone).includes(phoneKey(phone)) && !(await agreesToKhata(known))) return false
  if (settingsOf(shop).blockOverLimit) return true
  const warning = creditLimitWarning(shop, customer, amount)
  if (!warning) return true
  return confirm({
    title: 'Udhaar limit',
    text: `${warning}\n\nPhir bhi udhaar dein?`,
    yes: 'Haan, dein',
    danger: true,
  })
}

const agreesToKhata = ({ name, phone }: Customer) =>
  confirm({
    title: 'Isi naam ka customer hai',
    text: `Udhaar ${name} (${phone}) ke khate mein jayega. Doosra customer ho to naam ke saath pehchan likhein, jaise gali ya kaam.`,
    yes: 'Haan, wohi hai',
  })
