/*
 * Works out the notices of the agency: overdue and due tickets, supplier debts, unpaid expenses,
 * refunds still owed and passports about to expire. All of it is computed afresh from the ledger
 * for a given moment, and nothing is stored. Each condition yields either an alert with the menu
 * entry that deals with it or false, which `present` drops, so an agency with nothing open gets an
 * empty list. The order in the code is the order on the screen.
 */
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { halfRupee, isPositive } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { passportExpiresSoon } from '#editions/shared/airTickets/airTickets.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { KindAlert } from '#editions/shared/shell/alerts.ts'
import { money } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { type AgencyLedger, ledgerOf } from '../ledger/AgencyLedger.ts'
import { midnight, roundedSum } from '../ledger/entries.ts'
import { agencyEntries } from '../menu.tsx'
import {
  type AirTicket,
  dueDate,
  passengersOf,
  passportDays,
  refundMoment,
  type TicketPassenger,
} from '../tickets/ticket.ts'

/** Passengers of the last year and of coming journeys whose passport ends within six months; the earliest end first. */
export function expiringPassports(ledger: AgencyLedger, now: number) {
  const oldest = midnight(now) - 365 * dayLength
  const found = new Map<string, { passenger: TicketPassenger; ticket: AirTicket }>()
  // A ticket is left out for its age only if it was both sold more than 365 days ago and its
  // journey is over; one sold 400 days ago for a flight next week still counts. Tickets in any
  // state other than issued or reissued are left out regardless of dates.
  for (const ticket of ledger.records.tickets.rows) {
    if (
      (ticket.date < oldest && ticket.travelDate < now) ||
      (ticket.status !== 'issued' && ticket.status !== 'reissued')
    )
      continue
    for (const passenger of passengersOf(ticket)) {
      if (!passportExpiresSoon(passenger.passExp, now, passportDays)) continue
      // One person may be on several tickets. The passport number in capitals identifies him, so
      // "ab1" and "AB1" are one; without a number, his name in small letters and the expiry date
      // do.
      const key = passenger.passport.toUpperCase() || `${passenger.name.toLowerCase()}|${passenger.passExp}`
      // The first ticket met in the ledger's order stays with the passenger; later ones are
      // ignored.
      if (!found.has(key)) found.set(key, { passenger, ticket })
    }
  }
  return [...found.values()].sort((a, b) => a.passenger.passExp - b.passenger.passExp)
}

/** What needs attention today. */
export function agencyAlerts(shop: ShopController, now = Date.now()): KindAlert[] {
  const ledger = ledgerOf(shop)
  // Half-loaded books would give wrong counts, so there are no alerts until all is loaded.
  if (!ledger.loaded) return []
  const today = periodRange('today', now)
  // Taken up to the end of today and then split at its start. With 7 tickets in `dueSoon` of which
  // 5 fell due before today, `overdue` has 5 and `dueToday` is 2, so no ticket is in both alerts.
  const dueSoon = ledger.pendingTickets().filter((ticket) => dueDate(ticket) <= today.end)
  const overdue = dueSoon.filter((ticket) => dueDate(ticket) < today.start)
  const dueToday = dueSoon.length - overdue.length
  const unpaid = ledger.records.expenses.where('paid', false)
  const refunded = ledger.refundedTickets()
  const dueOf = (ticket: AirTicket) => ledger.ticketRefundDue(ticket)
  // Only refunds with something left to pay count, so one settled in full is not in the number or
  // the sum.
  const refunds = refunded.map(dueOf).filter(isPositive)
  const isPast = (ticket: AirTicket) => refundMoment(ticket) < now
  // Takes the customers' refunds whose moment has passed out of the overdue payables, since they
  // have an alert of their own below. Overdue payables of 50,000 with 8,000 of such refunds leave
  // 42,000 for the suppliers.
  const toSuppliers = ledger.totalOf('payable', now).overdue - roundedSum(refunded.filter(isPast), dueOf)
  const passports = expiringPassports(ledger, now)
  // The supplier alert needs more than half a rupee, so that a remainder of rounding does not
  // raise it. Long lists are cut in the detail line to 5 booking codes or 4 names, while the title
  // counts them all.
  return present<KindAlert>(
    overdue.length > 0 && {
      icon: 'warning',
      tone: 'danger',
      title: `${overdue.length} tickets overdue • ${money(roundedSum(overdue, (ticket) => ledger.ticketOutstanding(ticket)))}`,
      detail: overdue
        .slice(0, 5)
        .map(({ pnr }) => pnr)
        .join(', '),
      entry: agencyEntries.pending,
    },
    dueToday > 0 && {
      icon: 'pending',
      tone: 'warning',
      title: say(`${dueToday} ticket payments are due today`, `${dueToday} tickets ki payment aaj due hai`),
      detail: say('View Daily Pending Sheet', 'Daily Pending Sheet dekhein'),
      entry: agencyEntries.pending,
    },
    toSuppliers > halfRupee && {
      icon: 'cash_out',
      tone: 'warning',
      title: say(`${money(toSuppliers)} overdue to suppliers`, `Suppliers ko ${money(toSuppliers)} dena overdue`),
      detail: 'Payables report',
      entry: agencyEntries.payables,
    },
    unpaid.length > 0 && {
      icon: 'expense',
      tone: 'info',
      title: say(`${unpaid.length} expenses unpaid`, `${unpaid.length} kharchay unpaid`),
      detail: money(roundedSum(unpaid, ({ amount }) => amount)),
      entry: agencyEntries.expenses,
    },
    refunds.length > 0 && {
      icon: 'return',
      tone: 'warning',
      title: say(
        `${refunds.length} refunds still to pay back to customers`,
        `${refunds.length} refund customers ko wapas dene baqi`,
      ),
      detail: money(roundedSum(refunds, (amount) => amount)),
      entry: agencyEntries.refunds,
    },
    passports.length > 0 && {
      icon: 'passport',
      tone: 'danger',
      title: say(
        `${passports.length} passports expire within 6 months`,
        `${passports.length} passport 6 mahine mein expire`,
      ),
      detail: passports
        .slice(0, 4)
        .map(({ passenger }) => passenger.name)
        .join(', '),
      entry: agencyEntries.passport,
    },
  )
}
