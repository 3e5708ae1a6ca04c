import { roundMoney, roundRupees } from '#core/formats/rounding.ts'
import { packFits } from '#core/products/productPack.ts'
import { roundedFrom, tradeRateAfter } from '#core/products/productRates.ts'
import type { TradeKind } from '../BooksKind.ts'
import { type ItemUnit, type OwnRates, type StockItem, unitNamed } from './item.ts'

/** A kind of customer with a rate of its own. */
export interface PartyKind {
  /** stored in the customer and the bill; also the item's field that holds the rate */
  key: 'retail' | 'wholesale' | keyof OwnRates
  /** the field of a unit that holds its own rate */
  unitKey: 'r' | 't' | 'w' | 'dl'
  /** names the rate */
  label: string
  /** names such a customer */
  customerLabel: string
  /** such customers usually buy on udhaar */
  onUdhaar?: boolean
}

/** An unknown key counts as retail. */
export const partyKindOf = ({ partyKinds }: TradeKind, key: string): PartyKind =>
  partyKinds.find((partyKind) => partyKind.key === key) ?? partyKinds[0]

/** The rate of the base unit: that of the party kind, else that of the nearest kind before it that has one. */
export function baseRateFor(kind: TradeKind, item: StockItem, partyKind: string): number {
  const place = kind.partyKinds.indexOf(partyKindOf(kind, partyKind))
  const rates = kind.partyKinds.slice(0, place + 1).map(({ key }) => item[key] ?? 0)
  return rates.findLast((rate) => rate > 0) ?? item.retail
}

/** The rate of one unit for a party kind. */
export function rateFor(kind: TradeKind, item: StockItem, unitName: string, partyKind: string): number {
  const unit = unitNamed(item, unitName)
  const own = unit[partyKindOf(kind, partyKind).unitKey]
  if (own) return own
  const baseRate = baseRateFor(kind, item, partyKind)
  // A pack with a retail rate of its own gets the same discount as the loose unit.
  if (unit.r && unit.f !== 1) return roundRupees(unit.r * (item.retail > 0 ? baseRate / item.retail : 1))
  return roundMoney(baseRate * unit.f)
}

/**
 * An item's new rates, with all that follows from them: who trades with it pays no more than others, and packs move in step.
 * Rates and units that are given stay as they are.
 */
export function ratesAfter(kind: TradeKind, item: StockItem, given: Partial<StockItem>): Partial<StockItem> {
  const { retail } = given
  const others = retail ? kind.partyKinds.filter(({ key }) => !(key in given) && item[key]) : []
  const following = others.map(({ key }) => [key, tradeRateAfter(item[key]!, item.retail, retail!)])
  const rates: Partial<StockItem> = { ...given, ...Object.fromEntries(following) }
  const units = given.units ?? rescaledUnits(kind, item, rates)
  return units ? { ...rates, units } : rates
}

const unitRates = ['r', 't', 'w', 'dl'] as const

/** What changed some values of a record: as they were before (`o`), and as it wrote them (`n`). */
interface PriceChange<V> {
  o: Partial<V>
  n: Partial<V>
}

/** The values from before that still stand as they were written. What somebody has changed since stays. */
function asBefore<V extends object>(now: V, { o, n }: PriceChange<V>): Partial<V> {
  const kept = (Object.keys(n) as (keyof V)[]).filter((key) => now[key] === n[key])
  return Object.fromEntries(kept.map((key) => [key, o[key]])) as Partial<V>
}

/** What goods had before a change, also their packs, where it still stands as it was written. */
export function ratesBefore<Goods extends object & { units?: ItemUnit[] }>(
  goods: Goods,
  change: PriceChange<Goods>,
): Partial<Goods> {
  const { units: _, ...rates } = asBefore(goods, change)
  const units = goods.units?.map((unit) => {
    const [o, n] = [change.o, change.n].map(({ units }) => units?.find(({ n, f }) => n === unit.n && f === unit.f))
    if (!o || !n) return unit
    const written = unitRates.filter((key) => n[key] !== undefined)
    return { ...unit, ...asBefore(unit, { o, n: Object.fromEntries(written.map((key) => [key, n[key]])) }) }
  })
  return { ...rates, ...(units && { units }) } as Partial<Goods>
}

/**
 * The units with their own rates moved in step with those of the base unit that they fitted, so that no pack falls behind;
 * none when nothing moves.
 */
function rescaledUnits(
  { partyKinds }: TradeKind,
  item: StockItem,
  rates: Partial<Record<PartyKind['key'], number>>,
): ItemUnit[] | undefined {
  let hasMoved = false
  const units = item.units.map((unit) => {
    const rescaled = { ...unit }
    for (const { key, unitKey } of partyKinds) {
      const [own, before, after] = [unit[unitKey], item[key], rates[key]]
      if (!own || !before || after === undefined || after === before) continue
      if (!packFits(own, unit.f, before)) continue
      const exact = (own * after) / before
      rescaled[unitKey] = roundedFrom(own, exact, roundRupees(exact)) || undefined
      hasMoved = true
    }
    return rescaled
  })
  return hasMoved ? units : undefined
}
