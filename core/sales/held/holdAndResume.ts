import { accepted } from '../../database/refusal.ts'
import { packOf } from '../../products/packsAndExtras.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { type Cart, changeCart, clearCart, clearTakenCart, createCart, currentProduct } from '../cart/cart.ts'
import { cartFigures } from '../cart/cartFigures.ts'
import { type CartLine, lineShownName, lineTotal, usablePack } from '../cart/cartLine.ts'
import { isWalkInName, walkInCustomer } from '../sale.ts'
import { type HeldBill, type HeldChange, type HeldLine, heldBillsKey, readHeldBills } from './heldBill.ts'

const goodsGone = 'Kuch items ab maujood nahi the, woh bill se hat gaye.'

export const accountOf = (shop: ShopController) => shop.profile?.email ?? ''

/** The carts put aside on this device by this account, oldest first. */
export const heldBills = (shop: ShopController): HeldBill[] =>
  readHeldBills(shop.prefs.text(heldBillsKey)).filter((bill) => bill.account === accountOf(shop))

/** A cart as it is put aside; nothing when it is empty. */
export function heldCart(shop: ShopController, cart: Cart, label = ''): HeldChange['hold'] {
  const { lines, customer, discount, inPercent, roundsOff, charges, pays, remarks, salesman, estimate } = cart
  if (lines.length === 0) return undefined
  const name = isWalkInName(customer) ? '' : customer
  return {
    label: label.trim() || name || `Bill ${heldBills(shop).length + 1}`,
    customer: name,
    ...{
      discount,
      inPercent: inPercent || undefined,
      roundsOff: roundsOff || undefined,
      charges: [...charges],
      pays: [...pays],
      remarks,
      salesman,
      estimate,
    },
    lines: lines.map(heldLine),
    account: accountOf(shop),
  }
}

const heldLine = (line: CartLine): HeldLine => ({
  u: line.product.uid,
  i: line.product.id,
  q: line.quantity,
  w: line.wholesale,
  o: line.rate,
  p: line.pack ? true : undefined,
  l: line.loose,
  s: line.scanned && [...line.scanned],
  n: lineShownName(line),
  t: lineTotal(line),
})

/** Puts the cart aside for the next customer; false when it is empty. */
export async function holdBill(shop: ShopController, label: string): Promise<boolean> {
  const taken = shop.cart
  const hold = heldCart(shop, taken, label)
  if (!hold) return false
  accepted(await shop.db.changeHeldBills({ hold }))
  clearTakenCart(shop, taken)
  return true
}

export const deleteHeldBill = (shop: ShopController, id: string): Promise<unknown> =>
  shop.db.changeHeldBills({ take: id })

/** Takes a held bill back into the cart. What was in the cart is put aside in its place. */
export async function resumeHeldBill(shop: ShopController, id: string): Promise<void> {
  const taken = shop.cart
  const bill = accepted(await shop.db.changeHeldBills({ hold: heldCart(shop, taken), take: id }))
  if (!bill) return
  const cart = cartOf(shop, bill)
  clearTakenCart(shop, taken, cart)
  if (cart.lines.length < bill.lines.length) shop.ports.warn(goodsGone)
}

/** A held bill as a cart, without the goods that have been deleted meanwhile. */
function cartOf(shop: ShopController, bill: HeldBill) {
  const lines = bill.lines.flatMap((line): CartLine[] => {
    const product = currentProduct(shop, line.u, line.i)
    const pack = product && line.p ? usablePack(packOf(shop, product)) : undefined
    const { q: quantity, w: wholesale, o: rate, s: scanned } = line
    return product ? [{ product, quantity, wholesale, rate, pack, loose: pack && line.l, scanned }] : []
  })
  const { discount, inPercent, roundsOff, charges, pays, remarks, salesman, estimate } = bill
  const terms = { discount, inPercent, roundsOff, charges, pays, remarks, estimate, ...(salesman && { salesman }) }
  return { lines, customer: bill.customer || walkInCustomer, ...terms }
}

/** What a held bill will cost, with its GST and the running offers. */
export const heldBillTotal = (shop: ShopController, bill: HeldBill): number =>
  cartFigures(shop, createCart(cartOf(shop, bill))).grandTotal

/** After a restore the ids of the cart's products may belong to other goods, so each is looked up again. */
export function refreshCartProducts(shop: ShopController): void {
  const before = shop.cart.lines
  const lines = before.flatMap((line) => {
    const product = currentProduct(shop, line.product.uid, line.product.id)
    return product ? [{ ...line, product }] : []
  })
  if (lines.length > 0) changeCart(shop, { lines })
  else clearCart(shop)
  if (lines.length < before.length) shop.ports.warn(goodsGone)
}

/** Fills the cart with another bill. What was in it is put aside first, so that no cart is lost. */
export async function replaceCart(shop: ShopController, cart: Partial<Cart>): Promise<void> {
  const taken = shop.cart
  const hold = heldCart(shop, taken)
  // pressed twice: what is in the cart is the other bill
  const isThere = JSON.stringify(hold) === JSON.stringify(heldCart(shop, createCart(cart)))
  if (hold && !isThere) accepted(await shop.db.changeHeldBills({ hold }))
  clearTakenCart(shop, taken, cart)
}
