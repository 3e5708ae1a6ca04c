import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { refuseNoNumber } from '#kit/fields/refuseNoNumber.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { notice } from '#kit/overlays/notice.ts'
import { restaurantCalls } from '../calls.ts'
import { fieldText } from '../forms.ts'
import { orderSubtotal, type RestaurantOrder, restaurantOrders } from '../orders/order.ts'
import { permit } from '../staff/access.ts'
import { takesMoreOff } from './operations.ts'

/** The discount and delivery charge of a bill as its screen holds them: the bill's own until something is typed. */
export function useBillTerms(order: RestaurantOrder) {
  // as typed, or the percent that was pressed: it holds for what is added to the bill later
  const [given, setDiscount] = useState<string | number>()
  const [charge, setDelivery] = useState<string>()
  const share = typeof given === 'number' ? roundRupees((orderSubtotal(order) * given) / 100) : order.discount
  const discount = typeof given === 'string' ? given : fieldText(share)
  const delivery = charge ?? fieldText(order.delivery)
  const draft = { ...order, discount: numberIn(discount), delivery: numberIn(delivery) }
  return { discount, setDiscount, delivery, setDelivery, draft: order.status === 'open' ? draft : order }
}

export type BillTerms = ReturnType<typeof useBillTerms>

/** None when the user may not take so much off and has no Admin PIN for it. */
export async function mayDiscount(
  shop: ShopController,
  { uid, ...terms }: Pick<RestaurantOrder, 'uid' | 'discount' | 'delivery'>,
) {
  const stored = shop.docs.get(restaurantOrders, uid)
  return stored && takesMoreOff(terms, stored)
    ? permit(shop, 'discount', 'Discount dene ke liye Admin PIN')
    : { hasAdminPin: false }
}

/**
 * Stores the terms that are typed before a bill goes on paper, is split or merged, so that whoever takes the money asks for what
 * the paper says. None when the user may not give them.
 */
export async function withTypedTerms(
  shop: ShopController,
  { draft, ...typed }: BillTerms,
): Promise<RestaurantOrder | undefined> {
  if (draft.status !== 'open') return draft
  const problem = refuseNoNumber()
  if (problem) return void notice(problem, true)
  const allowed = await mayDiscount(shop, draft)
  if (!allowed) return undefined
  const { discount, delivery } = draft
  const kept = accepted(
    await restaurantCalls(shop).keepBillTerms(draft.uid, { discount, delivery }, allowed.hasAdminPin),
  )
  // from now on they are the bill's own, of which a split takes a part
  typed.setDiscount(undefined)
  typed.setDelivery(undefined)
  return kept
}
