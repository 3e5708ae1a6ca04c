import { accepted } from '../../database/refusal.ts'
import { systemSource } from '../../database/source.ts'
import { exceeds, halfPaisa } from '../../formats/tolerances.ts'
import { customerCalled } from '../../khata/customerNamed.ts'
import { rateOf } from '../../products/productRates.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { discountOn } from '../billFigures.ts'
import { changeCart, clearTakenCart, currentProduct } from '../cart/cart.ts'
import { cartFigures } from '../cart/cartFigures.ts'
import { type CartLine, lineShownName, lineTotal } from '../cart/cartLine.ts'
import { replaceCart } from '../held/holdAndResume.ts'
import { isWalkInName, walkInCustomer } from '../sale.ts'
import { type Estimate, type EstimateLine, estimateSubtotal, estimates } from './estimate.ts'

/** The shop's quotations, newest first. */
export const estimatesOf = (shop: ShopController): readonly Estimate[] => shop.docs.of(estimates).rows

const estimateLine = (line: CartLine): EstimateLine => ({
  u: line.product.uid,
  i: line.product.id,
  n: lineShownName(line),
  q: line.quantity,
  r: lineTotal(line) / (line.quantity || 1),
  w: line.wholesale,
})

/** Saves the cart as a quotation and empties it; nothing when it is empty. */
export async function saveEstimate(shop: ShopController, name: string, phone: string): Promise<Estimate | undefined> {
  const { lines, inPercent, charges, remarks, saving } = shop.cart
  if (lines.length === 0 || saving) return undefined
  const { discount, gst } = cartFigures(shop)
  const customer = name.trim() || (isWalkInName(shop.cart.customer) ? '' : shop.cart.customer)
  const known = customer ? customerCalled(shop, customer) : undefined
  changeCart(shop, { saving: true })
  const taken = shop.cart
  try {
    const estimate = accepted(
      await shop.db.saveEstimate({
        uid: `${estimates.prefix}${systemSource.newUid()}`,
        customer,
        phone: phone.trim() || known?.phone || '',
        lines: lines.map(estimateLine),
        discount,
        discPct: (inPercent && shop.cart.discount) || 0,
        ownDisc: shop.cart.discount !== undefined,
        gst,
        charges: [...charges],
        remarks: remarks.trim(),
      }),
    )
    clearTakenCart(shop, taken)
    return estimate
  } finally {
    changeCart(shop, { saving: false })
  }
}

export const deleteEstimate = (shop: ShopController, estimate: Estimate): Promise<unknown> =>
  shop.db.upsertDoc({ collection: 'offers', uid: estimate.uid, data: { deleted: true } })

/** A typed rate stays only where it differs from the product's own, so that a later price change applies. */
export const ownRate = (rate: number, standard: number): number | undefined =>
  Math.abs(rate - standard) < halfPaisa ? undefined : rate

/** Puts a quotation into the cart to be billed; gives the number of lines whose product is gone. */
export async function loadEstimateIntoCart(shop: ShopController, estimate: Estimate): Promise<number> {
  const lines = estimate.lines.flatMap(({ u, i, q, r, w }) => {
    const product = currentProduct(shop, u, i)
    return product ? [{ product, quantity: q, wholesale: w, rate: ownRate(r, rateOf(product, w)) }] : []
  })
  const percent = { discount: estimate.discPct, inPercent: estimate.discPct > 0 }
  await replaceCart(shop, {
    lines,
    discount: estimate.discPct || estimate.discount || (estimate.ownDisc ? 0 : undefined),
    inPercent: percent.inPercent,
    // what was quoted beside the percent had rounded it off
    roundsOff: percent.inPercent && exceeds(estimate.discount, discountOn(estimateSubtotal(estimate), percent)),
    charges: estimate.charges,
    remarks: estimate.remarks,
    estimate: estimate.uid,
    customer: estimate.customer || walkInCustomer,
  })
  return estimate.lines.length - lines.length
}
