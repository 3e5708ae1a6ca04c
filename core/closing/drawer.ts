import { type DateRange, dayKey, dayStart, daysLaterAt, isWithin } from '../formats/dates.ts'
import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'

// What lies in the drawer: what was counted last, less what was taken home, and all cash that has moved since (`drawerOn`).

/** Money that came in, or with a minus went out. A kind names those of its records; all else follows from them. */
export interface Movement {
  at: number
  amount: number
  /** what for: the key or the label of its row */
  row: string
  /** by card, transfer or JazzCash: it never lies in the drawer */
  isBank?: boolean
}

type MovementsIn = (period: DateRange) => readonly Movement[]

/** What was counted in the evening of a day, as any kind stores it. */
export interface Closing {
  /** such as 2026-01-31 */
  day: string
  /** when it was counted */
  at: number
  opening: number
  counted: number
  /** taken out of the drawer afterwards, to the bank or home */
  deposit: number
}

export interface DrawerDay {
  /** the cash of the morning: what the last closing left, and what the drawer took since */
  opening: number
  /** what came into the drawer on the day minus what went out */
  netCash: number
  /** the part of it that moved after the day was closed */
  later: number
  /** when cash of the day moved last: later than now where a clock was ahead */
  lastMove: number
  /** the cash at the end of the day, or by now: once it was counted, what was left and what moved since */
  left: number
  /** earlier days that nobody closed; their cash is in `opening` */
  unclosed: readonly string[]
  /** cash moved, and nobody had counted it by midnight */
  isOverdue: boolean
  /** no closing tells the morning's cash: it is the first, or the last was too long ago */
  isFirst: boolean
  /** what moved on the days after it, up to today: who closes the day only now finds it in the drawer */
  since: number
}

const movesCash = ({ amount, isBank }: Movement) => amount !== 0 && !isBank

export const cashOf = (movements: readonly Movement[]): number =>
  roundMoney(sumOf(movements, ({ amount, isBank }) => (isBank ? 0 : amount)))

/** Whether cash that moved is why a count differs: less than half of the difference is left without it. */
export const isReasonFor = (moved: number, difference: number): boolean =>
  Math.abs(difference - moved) < Math.abs(difference) / 2

/** The cash of each row. */
export const cashByRow = (movements: readonly Movement[]): Map<string, number> =>
  new Map([...Map.groupBy(movements, ({ row }) => row)].map(([row, moved]) => [row, cashOf(moved)]))

/** A day from its midnight to the next. */
export const dayRange = (start: number): DateRange => ({ start, end: daysLaterAt(start, 1, 0) - 1 })

/** Up to when a count knows the drawer. A day that is counted later is counted as its evening left it. */
export function countedUntil({ day, at }: Pick<Closing, 'day' | 'at'>): number {
  const range = dayRange(dayStart(day))
  return isWithin(range, at) ? at : range.end
}

/** So many days later a count says nothing any more: who does not close his days takes cash home without writing it down. */
export const lastingDays = 31

/** Answers every question about the drawer of one day, a closed one and one that is still open. */
export function drawerOn(start: number, closings: readonly Closing[], movementsIn: MovementsIn): DrawerDay {
  const day = dayKey(start)
  const own = closings.find((closing) => closing.day === day)
  const oldest = dayKey(daysLaterAt(start, -lastingDays, 0))
  const last = closings
    .filter((closing) => closing.day < day && closing.day >= oldest)
    .reduce<Closing | undefined>((a, b) => (a && a.day > b.day ? a : b), undefined)
  const since = last && !own ? movementsIn({ start: countedUntil(last) + 1, end: start - 1 }) : []
  const today = movementsIn(dayRange(start))
  const later = own ? cashOf(today.filter(({ at }) => at > countedUntil(own))) : 0
  const opening = own?.opening ?? roundMoney((last ? last.counted - last.deposit : 0) + cashOf(since))
  const netCash = cashOf(today)
  const lastMove = Math.max(0, ...today.filter(movesCash).map(({ at }) => at))
  return {
    opening,
    netCash,
    later,
    lastMove,
    isOverdue: lastMove > 0 && !(own && isWithin(dayRange(start), own.at)),
    left: roundMoney(own ? own.counted - own.deposit + later : opening + netCash),
    // asked for on one page only, while the home page asks for the rest after every sale
    get unclosed() {
      return [...new Set(since.filter(movesCash).map(({ at }) => dayKey(at)))]
        .filter((open) => open !== last?.day)
        .sort()
    },
    isFirst: !own && !last,
    get since() {
      const isLast = !closings.some((closing) => closing.day > day)
      return isLast ? cashOf(movementsIn({ start: dayRange(start).end + 1, end: dayRange(Date.now()).end })) : 0
    },
  }
}

/** What was too much or missing when a day was closed; below 0 it was missing. */
export const closingDifference = ({ counted }: Closing, { opening, netCash, later }: DrawerDay): number =>
  roundMoney(counted - opening - netCash + later)
