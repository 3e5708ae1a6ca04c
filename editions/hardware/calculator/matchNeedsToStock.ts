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
  piece: { eent: 1, int: 1, pc: 1, pcs: 1, nag: 1, hazaar: 1 / 1000, hazar: 1 / 1000 },
  bag: { bori: 1, kg: 20 },
}

const unitOf = (item: StockItem, name: string) => allUnits(item).find(({ n }) => n.toLowerCase() === name)

/** The 16 of "Binding wire 16 gauge" is no bar of 16 mm, nor is the 20 of "20 ft". */
const hasWord = (name: string, word: string) =>
  new RegExp(`(?<![a-z0-9])${word}s?(?![a-z0-9]|(?<=\\d) *(?:gauge|swg|no|number|ft|feet|foot|kg)\\b)`).test(name)

/** 0 for an item of which no keyword stands in the name. */
function scoreOf(item: StockItem, { keywords, unit }: MaterialNeed): number {
  // "10 mm" and "10mm" are one size, and so are 12" x 24" and 12x24
  const name = nameWithSize(item)
    .toLowerCase()
    .replace(/(\d) +mm\b/g, '$1mm')
    .replace(/(\d)["”]? *[x×*] *(?=\d)/g, '$1x')
  // Putty stands among the paints and often has "paint" in its name.
  if (name.includes('putty') !== keywords.includes('putty')) return 0
  const found = keywords.filter((word) => hasWord(name, word)).length
  return found && 2 * found + (unit && unitOf(item, unit) ? 1 : 0)
}

function bestItem(items: readonly StockItem[], need: MaterialNeed): StockItem | undefined {
  let best: { item?: StockItem; score: number } = { score: 0 }
  for (const item of items) {
    const score = item.cat === need.cat ? scoreOf(item, need) : 0
    if (score > best.score) best = { item, score }
  }
  return best.item
}

/** The need in the item's base unit; none where they have no unit in common. */
function inBaseUnit(item: StockItem, { qty, unit }: MaterialNeed): number | undefined {
  for (const [name, amount] of Object.entries(equivalents[unit] ?? {})) {
    const known = unitOf(item, name)
    if (known) return qty * amount * known.f
  }
  return undefined
}

/**
 * A line for each need that the shop has something for in a unit that fits, and the names of the others. The counter prices
 * the lines by its rate list.
 */
export function matchNeedsToStock(items: readonly StockItem[], needs: readonly MaterialNeed[]) {
  const lines: Omit<CounterLine, 'key'>[] = []
  const missing: string[] = []
  for (const need of needs) {
    if (need.qty <= 0) continue
    const item = bestItem(items, need)
    const own = item && unitOf(item, need.unit)
    const pieces = item && (own ? need.qty * own.f : inBaseUnit(item, need))
    if (!item || pieces === undefined) {
      missing.push(need.name)
      continue
    }
    const { n, f } = own ?? unitNamed(item, sellingUnit(item))
    lines.push({ item: item.uid, unit: n, qty: roundUp(pieces / f) })
  }
  return { lines, missing }
}
