import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { rateDoubts } from '#editions/shared/doubts/rates.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import { isCostVisible } from '../access/Profit.tsx'

/**
 * A price is less than half the cost, where most often a digit is missing. The `stored` one that stays is not doubted again,
 * nor is any where the question would tell a stored cost to somebody who may not see it.
 */
export const priceDoubts = (
  shop: ShopController,
  name: string,
  sale: number,
  cost: number,
  stored?: number,
): Doubt[] =>
  stored !== undefined && (sale === stored || !isCostVisible(shop))
    ? []
    : rateDoubts([{ name, total: sale, cost, isTyped: true }], true, 'Selling price theek karein')

interface Bought {
  supplier_id: string
  cost: number
}

/** A cost without its supplier would be in the profit, but in nobody's khata. One that was stored so stays as it is. */
export const isOwedToNobody = ({ supplier_id, cost }: Bought, stored?: Bought): boolean =>
  isDue(cost) && !supplier_id && !(stored && !stored.supplier_id && !isDue(Math.abs(cost - stored.cost)))

export const owedToNobody = 'Supplier chunein: yeh cost kis ko deni hai?'
