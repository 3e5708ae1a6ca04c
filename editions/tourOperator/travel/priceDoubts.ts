import { isDue } from '#core/formats/tolerances.ts'
import { rateDoubts } from '#editions/shared/doubts/rates.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'

/** A price is less than half the cost, where most often a digit is missing. */
export const priceDoubts = (name: string, sale: number, cost: number): Doubt[] =>
  rateDoubts([{ name, total: sale, cost, isTyped: true }], true, 'Selling price theek karein')

interface Bought {
  supplier_id: string
  cost: number
}

/** A cost without its supplier would be in the profit, but in nobody's khata. One that was stored so stays as it is. */
export const isOwedToNobody = ({ supplier_id, cost }: Bought, stored?: Bought): boolean =>
  isDue(cost) && !supplier_id && !(stored && !stored.supplier_id && !isDue(Math.abs(cost - stored.cost)))

export const owedToNobody = 'Supplier chunein: yeh cost kis ko deni hai?'
