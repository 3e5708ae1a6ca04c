import { roundMoney, roundRupees } from '#core/formats/rounding.ts'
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

/** The units once the base unit has these rates: their own ones rise and fall with them. */
export const unitsAfter = ({ partyKinds }: TradeKind, item: StockItem, rates: Partial<StockItem>): ItemUnit[] =>
  item.units.map((unit) => {
    const after = { ...unit }
    for (const { key, unitKey } of partyKinds) {
      const [own, before = 0, now = before] = [unit[unitKey], item[key], rates[key]]
      if (own && before && now !== before) after[unitKey] = roundRupees((own * now) / before)
    }
    return after
  })
