import { type DocOf, newestFirst } from '#core/database/documents/docFamily.ts'
import { type Field, listOf, looseInteger, looseText, strictFlag } from '#core/database/field.ts'
import { roundMoney, roundRupees } from '#core/formats/rounding.ts'
import { roundedFrom } from '#core/products/productRates.ts'
import type { ItemUnit } from '#editions/shopTemplate/items/item.ts'
import { booksFamily } from '#editions/shopTemplate/records.ts'

export const rateKeys = ['retail', 'thekedar', 'wholesale', 'cost'] as const

export type RateKey = (typeof rateKeys)[number]

export const rateLabels: Record<RateKey, string> = {
  retail: 'Retail',
  thekedar: 'Thekedar',
  wholesale: 'Wholesale',
  cost: 'Laagat',
}

/** Some rates of an item's base unit. */
export type Rates = Partial<Record<RateKey, number>>

type ItemRates = Rates & { units?: ItemUnit[] }

const itemRates: Field<ItemRates> = { read: (value) => (value && typeof value === 'object' ? value : {}) }

const rateChangeFields = {
  date: looseInteger(),
  title: looseText(),
  /** for each item all its rates before (`o`), and the new ones that differ (`n`) */
  rows: listOf({ item: looseText(), name: looseText(), o: itemRates, n: itemRates }),
  undone: strictFlag(),
}

/** The saved changes of many rates at once, kept so that they can be undone. */
export const rateChanges = booksFamily('hw_log', 'rate_', [rateChangeFields, {}], {
  tag: 'rate',
  order: newestFirst('date'),
})

export type RateChange = DocOf<typeof rateChanges>

/** By how much rates are raised; below 0 they are lowered. */
export interface Raise {
  amount: number
  isPercent: boolean
}

/** A percentage ends on whole rupees, and below 100 on half ones. */
export function raisedRate(rate: number, { amount, isPercent }: Raise): number {
  if (!isPercent) return Math.max(roundMoney(rate + amount), 0)
  const exact = (rate * (100 + amount)) / 100
  return Math.max(roundedFrom(rate, exact, exact >= 100 ? roundRupees(exact) : roundRupees(exact * 2) / 2), 0)
}
