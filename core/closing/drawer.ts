import { type DateRange, dayKey, dayStart, daysLaterAt, isWithin } from '../formats/dates.ts'
import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'

/** Money that came in, or with a minus went out. A kind names those of its records; all else follows from them. */
export interface Movement {
  at: number
  amount: number
  /** what for: the key or the label of its row */
  row: string
  /** by card, transfer or JazzCash: it never lies in the drawer */
  isBank?: boolean
  /** what the shop earned by it, where no bill has it */
  profit?: number
}

type MovementsIn = (period: DateRange) => readonly Movement[]

/** What was counted in the evening of a day, as any kind stores it. */
export interface Closing {
  /** such as 2026-01-31 */
  day: string
  /** when it was counted */
  at: number
  /** the cash of the morning */
  opening: number
  counted: number
  /** taken out of the drawer then, to the bank or home */
  deposit?: number
}

export const cashOf = (movements: readonly Movement[]): number =>
  roundMoney(sumOf(movements, ({ amount, isBank }) => (isBank ? 0 : amount)))

/** The cash of each row. */
export const cashByRow = (movements: readonly Movement[]): Map<string, number> =>
  new Map([...Map.groupBy(movements, ({ row }) => row)].map(([row, moved]) => [row, cashOf(moved)]))

/** A day from its midnight to the next. */
export const dayRange = (start: number): DateRange => ({ start, end: daysLaterAt(start, 1, 0) - 1 })

/** Up to when a count knows the drawer. A day that is counted later is counted as its evening left it. */
function countedUntil({ day, at }: Pick<Closing, 'day' | 'at'>): number {
  const range = dayRange(dayStart(day))
  return isWithin(range, at) ? at : range.end
}

/** When a count was made that is stored `now`. Who only writes a note on an earlier day has not counted its drawer again. */
export const countedAt = (
  day: number,
  counted: number,
  before: Pick<Closing, 'at' | 'counted'> | undefined,
  now: number,
): number => (before?.counted === counted && !isWithin(dayRange(day), now) ? before.at : now)

/** An older count is none any more: home adds up what has moved since the last one after every sale. */
const lastingDays = 31

/**
 * The cash of a morning: what was counted last, less what was taken out then, and all cash that has moved since. A closed day has
 * the one that it was closed with.
 */
export function openingOn(start: number, closings: readonly Closing[], movementsIn: MovementsIn): number {
  const day = dayKey(start)
  const oldest = dayKey(daysLaterAt(start, -lastingDays, 0))
  const last = closings
    .filter((closing) => closing.day <= day && closing.day >= oldest)
    .reduce<Closing | undefined>((a, b) => (a && a.day > b.day ? a : b), undefined)
  if (!last) return 0
  if (last.day === day) return last.opening
  const { start: morning, end: midnight } = dayRange(dayStart(last.day))
  const moved = movementsIn({ start: morning, end: start - 1 })
  const cashIn = (period: DateRange) => cashOf(moved.filter(({ at }) => isWithin(period, at)))
  const until = countedUntil(last)
  const difference = last.counted - last.opening - cashIn({ start: morning, end: until })
  const late = cashIn({ start: until + 1, end: midnight })
  // What explains the count's difference, but for some change, was only written down after it: its cash was counted.
  const wasCounted = late !== 0 && Math.abs(difference - late) <= Math.abs(late) / 10
  const since = cashIn({ start: midnight + 1, end: start - 1 })
  return roundMoney(last.counted - (last.deposit ?? 0) + (wasCounted ? 0 : late) + since)
}
