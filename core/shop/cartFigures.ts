import type { BillFigures } from '../records/billFigures.ts'
import { billLineOf } from '../records/billLine.ts'
import { cartMrpSavings, cartTaxAmount, lineRate } from '../records/cartLine.ts'
import { type CounterBill, counterBillFigures } from '../records/counterBill.ts'
import { creditNoteRemaining, creditNotes } from '../records/creditNote.ts'
import type { ImeiRecord } from '../records/imeiRecord.ts'
import { offers } from '../records/offer.ts'
import { computeOfferDiscount, noOffer, type OfferResult } from '../records/offerDiscount.ts'
import { hasFullCounter } from '../records/storeCounter.ts'
import { variantOf } from './articles.ts'
import type { Cart } from './cart.ts'
import { extrasOf } from './productDetails.ts'
import type { ShopController } from './ShopController.ts'
import { kindOf, settingsOf } from './shopOptions.ts'

/** What the running offers give on the cart now. */
export function cartOfferDiscount(shop: ShopController): OfferResult {
  const running = shop.docs.of(offers)
  if (running.length === 0 || shop.cart.lines.length === 0) return noOffer
  const lines = shop.cart.lines.map((line) => ({
    category: line.product.category,
    article: variantOf(shop, line.product)?.article ?? '',
    rate: lineRate(line),
    quantity: line.quantity,
  }))
  return computeOfferDiscount(running, lines, Date.now())
}

/** The phones or laptops chosen for the cart's lines, by product id, and their warranty. */
export interface UnitChoice {
  units?: Readonly<Record<number, readonly ImeiRecord[]>>
  warrantyMonths?: number
}

/** The cart as a bill, with what the screen holds typed but has not put into the cart. */
export function cartBill(shop: ShopController, typed: Partial<Cart> = {}, choice: UnitChoice = {}): CounterBill {
  const cart = { ...shop.cart, ...typed }
  const isFull = hasFullCounter(kindOf(shop))
  const settings = settingsOf(shop)
  const note = shop.docs.get(creditNotes, cart.creditNote)
  return {
    uid: cart.saleUid,
    lines: cart.lines.map((line) => billLineOf(line, choice.units?.[line.product.id])),
    customer: cart.customer,
    paymentMethod: cart.paymentMethod,
    cashReceived: cart.cashReceived,
    discount: cart.discount,
    charges: isFull ? cart.charges : [],
    pays: isFull ? cart.pays : [],
    remarks: isFull ? cart.remarks : '',
    salesman: isFull ? cart.salesman : '',
    gst:
      isFull && settings.gstOn ? cartTaxAmount(cart.lines, cart.discount, (item) => extrasOf(shop, item)?.gst ?? 0) : 0,
    mrpSave:
      isFull && settings.billMrp
        ? cartMrpSavings(cart.lines, cart.discount, (item) => extrasOf(shop, item)?.mrp ?? 0)
        : 0,
    estimate: cart.estimate,
    creditNote: note && { uid: note.uid, remaining: creditNoteRemaining(note) },
    offer: cartOfferDiscount(shop),
    warrantyMonths: choice.warrantyMonths ?? 0,
    discountWithinProfit: isFull && settings.discLock,
    currency: shop.prefs.currencySymbol,
  }
}

/** All figures that the counter and the checkout show, the same ones that are stored. */
export const cartFigures = (shop: ShopController, typed?: Partial<Cart>): BillFigures =>
  counterBillFigures(cartBill(shop, typed))
