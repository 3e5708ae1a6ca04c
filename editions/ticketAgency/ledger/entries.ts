import type { Post } from '#core/database/documents/docFamily.ts'
import { looseInteger, looseText } from '#core/database/field.ts'
import { type DateRange, formatDate, isWithin } from '#core/formats/dates.ts'
import { roundMoney, roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'

// What tickets, item buys, payments and expenses have in common.

export const paymentModes = ['Cash', 'Bank', 'JazzCash', 'EasyPaisa'] as const

export const paymentMode = () => looseText('Cash')

export const entryFields = {
  date: looseInteger(),
  createdAt: looseInteger(),
  /** the name of the user who made it */
  by: looseText(),
  /** the last time it went to the recycle bin */
  deletedAt: looseInteger(),
  deletedBy: looseText(),
  deletedText: looseText(),
}

export interface Dated {
  date: number
  createdAt: number
}

/** As the log writes them. */
export const toldAmount = (amount: number): string => String(roundRupees(amount))
export const toldDay = (at: number): string => formatDate(at, 'dd/MM/yyyy')

export const midnight = (at: number): number => new Date(at).setHours(0, 0, 0, 0)

/** An entry made on its own day happened when it was saved; one that was dated back or ahead, at its date. */
export const entryMoment = ({ date, createdAt }: Dated): number =>
  Math.abs(createdAt - date) <= longestDay && midnight(createdAt) === midnight(date) ? createdAt : date

const longestDay = 1.1 * dayLength

/** The entries whose moment lies in a period. The calendar is slow, and is asked only for dates near the period's ends. */
export const entriesIn = <Entry extends Dated>(entries: readonly Entry[], range: DateRange): Entry[] =>
  entries.filter((entry) => {
    const inside = Math.min(entry.date - range.start, range.end - entry.date)
    return Math.abs(inside) > longestDay ? inside > 0 : isWithin(range, entryMoment(entry))
  })

export const roundedSum = <T>(items: readonly T[], amountOf: (item: T) => number): number =>
  roundMoney(sumOf(items, amountOf))

/** The books that the entries post to. */
export const books = {
  /** by party id: how many entries name the party */
  entries: 'zv.entries',
  /** by series: how many of its documents have no stored number */
  unnumbered: 'zv.unnumbered',
}

export function postParties(post: Post, ...partyIds: string[]): void {
  for (const id of new Set(partyIds)) if (id) post(books.entries, id, 1)
}
