import { extrasOf } from '../../products/packsAndExtras.ts'
import { variantOf } from '../../products/variants.ts'
import type { ImeiRecord } from '../../serials/imeiRecord.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { settingsOf } from '../../shop/shopOptions.ts'
import { type BillFigures, discountOn } from '../billFigures.ts'
import { billLineOf } from '../billLine.ts'
import { type CounterBill, counterBillFigures } from '../checkout/counterBill.ts'
import { cartTaxAmount } from '../gst.ts'
import { offers } from '../offers/offer.ts'
import { computeOfferDiscount, noOffer, type OfferResult } from '../offers/offerDiscount.ts'
import { creditNoteOf, creditNoteRemaining } from '../returns/creditNote.ts'
import { type Cart, isAtShelfRate } from './cart.ts'
import { cartMrpSavings, cartSubtotal, lineParts, lineRate, unitParts } from './cartLine.ts'

/** What the running offers give on the cart now. A bargained or a wholesale rate has no offer besides. */
export function cartOfferDiscount(shop: ShopController, goods = shop.cart.lines): OfferResult {
  const running = shop.docs.of(offers).rows
  if (running.length === 0 || goods.length === 0) return noOffer
  const lines = goods.flatMap((line) => {
    const { category } = line.product
    const article = variantOf(shop, line.product)?.article ?? ''
    const isOffered = isAtShelfRate(shop, line)
    return lineParts(line).map((part) => ({
      ...{ category, article, rate: lineRate(part) },
      quantity: isOffered ? part.quantity : 0,
    }))
  })
  return computeOfferDiscount(running, lines, Date.now())
}

/** The phones or laptops chosen for the cart's lines, by product id, and their warranty. */
export interface UnitChoice {
  units?: Readonly<Record<number, readonly ImeiRecord[]>>
  warrantyMonths?: number
}

/** The cart as a bill, including values that are typed on the screen but not yet in the cart. */
export function cartBill(shop: ShopController, typed: Partial<Cart> = {}, choice: UnitChoice = {}): CounterBill {
  const cart = { ...shop.cart, ...typed }
  const { customer, paymentMethod, cashReceived, charges, pays, remarks, salesman, estimate } = cart
  const { gstOn, billMrp, discLock } = settingsOf(shop)
  const note = creditNoteOf(shop, cart.creditNote)
  const goods = cart.lines.flatMap((line) => unitParts(line, choice.units?.[line.product.id]))
  const offer = cartOfferDiscount(shop, goods)
  const discount = discountOn(cartSubtotal(goods), cart, offer.discount)
  return {
    uid: cart.saleUid,
    lines: goods.flatMap(lineParts).map(billLineOf),
    ...{ customer, paymentMethod, cashReceived, discount, charges, pays, remarks, salesman, estimate },
    gst: gstOn ? cartTaxAmount(goods, discount, (item) => extrasOf(shop, item)?.gst ?? 0) : 0,
    mrpSave: billMrp ? cartMrpSavings(goods, discount, (item) => extrasOf(shop, item)?.mrp ?? 0) : 0,
    creditNote: note && { uid: note.uid, remaining: creditNoteRemaining(note) },
    // a percentage is typed for all goods alike, in place of the offers
    offer: cart.inPercent ? noOffer : offer,
    warrantyMonths: choice.warrantyMonths ?? 0,
    discountWithinProfit: discLock,
  }
}

/** All figures that the counter and the checkout show, the same ones that are stored. */
export const cartFigures = (shop: ShopController, typed?: Partial<Cart>, choice?: UnitChoice): BillFigures =>
  counterBillFigures(cartBill(shop, typed, choice))
