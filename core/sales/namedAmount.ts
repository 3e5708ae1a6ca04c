import { looseDecimal, text } from '../database/field.ts'
import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'

/** A name with its rupees: an extra charge on a bill, or what was paid into one account. */
export const namedAmount = { n: text(), a: looseDecimal() }

export interface NamedAmount {
  n: string
  a: number
}

/** Only amounts above 0 count on a bill. */
export const positiveAmounts = (amounts: readonly NamedAmount[]): NamedAmount[] => amounts.filter(({ a }) => a > 0)

export const sumOfAmounts = (amounts: readonly NamedAmount[]): number => roundMoney(sumOf(amounts, ({ a }) => a))
