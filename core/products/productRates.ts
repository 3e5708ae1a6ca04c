import { roundMoney } from '../formats/rounding.ts'
import { isSameRate } from '../formats/tolerances.ts'
import type { Product } from './product.ts'

type Rates = Pick<Product, 'salePrice' | 'wholesalePrice'>

/** What a unit costs; at wholesale too when the product has no wholesale rate, so that nothing is sold for 0. */
export const rateOf = ({ salePrice, wholesalePrice }: Rates, wholesale: boolean): number =>
  wholesale && wholesalePrice > 0 ? wholesalePrice : salePrice

/** A new sale rate, which is the wholesale rate, too, where the two were the same. */
export const withSaleRate = ({ salePrice: before, wholesalePrice }: Rates, salePrice: number): Rates => ({
  salePrice,
  wholesalePrice: isSameRate(wholesalePrice, before) ? salePrice : wholesalePrice,
})

/** How a changed rate is rounded: to the paisa, or to whole steps of so many rupees. */
export const rateRoundings = [0, 1, 5, 10] as const
export type RateRounding = (typeof rateRoundings)[number]

/** Rounding lets a raised rate end no lower than it was, and a lowered one no higher. */
export const roundedFrom = (old: number, changed: number, rounded: number): number =>
  changed < old ? Math.min(rounded, old) : Math.max(rounded, old)

/** A rate changed by a percentage. Rounding never brings a rate down to 0. */
export function changeRateByPercent(rate: number, percent: number, rounding: RateRounding): number {
  const changed = Math.max(0, rate * (1 + percent / 100))
  const rounded = rounding === 0 ? roundMoney(changed) : Math.round(roundMoney(changed) / rounding) * rounding
  return rounded > 0 || changed === 0 ? roundedFrom(rate, changed, rounded) : Math.max(roundMoney(changed), 0.01)
}
