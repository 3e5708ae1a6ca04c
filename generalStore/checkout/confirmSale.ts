import { accepted, refuse } from '#core/database/refusal.ts'
import { present } from '#core/formats/present.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { isOverpaid } from '#core/formats/tolerances.ts'
import { creditLimitWarning } from '#core/khata/creditLimit.ts'
import { customerCalled } from '#core/khata/customerNamed.ts'
import { advanceOf } from '#core/khata/openBills.ts'
import type { BillFigures } from '#core/sales/billFigures.ts'
import { type Cart, changeCart } from '#core/sales/cart/cart.ts'
import { cartFigures, type UnitChoice } from '#core/sales/cart/cartFigures.ts'
import { type CartLine, lineTotal } from '#core/sales/cart/cartLine.ts'
import { completeSale } from '#core/sales/checkout/completeSale.ts'
import { isWalkInName, type Sale } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { newKhata } from '#editions/shared/doubts/newKhata.ts'
import { allDiscounted, rateDoubts } from '#editions/shared/doubts/rates.ts'
import { askCashBesideAdvance, type CashBill } from '#editions/shared/questions/askCashBesideAdvance.ts'
import { askWhoseKhata } from '#editions/shared/questions/askWhoseKhata.ts'
import { paidTooMuch } from '#editions/shared/questions/paidTooMuch.ts'
import { type Doubt, doubted } from '#kit/overlays/doubted.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { refusalOfSave } from '#kit/overlays/openForm.tsx'
import { chooseCartImeis, hasUnitsInStock } from './ImeiChooserScreen.tsx'

/** Stores the cart as a sale. A refusal is shown as a notice and leaves cart and screen as they are. */
export async function confirmSale(shop: ShopController, values: Partial<Cart>): Promise<Sale | undefined> {
  const { saving, lines, paymentMethod, cashReceived } = shop.cart
  // a second press, before the screen has gone
  if (saving || lines.length === 0) return undefined
  changeCart(shop, values)
  let sale: Sale | undefined
  const refused = await refusalOfSave(async () => {
    sale = await askAndStore(shop)
    return undefined
  })
  if (refused) notice(refused, true)
  // only this customer's advance made it a bill on the khata: the next try may be for another one
  if (!sale) changeCart(shop, { paymentMethod, cashReceived, fromAdvance: undefined })
  return sale
}

async function askAndStore(shop: ShopController): Promise<Sale | undefined> {
  const { subtotal, discount, grandTotal } = cartFigures(shop)
  if (await doubted(...lineRateDoubts(shop, shop.cart.lines), allDiscounted(subtotal, discount))) return undefined
  const choice = await chooseCartImeis(
    shop,
    shop.cart.lines,
    (choice) => cartFigures(shop, {}, choice).grandTotal - grandTotal,
  )
  return choice && settleAndStore(shop, choice)
}

async function settleAndStore(shop: ShopController, choice: UnitChoice): Promise<Sale | undefined> {
  // phones or laptops may have prices of their own
  const figures = cartFigures(shop, {}, choice)
  const payment = await askPayment(shop, figures)
  if (!payment) return undefined
  const { customer } = shop.cart
  const udhaar = figures.isUdhaar ? figures.balanceDue : 0
  const debtor = await askDebtor(shop, customer, udhaar)
  if (debtor === undefined) return undefined
  if (debtor !== customer) {
    // he may have an advance
    changeCart(shop, { customer: debtor })
    return settleAndStore(shop, choice)
  }
  if (await doubted(...udhaarDoubts(shop, customer, udhaar))) return undefined
  // a late item was scanned while a question stood
  if (cartFigures(shop, {}, choice).toPay !== figures.toPay) return askAndStore(shop)
  changeCart(shop, payment)
  return accepted(await completeSale(shop, choice))
}

/** What of a bill is paid by the customer's advance is no cash. Nothing when the user went back. */
async function askPayment(shop: ShopController, figures: BillFigures): Promise<Partial<Cart> | undefined> {
  const { customer, cashReceived, paymentMethod } = shop.cart
  if (!figures.isUdhaar && paymentMethod !== 'Cash') return {}
  const { toPay } = figures
  const typed = figures.isUdhaar ? cashReceived : toPay
  const cash = await askNewCash(shop, customer, { toPay, cash: typed })
  if (cash === undefined) return undefined
  if (cash === typed) return {}
  // of a note that was handed over the rest goes back
  return { paymentMethod: 'Udhaar', cashReceived: Math.max(cash, cashReceived), fromAdvance: roundMoney(toPay - cash) }
}

/**
 * The cash for a bill: what its customer has in his khata from an advance is no new money. Refuses more than there is to pay,
 * and not only rounded up: the rest would be in no khata. Nothing when the user went back.
 */
export async function askNewCash(
  shop: ShopController,
  customer: string,
  bill: Pick<CashBill, 'toPay' | 'cash'>,
): Promise<number | undefined> {
  const { toPay, cash } = bill
  if (isOverpaid(cash, toPay)) refuse(paidTooMuch(toPay, 'Udhaar wasool'), 'Paid now, Abhi kitne mile, advance')
  return askCashBesideAdvance({ customer, advance: advanceOf(customerCalled(shop, customer)), ...bill })
}

export const lineRateDoubts = (shop: ShopController, lines: readonly CartLine[]): Doubt[] =>
  rateDoubts(
    lines.map((line) => {
      const { product, quantity, rate } = line
      // what is rented comes back, and of phones and laptops each has its own cost, which is looked at once they are chosen
      const hasNoCost = product.isRental || hasUnitsInStock(shop, product)
      const cost = hasNoCost ? 0 : quantity * product.purchasePrice
      return { name: product.name, total: lineTotal(line), cost, isTyped: rate !== undefined }
    }),
  )

/** The name under which the udhaar of a bill is written down. Nothing when the user went back. */
export const askDebtor = async (shop: ShopController, customer: string, amount: number): Promise<string | undefined> =>
  isWalkInName(customer) || amount <= 0 ? customer : askWhoseKhata(shop.customers.rows, customer)

/** Udhaar opens a second khata, or takes the customer over a limit that only warns. */
export function udhaarDoubts(shop: ShopController, customer: string, amount: number): Doubt[] {
  if (isWalkInName(customer) || amount <= 0) return []
  // a limit that blocks is checked when the bill is stored
  const warning = !settingsOf(shop).blockOverLimit && creditLimitWarning(shop, customer, amount)
  return present(
    newKhata(shop.customers.rows, customer),
    warning && { title: 'Udhaar limit', text: `${warning}\n\nPhir bhi udhaar dein?`, yes: 'Haan, dein' },
  )
}
