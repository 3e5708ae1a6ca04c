/*
 * Turns the agency's ledger into the content of each report: summary figures, table sections and
 * the columns that its picture shows. The reports table ties each key to its texts and its build
 * function; offeredReports lists what a user may open, and buildAgencyReport runs the chosen
 * builder and adds the title and a default subtitle. Sale and profit reports work on ticket moves,
 * in which a refund is a row apart from its sale. Open accounts and passports are taken as of now,
 * and the pending sheet uses only the end of the range. Where seesProfit is false, cost and profit
 * figures are left out or the whole report is not offered.
 */
import type { DateRange } from '#core/formats/dates.ts'
import { amountText, percentText } from '#core/formats/numberText.ts'
import { present } from '#core/formats/present.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { say } from '#core/formats/say.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { LabelValue } from '#core/receipts/receipt.ts'
import { daysSince } from '#editions/shared/ledger/ledger.ts'
import { type Report, type TableColumn, tableOf } from '#kit/data/report.ts'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { expiringPassports } from '../dashboard/alerts.ts'
import type { AgencyLedger } from '../ledger/AgencyLedger.ts'
import { agingBuckets, agingLabels, overdueOf } from '../ledger/account.ts'
import { midnight, roundedSum } from '../ledger/entries.ts'
import {
  type AgencyPeriodSummary,
  groupTickets,
  recordsIn,
  summaryOf,
  type TicketMove,
  ticketMoves,
} from '../ledger/periodFigures.ts'
import { periodText } from '../texts.ts'
import {
  type AirTicket,
  dueDate,
  inRefundState,
  marginPct,
  netSale,
  refundMoment,
  refundsOf,
  refundWord,
  routeCode,
} from '../tickets/ticket.ts'
import { type DayBookKind, dayBookRows } from './dayBook.ts'

interface ReportInput {
  ledger: AgencyLedger
  range: DateRange
  /** without it no report has a cost or a profit in it */
  seesProfit: boolean
  /**
   * Only the day book reads this; the other builders ignore it.
   */
  kind?: DayBookKind
}

interface ReportContent extends Report {
  /** the columns of the first table that its picture shows */
  pictured: readonly string[]
  /** for a table of parties: the id of each row's party */
  partyIds?: readonly string[]
}

/**
 * Builders leave out the title, which comes from the reports table, and give a subtitle only when
 * the text of the period would not suit them.
 */
type Built = Omit<ReportContent, 'title'>

/**
 * Lets a caller write `seesProfit && [...]` in the list: present drops the false entries, so no
 * gap is left in the summary.
 */
const figures = (...pairs: (LabelValue | false)[]) => present(...pairs)

function dayBook({ ledger, range, kind, seesProfit }: ReportInput): Built {
  const rows = dayBookRows(ledger, range, kind)
  // Adds up the same rows that the table lists, so with a kind chosen the summary covers just the
  // entries on show.
  const total = (key: 'moneyIn' | 'moneyOut' | 'sale' | 'profit') => roundedSum(rows, (row) => row[key])
  return {
    summary: figures(
      ['Entries', amountText(rows.length)],
      ['Money in', money(total('moneyIn'))],
      ['Money out', money(total('moneyOut'))],
      ['Sale', money(total('sale'))],
      seesProfit && ['Net profit', money(total('profit'))],
    ),
    pictured: ['Date', 'Type', 'Party', 'In', 'Out'],
    sections: [
      tableOf(rows, [
        ['Date', ({ at }) => dateTimeText(at)],
        ['Type', (row) => row.type],
        ['No.', (row) => row.number],
        ['Party', (row) => row.party],
        ['Detail', (row) => row.detail],
        ['Mode', (row) => row.mode],
        ['In', (row) => row.moneyIn, 'sum'],
        ['Out', (row) => row.moneyOut, 'sum'],
        ['Sale', (row) => row.sale, 'sum'],
        seesProfit && ['Profit', (row) => row.profit, 'sum'],
      ]),
    ],
  }
}

/** A refund is a line of its own, on its own day. */
const pnrOf = ({ ticket, isRefund }: TicketMove) => (isRefund ? `${ticket.pnr} (${refundWord(ticket)})` : ticket.pnr)

/** What still has to be paid back stands with the last refund of its ticket. */
const leftToPayBack = (ledger: AgencyLedger, refund: AirTicket): number =>
  ledger.records.tickets.get(refund.uid)?.statusAt === refund.statusAt ? ledger.ticketRefundDue(refund) : 0

/** What a sale brought until it was refunded, or below 0 what a refund took of that. */
function receivedBy(ledger: AgencyLedger, { ticket: { uid, rfCust, statusAt }, isRefund }: TicketMove): number {
  // The ticket in a move can have a different statusAt from the record, so the payments are asked
  // of the record itself. The move must come from this same ledger, or there is no record to find.
  const ticket = ledger.records.tickets.get(uid)!
  // Without a refund there is nothing to split, and the sale shows simply what was paid.
  if (!inRefundState(ticket)) return ledger.ticketPaid(ticket)
  const paid = ledger.mostPaid(ticket)
  // The sale row keeps the full amount once paid; the refund rows then take their parts off it, so
  // that the column adds up to what was kept.
  if (!isRefund) return paid
  // The first refunds lower what is still owed.
  const later = roundedSum(refundsOf(ticket), (refund) => (refund.statusAt > statusAt ? refund.rfCust : 0))
  // Net sale less what is outstanding is the money kept, and paid less that is what all refunds
  // took together. Later refunds are served first. With 700 paid, a net sale of 400 and nothing
  // outstanding, 300 was taken: of refunds of 200 and then 400, the second gets -300 and the
  // first, at 300 - 400, gets 0.
  const taken = paid - (netSale(ticket) - ledger.ticketOutstanding(ticket)) - later
  // A refund never takes more than its own amount nor less than nothing. The `|| 0` turns the -0
  // that negating zero gives into a plain 0.
  return -roundMoney(Math.max(0, Math.min(rfCust, taken))) || 0
}

function saleReport({ ledger, range }: ReportInput): Built {
  const records = recordsIn(ledger, range)
  const { tickets, buys } = records
  const moves = ticketMoves(records)
  // Items without a sale amount have nothing to report here and are left out of both the totals
  // and the table.
  const sold = buys.filter(({ sale }) => sale > 0)
  // Summed over tickets and not over moves, because a refund move carries its ticket again and
  // would count the same balance twice. The Pending column puts 0 on refund rows for the same
  // reason.
  const pending = roundedSum(tickets, (ticket) => ledger.ticketOutstanding(ticket))
  // An item's balance is what is left on its entry among the party's open receivables. No open
  // entry means nothing is pending, and an item without a party counts as a cash sale. An item
  // sold at 500 with 200 left shows 300 received.
  const itemPending = ({ uid, soldTo }: (typeof sold)[number]) =>
    soldTo ? (ledger.accountOf(soldTo).receivable.open.find(({ id }) => id === uid)?.left ?? 0) : 0
  return {
    summary: [
      ['Tickets', amountText(tickets.length)],
      ['Ticket sale', money(roundedSum(moves, ({ sale }) => sale))],
      [say('Item sale', 'Saman sale'), money(roundedSum(sold, ({ sale }) => sale))],
      ['Pending', money(pending + roundedSum(sold, itemPending))],
    ],
    pictured: ['Date', 'PNR', 'Passenger', 'Sale', 'Pending'],
    sections: [
      tableOf(
        moves,
        [
          ['Date', ({ at }) => dateText(at)],
          ['Invoice', ({ ticket }) => ledger.invoiceNo(ticket)],
          ['PNR', pnrOf],
          ['Passenger', ({ ticket }) => ticket.pax],
          ['Party', ({ ticket }) => ledger.partyName(ticket.soldTo)],
          ['Sale', ({ sale }) => sale, 'sum'],
          ['Received', (move) => receivedBy(ledger, move), 'sum'],
          ['Pending', ({ ticket, isRefund }) => (isRefund ? 0 : ledger.ticketOutstanding(ticket)), 'sum'],
        ],
        'Tickets',
      ),
      tableOf(
        sold,
        [
          ['Date', ({ date }) => dateText(date)],
          ['Item', ({ item }) => item],
          ['Party', ({ soldTo }) => (soldTo ? ledger.partyName(soldTo) : 'Cash')],
          ['Sale', ({ sale }) => sale, 'sum'],
          ['Received', (buy) => buy.sale - itemPending(buy), 'sum'],
          ['Pending', itemPending, 'sum'],
        ],
        say('Items', 'Saman'),
      ),
    ],
  }
}

function profitReport({ ledger, range }: ReportInput): Built {
  const records = recordsIn(ledger, range)
  const moves = ticketMoves(records)
  // Used for the rows and for the total alike, so each move is rounded before it is added.
  const profitOf = ({ sale, cost }: TicketMove) => roundMoney(sale - cost)
  // The margin in the summary comes from these totals and is no average of the rows: profits of 10
  // on 100 and 60 on 300 are worked out as 70 on 400, not as the mean of 10% and 20%.
  const [sale, profit] = [roundedSum(moves, (move) => move.sale), roundedSum(moves, profitOf)]
  return {
    summary: [
      ['Tickets', amountText(records.tickets.length)],
      ['Sale', money(sale)],
      ['Margin', percentText(marginPct(profit, sale))],
      ['Profit', money(profit)],
    ],
    pictured: ['Date', 'PNR', 'Cost', 'Sale', 'Profit'],
    sections: [
      tableOf(moves, [
        ['Date', ({ at }) => dateText(at)],
        ['PNR', pnrOf],
        ['Passenger', ({ ticket }) => ticket.pax],
        ['Route', ({ ticket }) => routeCode(ticket)],
        ['Cost', ({ cost }) => cost, 'sum'],
        ['Sale', (move) => move.sale, 'sum'],
        ['Profit', profitOf, 'sum'],
        ['Margin', (move) => (move.isRefund ? '' : percentText(marginPct(profitOf(move), move.sale))), 'right'],
      ]),
    ],
  }
}

/**
 * Takes only a finished summary, so it can be used apart from the report. Expenses keep the sign
 * they have in the summary here, while profitAndLoss negates them line by line.
 */
export const profitFigures = (summary: AgencyPeriodSummary): LabelValue[] => [
  ['Sale', money(summary.netSales)],
  ['Ticket profit', money(summary.ticketProfit)],
  [say('Items profit', 'Saman profit'), money(summary.itemProfit)],
  [say('Expenses', 'Kharchay'), money(summary.expenses)],
  ['Net profit', money(summary.net)],
]

function profitAndLoss({ ledger, range }: ReportInput): Built {
  const records = recordsIn(ledger, range)
  const summary = summaryOf(records)
  // Categories keep the order in which they first occur among the expenses; a period without
  // expenses adds no lines after the gross profit.
  const categories = Map.groupBy(records.expenses, ({ category }) => category)
  // Amounts that lower the profit are negated, so the list reads downwards as a calculation. The
  // lines in capitals are subtotals within the same column.
  const lines: (readonly [string, number])[] = [
    ['Ticket sale', summary.sales],
    ['Refunds to customers', -summary.customerRefunds],
    ['Air bill (cost)', -summary.cost],
    ['Supplier refunds', summary.supplierRefunds],
    ['TICKET PROFIT', summary.ticketProfit],
    [say('Items profit', 'Saman profit'), summary.itemProfit],
    ['GROSS PROFIT', summary.profit],
    ...[...categories].map(([category, spent]) => [category, -roundedSum(spent, ({ amount }) => amount)] as const),
  ]
  // The total is handed over from the summary, since adding up the column would count the
  // subtotals a second time. The 1 in amounts is the index of the Amount column.
  return {
    summary: profitFigures(summary),
    pictured: ['Detail', 'Amount'],
    sections: [{ headers: ['Detail', 'Amount'], rows: lines, amounts: [1], total: ['NET PROFIT', summary.net] }],
  }
}

/**
 * A function and not a constant, so the language is chosen at the time of the report.
 */
const advanceLabel = () => say('Advance with them', 'Un ke paas advance')

/**
 * Makes the builder for one side of the accounts. Receivables and payables have the same shape, so
 * the side is just the key that is read from each account. The range is not used: these are the
 * balances of this moment.
 */
const openAccounts = (side: 'receivable' | 'payable') =>
  function build({ ledger }: ReportInput): Built {
    // Read once, so that overdue sums, age buckets and the subtitle all refer to the same moment.
    const now = Date.now()
    // A supplier who is owed nothing but holds an advance stays in the list of payables, or that
    // money would be shown nowhere. On the receivable side a party needs an open total. The
    // largest totals come first.
    const rows = ledger
      .allAccounts()
      .filter(({ [side]: { total, advance } }) => isPositive(total) || (side === 'payable' && isPositive(advance)))
      .map(({ party, [side]: owed }) => ({
        party,
        advance: owed.advance,
        total: owed.total,
        overdue: overdueOf(owed, now),
        ages: agingBuckets(owed, now),
      }))
      .sort((a, b) => b.total - a.total)
    // The columns made from agingLabels are typed by hand with this, as the rows' type is not
    // inferred inside that map.
    type Row = (typeof rows)[number]
    // What a supplier holds for the agency, such as the credit of a refund, is no debt to him and no part of the total.
    const advance = side === 'payable' ? roundedSum(rows, (row) => row.advance) : 0
    // The ids are read from the sorted rows, the same ones the table uses, because the screen
    // matches them by position. The age columns also go by position: agingLabels and the ages of a
    // row must keep the same order. The advance appears as figure and column only when there is
    // one.
    return {
      subtitle: dateText(now),
      summary: [
        ['Parties', amountText(rows.length)],
        ['Overdue', money(roundedSum(rows, ({ overdue }) => overdue))],
        ['Total', money(roundedSum(rows, ({ total }) => total))],
        ...(advance > 0 ? [[advanceLabel(), money(advance)] as const] : []),
      ],
      pictured: present('Party', 'Phone', 'Overdue', 'Total', advance > 0 && advanceLabel()),
      partyIds: rows.map(({ party }) => party.uid),
      sections: [
        tableOf(rows, [
          ['Party', ({ party }) => party.name],
          ['Phone', ({ party }) => party.phone],
          ...agingLabels.map((label, at): TableColumn<Row> => [label, ({ ages }) => ages[at], 'sum']),
          ['Overdue', ({ overdue }) => overdue, 'sum'],
          ['Total', ({ total }) => total, 'sum'],
          advance > 0 && [advanceLabel(), (row) => row.advance, 'sum'],
        ]),
      ],
    }
  }

/**
 * The heading is used as the column title and, with an s added, as the label of the count, so it
 * has to be a word with a regular plural: Route gives Routes.
 */
const groupedBy = (grouping: 'airline' | 'route', heading: string) =>
  function build({ ledger, range, seesProfit }: ReportInput): Built {
    const groups = groupTickets(ledger, grouping, range)
    // The order by profit would tell it too.
    if (!seesProfit) groups.sort((a, b) => b.sale - a.sale)
    return {
      summary: figures(
        [`${heading}s`, amountText(groups.length)],
        ['Tickets', amountText(roundedSum(groups, ({ tickets }) => tickets))],
        ['Sale', money(roundedSum(groups, ({ sale }) => sale))],
        seesProfit && ['Profit', money(roundedSum(groups, ({ profit }) => profit))],
      ),
      pictured: [heading, 'Tickets', 'Sale', 'Profit'],
      sections: [
        tableOf(groups, [
          [heading, ({ label }) => label],
          ['Tickets', ({ tickets }) => tickets, 'count'],
          ['Pax', ({ passengers }) => passengers, 'count'],
          ['Sale', ({ sale }) => sale, 'sum'],
          ['Pending', ({ outstanding }) => outstanding, 'sum'],
          seesProfit && ['Profit', ({ profit }) => profit, 'sum'],
        ]),
      ],
    }
  }

/**
 * Only the end of the range matters. It chooses tickets by their own date, while the amounts are
 * the ledger's outstanding figures and are not worked back to that day.
 */
function pendingSheet({ ledger, range: { end } }: ReportInput): Built {
  // The earliest due date comes first, which puts the payments that are longest overdue at the
  // top.
  const rows = ledger
    .pendingTickets()
    .filter(({ date }) => date <= end)
    .toSorted((a, b) => dueDate(a) - dueDate(b))
  const owed = (tickets: typeof rows) => money(roundedSum(tickets, (ticket) => ledger.ticketOutstanding(ticket)))
  // Lateness is counted from the start of the chosen day, so a ticket due on that very day is not
  // overdue yet. Both sides are taken at midnight to give whole days: due on the 10th with an end
  // on the 13th is 3 days late, and due on the 15th is held at 0.
  const day = midnight(end)
  // The phone is that of the party; when it is missing or empty, the contact on the ticket stands
  // in.
  return {
    subtitle: say(`Up to ${dateText(end)}`, `${dateText(end)} tak`),
    summary: [
      ['Tickets', amountText(rows.length)],
      ['Overdue', owed(rows.filter((ticket) => dueDate(ticket) < day))],
      ['Pending', owed(rows)],
    ],
    pictured: ['PNR', 'Party', 'Phone', 'Due', 'Pending'],
    sections: [
      tableOf(rows, [
        ['PNR', ({ pnr }) => pnr],
        ['Passenger', ({ pax }) => pax],
        ['Party', ({ soldTo }) => ledger.partyName(soldTo)],
        ['Phone', ({ soldTo, contact }) => ledger.records.parties.get(soldTo)?.phone || contact],
        ['Due', (ticket) => dateText(dueDate(ticket))],
        [say('Days late', 'Din late'), (ticket) => Math.max(0, daysSince(midnight(dueDate(ticket)), day))],
        ['Sale', netSale, 'sum'],
        ['Pending', (ticket) => ledger.ticketOutstanding(ticket), 'sum'],
      ]),
    ],
  }
}

function refundReport({ ledger, range, seesProfit }: ReportInput): Built {
  // Ordered by the moment of the refund, newest first. Where a ticket has several refunds, only
  // the row whose statusAt equals that of the record carries the amount still due, so the sum
  // counts it once.
  const rows = recordsIn(ledger, range).refunds.sort((a, b) => refundMoment(b) - refundMoment(a))
  // Kept in one variable because pictured names columns by their header: both must be the same
  // text in either language.
  const stillToPay = say('Still to pay', 'Dena baqi')
  return {
    summary: figures(
      ['Tickets', amountText(rows.length)],
      ['To customers', money(roundedSum(rows, ({ rfCust }) => rfCust))],
      seesProfit && ['From suppliers', money(roundedSum(rows, ({ rfSup }) => rfSup))],
      [stillToPay, money(roundedSum(rows, (refund) => leftToPayBack(ledger, refund)))],
    ),
    pictured: ['Date', 'Credit note', 'PNR', 'To customer', stillToPay],
    sections: [
      tableOf(rows, [
        ['Date', (ticket) => dateText(refundMoment(ticket))],
        ['Credit note', (ticket) => ledger.creditNoteNo(ticket)],
        ['Type', refundWord],
        ['PNR', ({ pnr }) => pnr],
        ['Party', ({ soldTo }) => ledger.partyName(soldTo)],
        ['Fare', ({ sell }) => sell, 'sum'],
        ['To customer', ({ rfCust }) => rfCust, 'sum'],
        seesProfit && ['From supplier', ({ rfSup }) => rfSup, 'sum'],
        [stillToPay, (refund) => leftToPayBack(ledger, refund), 'sum'],
      ]),
    ],
  }
}

function passportReport({ ledger }: ReportInput): Built {
  const now = Date.now()
  // The list is the one that the dashboard's alerts module picks, so the choice of passports is
  // changed there and not here.
  const rows = expiringPassports(ledger, now)
  // A passport counts as expired only when its date lies before today's midnight; on the day of
  // expiry itself it has 0 days left and is not counted yet. The passenger's own phone goes before
  // the contact of the ticket.
  return {
    subtitle: dateText(now),
    summary: [
      ['Expired', amountText(rows.filter(({ passenger }) => passenger.passExp < midnight(now)).length)],
      ['Passports', amountText(rows.length)],
    ],
    pictured: ['Passenger', 'Passport', 'Expiry', 'PNR'],
    sections: [
      tableOf(rows, [
        ['Passenger', ({ passenger }) => passenger.name],
        ['Passport', ({ passenger }) => passenger.passport],
        ['Expiry', ({ passenger }) => dateText(passenger.passExp)],
        [say('Days left', 'Din baqi'), ({ passenger }) => daysSince(midnight(now), midnight(passenger.passExp))],
        ['PNR', ({ ticket }) => ticket.pnr],
        ['Travel date', ({ ticket }) => dateText(ticket.travelDate)],
        ['Phone', ({ passenger, ticket }) => passenger.phone || ticket.contact],
      ]),
    ],
  }
}

interface ReportEntry {
  title: string
  /**
   * Holds both languages, because the table is made once at load; say chooses between them each
   * time offeredReports runs.
   */
  about: readonly [english: string, romanUrdu: string]
  icon: string
  /** what it is made for: a period unless given */
  dates?: 'none' | 'upTo'
  /**
   * Takes the whole report away from users who may not see profit. Reports that only have some
   * such columns check seesProfit in their builder instead.
   */
  profitOnly?: boolean
  build: (input: ReportInput) => Built
}

/**
 * The order here is the order on the screen, and `all` must remain first, as the index gives the
 * first entry its own card and lists the rest after it.
 */
const reports = {
  all: {
    title: 'All Reports',
    icon: 'journal',
    build: dayBook,
    about: [
      'Day book - all entries in one place, with date + time (newest on top)',
      'Roznamcha - sab entries ek jagah, date + waqt ke saath (nayi upar)',
    ],
  },
  sale: {
    title: 'Sale Report',
    icon: 'sale',
    build: saleReport,
    about: ['Sales, received and pending for tickets and items', 'Tickets aur saman ki sale, received, pending'],
  },
  profit: {
    title: 'Profit Report',
    icon: 'profit',
    build: profitReport,
    profitOnly: true,
    about: ['Cost, sale, profit and margin of each ticket', 'Har ticket ka cost, sale, profit, margin'],
  },
  pnl: {
    title: 'Profit & Loss',
    icon: 'chart_accounts',
    build: profitAndLoss,
    profitOnly: true,
    about: ['Income - expenses = net profit', 'Aamdani - kharchay = asli munafa'],
  },
  outstanding: {
    title: 'Outstanding',
    icon: 'due_list',
    build: openAccounts('receivable'),
    dates: 'none',
    about: ['How much to receive from agents / customers', 'Agents / customers se kitna lena hai'],
  },
  payables: {
    title: 'Payables',
    icon: 'cash_out',
    build: openAccounts('payable'),
    dates: 'none',
    about: ['How much to pay suppliers', 'Suppliers ko kitna dena hai'],
  },
  airline: {
    title: 'Airline-wise',
    icon: 'flights',
    build: groupedBy('airline', 'Airline'),
    about: ['Tickets, sale and profit per airline', 'Har airline ke tickets, sale, profit'],
  },
  route: {
    title: 'Route-wise',
    icon: 'route',
    build: groupedBy('route', 'Route'),
    about: ['Summary per route (PEW-DXB)', 'Har route (PEW-DXB) ka hisaab'],
  },
  pending: {
    title: 'Daily Pending Sheet',
    icon: 'pending',
    build: pendingSheet,
    dates: 'upTo',
    about: [
      'Pending payments up to today - daily collection list',
      'Aaj tak ki pending payments - roz ki wasooli list',
    ],
  },
  refunds: {
    title: 'Refund / Void Report',
    icon: 'return',
    build: refundReport,
    about: ['Cancelled tickets, credit notes, refunds still to pay', 'Cancel tickets, credit notes, wapas dena baqi'],
  },
  passport: {
    title: 'Passport Expiry',
    icon: 'passport',
    build: passportReport,
    dates: 'none',
    about: ['Passengers whose passport expires within 6 months', 'Jin passengers ka passport 6 mahine mein expire'],
  },
} satisfies Record<string, ReportEntry>

/**
 * The table is checked with satisfies and not annotated as a Record, so this stays the union of
 * the actual keys; an annotation would widen it to string.
 */
export type ReportKey = keyof typeof reports

/**
 * Object.entries types keys as plain strings, hence the cast, which also makes the optional
 * profitOnly readable on each entry. The result is a new array of new objects on every call, so it
 * does not suit a memo's dependencies.
 */
export const offeredReports = (seesProfit: boolean) =>
  (Object.entries(reports) as [ReportKey, ReportEntry][])
    .filter(([, { profitOnly }]) => seesProfit || !profitOnly)
    .map(([key, entry]) => ({ ...entry, key, about: say(...entry.about) }))

/**
 * The builder's content is spread last, so its own subtitle replaces the text of the period, as
 * the pending sheet's does. Keys are meant to be picked from offeredReports, where profitOnly is
 * applied.
 */
export const buildAgencyReport = (key: ReportKey, input: ReportInput): ReportContent => ({
  title: reports[key].title,
  subtitle: periodText(input.range),
  ...reports[key].build(input),
})
