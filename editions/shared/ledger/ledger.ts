import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { floatError } from '#core/formats/tolerances.ts'

/** Something that a party owes: the unpaid part of a bill, or an opening balance. */
export interface Due {
  id: string
  date: number
  amount: number
}

/** Something that pays dues off: a payment, or goods taken back. */
export interface Credit {
  id: string
  amount: number
  /** the id of the due that it was given for; what is left of it goes to the others */
  due?: string
}

interface Allocation<D extends Due> {
  /** every due, in the order given */
  dues: (D & { paid: number; left: number })[]
  /** which dues each credit went to, by the credit's id */
  applied: Map<string, { due: D; amount: number }[]>
  /** what the credits come to beyond all dues */
  advance: number
}

interface AllocationRules {
  /** amounts up to this count as nothing */
  tolerance?: number
  /** applied after each step, such as `roundMoney` */
  round?: (amount: number) => number
}

/** Sets credits off against dues, both in the order given: sort the dues by what is to be paid first. */
export function allocate<D extends Due>(
  dues: readonly D[],
  credits: readonly Credit[],
  { tolerance = floatError, round = (amount) => amount }: AllocationRules = {},
): Allocation<D> {
  const open = dues.map((due) => ({ ...due, paid: 0, left: Math.max(0, due.amount) }))
  const unused = credits.map((credit) => ({ ...credit }))
  const applied: Allocation<D>['applied'] = new Map(credits.map(({ id }) => [id, []]))
  const pay = (credit: Credit, at: number) => {
    const due = open[at]
    if (credit.amount <= tolerance || due.left <= tolerance) return
    const amount = round(Math.min(credit.amount, due.left))
    due.paid = round(due.paid + amount)
    due.left = round(due.left - amount)
    credit.amount = round(credit.amount - amount)
    applied.get(credit.id)?.push({ due: dues[at], amount })
  }

  const places = new Map(dues.map(({ id }, at) => [id, at]))
  for (const credit of unused) {
    const at = credit.due === undefined ? undefined : places.get(credit.due)
    if (at !== undefined) pay(credit, at)
  }
  let next = 0
  for (const credit of unused) {
    while (next < open.length && credit.amount > tolerance) {
      pay(credit, next)
      if (credit.amount > tolerance) next++
    }
  }
  const advance = unused.reduce((sum, { amount }) => (amount > tolerance ? sum + amount : sum), 0)
  return { dues: open, applied, advance: round(advance) }
}

/** One line of a khata: by how much more the party owes, and by how much less. */
export interface Movement {
  date: number
  debit: number
  credit: number
}

export type Running<M> = M & { balance: number }

/** The movements oldest first, each with the balance after it. Those of the same moment keep their order. */
export function runningRows<M extends Movement>(movements: readonly M[]): Running<M>[] {
  let balance = 0
  return movements
    .toSorted((a, b) => a.date - b.date)
    .map((movement) => {
      balance += movement.debit - movement.credit
      return { ...movement, balance }
    })
}

/** The part of a khata (oldest first) that lies in a period, with the balances before and after it. */
export function windowRows<Row extends Running<Movement>>(all: readonly Row[], { start, end }: DateRange) {
  const rows = all.filter(({ date }) => date >= start && date <= end)
  const opening = all.findLast(({ date }) => date < start)?.balance ?? 0
  const sum = (side: 'debit' | 'credit') => sumOf(rows, (row) => row[side])
  return { opening, rows, debit: sum('debit'), credit: sum('credit'), closing: rows.at(-1)?.balance ?? opening }
}

export const dayLength = 86_400_000

/** Whole days from a moment until now. */
export const daysSince = (date: number, now: number): number => Math.trunc((now - date) / dayLength)

/**
 * What is left of the dues, by age: one sum up to each limit in days, and a last one for what is older.
 * `ageBuckets(allocate(dues, credits).dues, now)` gives 0–30, 31–60 and over 60 days.
 */
export function ageBuckets(
  dues: readonly { date: number; left: number }[],
  now: number,
  limits: readonly number[] = [30, 60],
  ageOf = daysSince,
): number[] {
  const sums = Array<number>(limits.length + 1).fill(0)
  for (const { date, left } of dues) {
    const age = ageOf(date, now)
    const bucket = limits.findIndex((limit) => age <= limit)
    sums[bucket < 0 ? limits.length : bucket] += left
  }
  return sums
}
