import type { DocFamily } from '../database/documents/docFamily.ts'
import { changeDoc, docsBetween } from '../database/documents/familyDocs.ts'
import { asMap, type DataMap, type Field, mapOf, optional } from '../database/field.ts'
import type { Tx } from '../database/Tx.ts'

/** What changed some values of a record: as they were before (`o`), and as it wrote them (`n`). */
export interface PriceChange<V = DataMap> {
  o: Partial<V>
  n: Partial<V>
}

const priceChange: Field<PriceChange> = { read: (value) => ({ o: asMap(asMap(value).o), n: asMap(asMap(value).n) }) }

/** What a purchase has changed of its goods, by their keys: if they were on it by mistake, they get it back. */
export const pricesGiven = optional(mapOf(priceChange))

/**
 * What is written to a record, also what it had already. Where this corrects an `earlier` change, it remembers what was there
 * before that.
 */
export function priceChangeOf<V extends object>(
  stored: V,
  written: Partial<V>,
  { o, n }: PriceChange = { o: {}, n: {} },
): PriceChange {
  const before = Object.fromEntries(Object.keys(written).map((key) => [key, stored[key as keyof V]]))
  return { o: { ...before, ...o }, n: { ...n, ...written } }
}

export interface Purchase {
  uid: string
  date?: number
  at?: number
  createdAt?: number
  prices?: Record<string, PriceChange>
}

/**
 * Takes goods off a purchase and tells what it alone had written to them: what another one since says, too, holds without it. The
 * next one then remembers what had been there before this one.
 */
export function writtenAlone(
  tx: Tx,
  purchases: DocFamily<Omit<Purchase, 'uid'>>,
  { uid, date, at, createdAt = 0, prices }: Purchase,
): (goods: string) => PriceChange {
  let since: readonly Purchase[] | undefined
  return (goods) => {
    const { o, n } = prices![goods]
    // read once for all goods, and only when some were on it by mistake
    since ??= docsBetween(tx, purchases, date ?? at ?? createdAt, tx.now)
      .filter((other) => other.uid !== uid)
      .sort((one, other) => typedAt(one) - typedAt(other))
    for (const key of Object.keys(n)) {
      const next = since.find(({ prices }) => prices?.[goods] && key in prices[goods].n)
      const known = next?.prices?.[goods].o
      if (!next || !known || JSON.stringify(known[key]) !== JSON.stringify(n[key])) continue
      known[key] = o[key]
      changeDoc(tx, purchases, next.uid, { prices: next.prices })
    }
    const isSaid = (key: string) => since!.some((other) => other.prices?.[goods]?.n[key] === n[key])
    return { o, n: Object.fromEntries(Object.entries(n).filter(([key]) => !isSaid(key))) }
  }
}

const typedAt = ({ createdAt, at = 0 }: Omit<Purchase, 'uid'>) => createdAt ?? at

/** The values from before that still stand as they were written. What somebody has changed since stays. */
export function asBefore<V extends object>(now: V, { o, n }: PriceChange<V>): Partial<V> {
  const kept = (Object.keys(n) as (keyof V)[]).filter((key) => now[key] === n[key])
  return Object.fromEntries(kept.map((key) => [key, o[key]])) as Partial<V>
}
