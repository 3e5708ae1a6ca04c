/*
 * Turns ticket data and errors into what the user reads: category labels, a status pill, relative
 * times and failure messages. The wording goes through `say` while each function runs, so no text
 * is fixed when the module loads.
 */
import { formatDate } from '#core/formats/dates.ts'
import { say } from '#core/formats/say.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import type { FeatureIconKey, LineIconKey } from '#kit/icons/IconKey.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { isClosed, type SupportTicket } from './supportTicket.ts'

interface Category {
  label: string
  icon: LineIconKey | FeatureIconKey
}

/** What questions are about, in the order in which they are offered. */
export const supportCategories = (): Readonly<Record<string, Category>> => ({
  bill: { label: 'Bill / Counter', icon: 'sale' },
  print: { label: 'Printer', icon: 'printer' },
  sync: { label: 'Sync / Backup', icon: 'cloud' },
  stock: { label: 'Stock / Products', icon: 'stocks' },
  khata: { label: say('Ledger / Accounts', 'Khata / Hisaab'), icon: 'due_list' },
  account: { label: 'Login / Account', icon: 'user' },
  idea: { label: say('New feature', 'Naya feature'), icon: 'animation' },
  other: { label: say('Something else', 'Kuch aur'), icon: 'message' },
})

/**
 * An unknown key gets the `other` entry. `hasOwn` is needed because a plain lookup of "toString"
 * would find an inherited function.
 */
export function categoryOf(key: string): Category {
  const all = supportCategories()
  return Object.hasOwn(all, key) ? all[key] : all.other
}

export function TicketStatus({ ticket }: { ticket: SupportTicket }) {
  return isClosed(ticket) ? (
    <Pill tone="success">{say('Solved', 'Hal ho gaya')}</Pill>
  ) : (
    <Pill tone="info">{say('Open', 'Khula')}</Pill>
  )
}

/** A time as "5 min pehle" or as a date; empty for 0. */
export function supportRelativeTime(at: number, now = Date.now()): string {
  if (at <= 0) return ''
  // Whole minutes, cut towards zero: 59,999 ms gives 0. A time ahead of this clock gives 0 or less
  // and also reads as "now".
  const minutes = Math.trunc((now - at) / 60_000)
  if (minutes < 1) return say('now', 'abhi')
  if (minutes < 60) return say(`${minutes} min ago`, `${minutes} min pehle`)
  // Compares local calendar days, not 24 hours. At 00:45 a message from 23:30 gets its date, while
  // at 00:15 it is still "45 min ago", as minutes are tested first.
  const day = (time: number) => new Date(time).toDateString()
  return day(at) === day(now) ? `${say('Today', 'Aaj')} ${formatDate(at, 'h:mm a')}` : formatDate(at, 'd MMM, h:mm a')
}

/** Why a call to the support team's server failed, for the user. */
export function problemText(error: unknown): string {
  // Anything other than an `ApiError` is reported as a lost connection, including errors thrown by
  // the program itself.
  if (!(error instanceof ApiError))
    return say(
      'No contact with the server. Check the connection or the server address.',
      'Server se rabta nahi ho saka. Connection ya server address check karein.',
    )
  return error.isUnknownAction
    ? say(
        'The server is being updated - please use WhatsApp for now.',
        'Server update ho raha hai - abhi WhatsApp par rabta karein.',
      )
    : error.message
}
