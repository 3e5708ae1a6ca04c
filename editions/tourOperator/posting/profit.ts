import type { Post } from '#core/database/documents/docFamily.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { type AgencyBooks, sumIn, sumsIn } from '../access/record.ts'

// Profit is counted from the records, by day and by month, because the ledger knows some sales only once they are paid.

const profitSources = ['tickets', 'groups', 'counter', 'documents', 'currency', 'expenses'] as const
type ProfitSource = (typeof profitSources)[number]

const profitBook = (source: ProfitSource) => `jd.profit.${source}`

/** For a family's `post`: what a record of that date earns, or below 0 costs. */
export function postProfit(post: Post, source: ProfitSource, date: string, amount: number): void {
  for (const period of new Set([date.slice(0, 10), date.slice(0, 7), ''])) post(profitBook(source), period, amount)
}

/** What has been received for a ticket, less what was paid back, by ticket. */
export const ticketPaidBook = 'jd.ticketPaid'
const keptMoneyBook = 'jd.keptMoney'

/**
 * A ticket refunded without a credit note earns whatever was received for it. A `post` cannot know that sum, so these few
 * tickets are only listed, and their money is added when the profit is asked for.
 */
export const postKeptMoney = (post: Post, date: string, ticketId: string): void =>
  post(keptMoneyBook, `${date}|${ticketId}`, 1)

function keptMoney(books: AgencyBooks, period: string): number {
  const keys = [...sumsIn(books, keptMoneyBook).keys()].filter((key) => key.startsWith(period))
  return sumOf(keys, (key) => sumIn(books, ticketPaidBook, key.slice(key.lastIndexOf('|') + 1)))
}

/** A period is a day "yyyy-MM-dd", a month "yyyy-MM", or empty for all time. Expenses count below 0. */
export const profitFrom = (books: AgencyBooks, source: ProfitSource, period: string): number =>
  sumIn(books, profitBook(source), period) + (source === 'tickets' ? keptMoney(books, period) : 0)

export const periodProfit = (books: AgencyBooks, period: string): number =>
  sumOf(profitSources, (source) => profitFrom(books, source, period))
