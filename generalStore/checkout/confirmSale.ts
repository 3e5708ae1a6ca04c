import { isRefused } from '#core/database/refusal.ts'
import { exceeds } from '#core/formats/tolerances.ts'
import { creditLimitWarning } from '#core/khata/creditLimit.ts'
import { customerCalled } from '#core/khata/customerNamed.ts'
import { advanceOf } from '#core/khata/openBills.ts'
import type { BillFigures } from '#core/sales/billFigures.ts'
import { type Cart, changeCart } from '#core/sales/cart/cart.ts'
import { cartFigures } from '#core/sales/cart/cartFigures.ts'
import { type CartLine, lineTotal } from '#core/sales/cart/cartLine.ts'
import { completeSale } from '#core/sales/checkout/completeSale.ts'
import { isWalkInName, type Sale } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { agreesToNewKhata } from '#editions/shared/questions/agreesToNewKhata.ts'
import { agreesToDiscount, agreesToRates } from '#editions/shared/questions/agreesToRates.ts'
import { askCashBesideAdvance, type CashBill } from '#editions/shared/questions/askCashBesideAdvance.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { chooseCartImeis, hasUnitsInStock } from './ImeiChooserScreen.tsx'

/** Stores the cart as a sale. A refusal is shown as a notice and leaves cart and screen as they are. */
export async function confirmSale(shop: ShopController, values: Partial<Cart>): Promise<Sale | undefined> {
  const { saving, lines, paymentMethod, cashReceived } = shop.cart
  // a second press, before the screen has gone
  if (saving || lines.length === 0) return undefined
  changeCart(shop, values)
  const sale = await askAndStore(shop)
  // only this customer's advance made it a bill on the khata: the next try may be for another one
  if (!sale) changeCart(shop, { paymentMethod, cashReceived })
  return sale
}

async function askAndStore(shop: ShopController): Promise<Sale | undefined> {
  const { subtotal, discount, grandTotal } = cartFigures(shop)
  if (!(await agreesToLineRates(shop, shop.cart.lines))) return undefined
  if (!(await agreesToDiscount(subtotal, discount))) return undefined
  const choice = await chooseCartImeis(
    shop,
    shop.cart.lines,
    (choice) => cartFigures(shop, {}, choice).grandTotal - grandTotal,
  )
  if (!choice) return undefined
  // phones or laptops may have prices of their own
  const figures = cartFigures(shop, {}, choice)
  const payment = await askPayment(shop, figures)
  if (!payment) return undefined
  if (figures.isUdhaar && !(await mayHaveUdhaar(shop, shop.cart.customer, figures.balanceDue))) return undefined
  // a late item was scanned while a question stood
  if (cartFigures(shop, {}, choice).toPay !== figures.toPay) return askAndStore(shop)
  changeCart(shop, payment)
  const answer = await completeSale(shop, choice)
  if (!isRefused(answer)) return answer
  notice(answer.refused, true)
  return undefined
}

/** What of a bill is paid by the customer's advance is no cash. Nothing when the user went back. */
async function askPayment(shop: ShopController, figures: BillFigures): Promise<Partial<Cart> | undefined> {
  const { customer, cashReceived, paymentMethod } = shop.cart
  if (!figures.isUdhaar && paymentMethod !== 'Cash') return {}
  const { toPay } = figures
  const typed = figures.isUdhaar ? cashReceived : toPay
  // whose advance pays it all pays by that, unless somebody has pressed "Cash"
  const isChosen = !figures.isUdhaar && !exceeds(toPay, advanceOf(customerCalled(shop, customer)))
  const cash = await askNewCash(shop, customer, { toPay, cash: typed, isTyped: isChosen || cashReceived > 0 })
  if (cash === undefined) return undefined
  return cash === typed ? {} : { paymentMethod: 'Udhaar', cashReceived: cash }
}

/** The cash for a bill: what its customer has in his khata from an advance is no new money. Nothing when the user went back. */
export const askNewCash = (
  shop: ShopController,
  customer: string,
  { isTyped, method, ...bill }: Pick<CashBill, 'toPay' | 'cash'> & { isTyped: boolean; method?: string },
): Promise<number | undefined> => {
  const advance = advanceOf(customerCalled(shop, customer))
  // nobody chooses the bank for what the advance has paid
  return askCashBesideAdvance({ customer, advance, isTyped: isTyped || method === 'bank', ...bill })
}

export const agreesToLineRates = (shop: ShopController, lines: readonly CartLine[]): Promise<boolean> =>
  agreesToRates(
    lines.map((line) => {
      const { product, quantity, rate } = line
      // what is rented comes back, and of phones and laptops each has its own cost, which is looked at once they are chosen
      const hasNoCost = product.isRental || hasUnitsInStock(shop, product)
      const cost = hasNoCost ? 0 : quantity * product.purchasePrice
      return { name: product.name, total: lineTotal(line), cost, isTyped: rate !== undefined }
    }),
  )

/** Asks the cashier before udhaar opens a second khata, or takes the customer over a limit that only warns. */
export async function mayHaveUdhaar(shop: ShopController, customer: string, amount: number): Promise<boolean> {
  if (isWalkInName(customer) || amount <= 0) return true
  if (!(await agreesToNewKhata(shop.customers.rows, customer))) return false
  const warning = creditLimitWarning(shop, customer, amount)
  // a limit that blocks is checked when the bill is stored
  if (!warning || settingsOf(shop).blockOverLimit) return true
  return confirm({
    title: 'Udhaar limit',
    text: `${warning}\n\nPhir bhi udhaar dein?`,
    yes: 'Haan, dein',
    danger: true,
  })
}
