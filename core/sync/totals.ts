import { isMap } from '../database/field.ts'

/**
 * The last change of a device's series that is in a record's figures, and what all of them came to. With `joined`, those up to that
 * one are known to have come here inside somebody's data: the changes themselves may still follow.
 */
export type Total = readonly [last: number, sums: Record<string, number>, joined?: number]

/**
 * By `totalName`. They say of a part of the record's figures who is in it: what two stores both have can be told from what only
 * one of them has. The rest of a figure came with a whole record.
 */
export type Totals = Record<string, Total>

const isTotal = (total: unknown) =>
  Array.isArray(total) &&
  isMap(total[1]) &&
  [total[0], total[2] ?? 0, ...Object.values(total[1])].every(Number.isFinite)

export const asTotals = (value: unknown): Totals =>
  isMap(value) && Object.values(value).every(isTotal) ? (value as unknown as Totals) : {}

/**
 * A device has a series for each store to which it sends changes, and begins a new one when that has lost something. What waits while
 * a backup is made has one, too.
 */
export const totalName = (device: string, series = 0) => `${device.slice(0, 6)}/${series}`

const isOnce = (name: string) => name.startsWith('once:')

/**
 * What counts once, whoever does it, has a total under its own key, with its time as the number: so it counts once also where
 * two stores come together.
 */
export const onceTotal = (onceKey: string, by: string): [name: string, time: number] => [
  onceKey.split(':').slice(0, 2).join(':'),
  Number(by.split(':')[3]) || 1,
]

const mostOnce = 20

/** Without those presses that are too old among `all` to have a total of their own: they belong to the rest of the figure. */
export function withoutOld(totals: Totals, all = totals): Totals {
  const times = Object.entries(all).flatMap(([name, [time]]) => (isOnce(name) ? time : []))
  if (times.length <= mostOnce) return totals
  const oldest = times.toSorted((a, b) => b - a)[mostOnce - 1]
  return Object.fromEntries(Object.entries(totals).filter(([name, [time]]) => !isOnce(name) || time >= oldest))
}

const round = (sum: number) => Math.round(sum * 1e6) / 1e6

export const lastOf = (totals: Totals, name: string): number => totals[name]?.[0] ?? 0

export function addToTotal(totals: Totals, name: string, amounts: Record<string, number>, number: number): Totals {
  const [known, sums, joined] = totals[name] ?? [0, {}]
  const added = Object.entries(amounts).map(([figure, amount]) => [figure, round((sums[figure] ?? 0) + amount)])
  const all = { ...sums, ...Object.fromEntries(added) }
  // A change that was refused for a while comes after later ones. With it the total is a later one, too.
  const reached = number < known ? round(known + 0.001) : number
  return withoutOld({ ...totals, [name]: joined === undefined ? [reached, all] : [reached, all, joined] })
}

/** Without a change that is still to come by itself. */
export function takeFromTotal(totals: Totals, name: string, amounts: Record<string, number>, number: number): Totals {
  const { [name]: total, ...others } = totals
  if (!total || isOnce(name)) return others
  const [last, sums] = total
  const left = Object.entries(sums).map(([figure, sum]) => [figure, round(sum - (amounts[figure] ?? 0))])
  return { ...others, [name]: [Math.min(last, number - 1), Object.fromEntries(left)] }
}

/** The totals that go further than the known ones. */
export const laterTotals = (totals: Totals, known: Totals): Totals =>
  Object.fromEntries(Object.entries(totals).filter(([name, [last]]) => last > lastOf(known, name)))

/** Without what counts once and is in the known ones, too: who has decided already keeps to it. */
export const withoutDecided = (totals: Totals, known: Totals): Totals =>
  Object.fromEntries(Object.entries(totals).filter(([name]) => !(isOnce(name) && name in known)))

/** Of each total the one that goes further. */
export function mergeTotals(known: Totals, others: Totals): Totals {
  const later = laterTotals(others, known)
  return Object.keys(later).length > 0 ? { ...known, ...later } : known
}

export const sumOfTotals = (totals: Totals, figure: string): number =>
  round(Object.values(totals).reduce((sum, [, sums]) => sum + (sums[figure] ?? 0), 0))
