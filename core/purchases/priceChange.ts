import { asMap, type DataMap, type Field, mapOf, optional } from '../database/field.ts'

/** What changed some values of a record: as they were before (`o`), and as it wrote them (`n`). */
export interface PriceChange<V = DataMap> {
  o: Partial<V>
  n: Partial<V>
}

const priceChange: Field<PriceChange> = { read: (value) => ({ o: asMap(asMap(value).o), n: asMap(asMap(value).n) }) }

/** What a purchase has changed of its goods, by their keys: if they were on it by mistake, they get it back. */
export const pricesGiven = optional(mapOf(priceChange))

/** What is written to a record. Where this corrects an `earlier` change, it remembers what was there before that. */
export function priceChangeOf<V extends object>(
  stored: V,
  written: Partial<V>,
  { o, n }: PriceChange = { o: {}, n: {} },
): PriceChange {
  const isNew = ([key, value]: [string, unknown]) => JSON.stringify(value) !== JSON.stringify(stored[key as keyof V])
  const changed = Object.entries(written).filter(isNew)
  const before = Object.fromEntries(changed.map(([key]) => [key, stored[key as keyof V]]))
  return { o: { ...before, ...o }, n: { ...n, ...Object.fromEntries(changed) } }
}

/** The values from before that still stand as they were written. What somebody has changed since stays. */
export function asBefore<V extends object>(now: V, { o, n }: PriceChange<V>): Partial<V> {
  const kept = (Object.keys(n) as (keyof V)[]).filter((key) => now[key] === n[key])
  return Object.fromEntries(kept.map((key) => [key, o[key]])) as Partial<V>
}
