import { present } from '#core/formats/present.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { noCost } from '#editions/shared/doubts/noCost.ts'
import { rateDoubts } from '#editions/shared/doubts/rates.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import { isCostVisible } from '../access/Profit.tsx'
import type { DocumentLine } from './lineDocuments/lineDocument.ts'

export interface Sold {
  name: string
  sale: number
  cost: number
  /** the label of its cost */
  field: string
  /** it was saved before: its cost may be a secret, and is not asked for again */
  isStored?: boolean
  /** a service of the agency itself, such as filling in a form, which mostly costs nothing */
  isOwn?: boolean
}

/** Own services that cost nothing: asked once about each, until the program starts again. */
const freeServices = new Set<string>()

/**
 * What is new has no cost, so that its whole price would be profit and nobody be owed for it; or the total is less than half
 * the cost, where most often a digit is missing. The total that stays as it was `before` is not doubted again, nor is any
 * where the question would tell a stored cost to somebody who may not see it.
 */
export function priceDoubts(shop: ShopController, all: readonly Sold[], before?: number): Doubt[] {
  const sold = all.filter(({ sale, cost }) => isDue(sale) || isDue(cost))
  const free = sold.filter(
    ({ name, cost, isStored, isOwn }) => !isStored && !isDue(cost) && !(isOwn && freeServices.has(name)),
  )
  const [total, cost] = [sumOf(sold, ({ sale }) => sale), sumOf(sold, ({ cost }) => cost)]
  const isKnown = before !== undefined && (!isDue(Math.abs(total - before)) || !isCostVisible(shop))
  const names = free.map(({ name }) => name)
  return present(
    free.length > 0 && {
      ...noCost(`${free[0].field} likhein`, sold.length > 1 ? names : []),
      isUsual: free.every(({ isOwn }) => isOwn),
      agreed: () => {
        for (const name of names) freeServices.add(name)
      },
    },
    ...(isKnown
      ? []
      : rateDoubts([{ name: sold[0]?.name ?? '', total, cost, isTyped: true }], true, 'Selling price theek karein')),
  )
}

interface Bought {
  supplier_id: string
  cost: number
}

const noSupplier: Doubt = {
  title: 'Supplier nahi chuna',
  text: 'Yeh cost kisi ke khate mein nahi jayegi. Phir bhi save karein?',
  yes: 'Haan, save karein',
  field: 'Supplier chunein',
}

/** A cost without its supplier is in the profit, but in nobody's khata. One that was `stored` so is not asked about again. */
export const owedToNobody = ({ supplier_id, cost }: Bought, stored: readonly Bought[] = []): Doubt | false =>
  isDue(cost) &&
  !supplier_id &&
  !stored.some((before) => !before.supplier_id && !isDue(Math.abs(cost - before.cost))) &&
  noSupplier

const boughtIn = ({ sup, buy }: DocumentLine): Bought => ({ supplier_id: sup, cost: buy })

/** The same of a document's lines, asked once for all of them. */
export const linesOwedToNobody = (lines: readonly DocumentLine[], stored: readonly DocumentLine[] = []) =>
  lines.map((line) => owedToNobody(boughtIn(line), stored.map(boughtIn))).find(Boolean)
