import type { CounterLine } from '#editions/shopTemplate/counter/cart.ts'
import { allUnits, type StockItem, unitNamed } from '#editions/shopTemplate/items/item.ts'
import { nameWithSize, sellingUnit } from '../items/item.ts'
import { type MaterialNeed, roundUp } from './materials.ts'

/** How much of other units one unit of a need is. */
const equivalents: Record<string, Record<string, number>> = {
  drum: { gallon: 4, litre: 16 },
  gallon: { litre: 4, drum: 1 / 4 },
  bori: { bag: 1, kg: 50 },
  kg: { ton: 1 / 1000 },
  dabba: { box: 1 },
}

const unitOf = (item: StockItem, name: string) => allUnits(item).find(({ n }) => n.toLowerCase() === name)

function scoreOf(item: StockItem, { keywords, unit }: MaterialNeed): number {
  const name = nameWithSize(item).toLowerCase()
  const score = 2 * keywords.filter((word) => name.includes(word)).length + (unit && unitOf(item, unit) ? 1 : 0)
  // Putty stands among the paints and often has "paint" in its name.
  if (keywords.includes('putty')) return name.includes('putty') ? score : -1
  return name.includes('putty') ? score - 3 : score
}

function bestItem(items: readonly StockItem[], need: MaterialNeed): StockItem | undefined {
  let best: { item?: StockItem; score: number } = { score: 0 }
  for (const item of items) {
    const score = item.cat === need.cat ? scoreOf(item, need) : 0
    if (score > best.score) best = { item, score }
  }
  return best.item
}

/** The need in the item's base unit. With no unit in common, the need is taken to be counted in the base unit. */
function inBaseUnit(item: StockItem, { qty, unit }: MaterialNeed): number {
  for (const [name, amount] of Object.entries(equivalents[unit] ?? {})) {
    const known = unitOf(item, name)
    if (known) return qty * amount * known.f
  }
  return qty
}

/** A line for each need that the shop has something for. The counter prices them by its rate list. */
export function matchNeedsToStock(
  items: readonly StockItem[],
  needs: readonly MaterialNeed[],
): Omit<CounterLine, 'key'>[] {
  return needs.flatMap((need) => {
    const item = need.qty > 0 && bestItem(items, need)
    if (!item) return []
    const own = need.unit && unitOf(item, need.unit)
    const { n, f } = own || unitNamed(item, sellingUnit(item))
    return [{ item: item.uid, unit: n, qty: own || !need.unit ? need.qty : roundUp(inBaseUnit(item, need) / f) }]
  })
}
