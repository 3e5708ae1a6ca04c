/*
 * Turns an agency's tickets, refunds, item buys, payments and expenses into rows of one shape, so
 * that they can stand in a single list. dayBookRows takes the period's records, hands each group
 * to its own row builder, then filters by kind and sorts by moment. The builders only read from
 * the ledger. In a row, moneyIn and moneyOut are what changed hands, while sale and profit count
 * in full whether or not they have been paid.
 */
import type { DateRange } from '#core/formats/dates.ts'
import { present } from '#core/formats/present.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { type AgencyExpense, buyProfit, type ItemBuy, takenWithBuy } from '../expenses/expense.ts'
import type { AgencyLedger } from '../ledger/AgencyLedger.ts'
import { entryMoment } from '../ledger/entries.ts'
import { recordsIn } from '../ledger/periodFigures.ts'
import type { AgencyPayment } from '../payments/payment.ts'
import { type AirTicket, refundMoment, refundWord, routeCode } from '../tickets/ticket.ts'
import { ticketStatusBadge } from '../tickets/ticketStatus.tsx'

export type DayBookKind = 'tix' | 'refund' | 'buy' | 'in' | 'out' | 'exp'

interface DayBookRow {
  at: number
  kind: DayBookKind
  type: string
  number: string
  party: string
  detail: string
  mode: string
  moneyIn: number
  moneyOut: number
  sale: number
  profit: number
}

const ticketRow = (ledger: AgencyLedger, t: AirTicket): DayBookRow => ({
  at: entryMoment(t),
  kind: 'tix',
  type: 'Ticket',
  number: ledger.invoiceNo(t),
  party: ledger.partyName(t.soldTo),
  detail: dotted(
    t.pnr,
    t.pax,
    present(t.airline, routeCode(t), t.status !== 'issued' && `(${ticketStatusBadge[t.status].label})`).join(' '),
  ),
  mode: t.mode,
  moneyIn: t.received,
  moneyOut: 0,
  sale: t.sell,
  profit: roundMoney(t.sell - t.cost),
})

/**
 * Built from the same ticket record as ticketRow, but from its rf fields, so the refund corrects
 * the sale instead of replacing it. If the supplier gives back 80,000 and the customer is due
 * 78,000, sale is -78,000 and profit 2,000. moneyOut is what was really paid out, which may be
 * less.
 */
const refundRow = (ledger: AgencyLedger, t: AirTicket): DayBookRow => ({
  at: refundMoment(t),
  kind: 'refund',
  type: refundWord(t),
  number: ledger.creditNoteNo(t),
  party: ledger.partyName(t.soldTo),
  detail: dotted(t.pnr, t.pax, t.statusNote),
  mode: t.rfMode,
  moneyIn: 0,
  moneyOut: t.rfPaid,
  sale: -t.rfCust,
  profit: roundMoney(t.rfSup - t.rfCust),
})

const buyRow = (ledger: AgencyLedger, buy: ItemBuy): DayBookRow => ({
  at: entryMoment(buy),
  kind: 'buy',
  type: say('Items', 'Saman'),
  number: buy.ref,
  party: ledger.partyName(buy.supplier),
  detail:
    dotted(buy.item, buy.detail) + (buy.sale > 0 ? ` → ${buy.soldTo ? ledger.partyName(buy.soldTo) : 'Cash'}` : ''),
  mode: buy.mode,
  moneyIn: takenWithBuy(buy),
  moneyOut: buy.paid,
  sale: buy.sale,
  profit: buyProfit(buy),
})

/**
 * The direction doubles as the row's kind, so 'in' and 'out' must stay members of DayBookKind.
 * Sale and profit are 0 because a payment earns nothing itself.
 */
const paymentRow = (ledger: AgencyLedger, payment: AgencyPayment): DayBookRow => ({
  at: entryMoment(payment),
  kind: payment.dir,
  type: payment.dir === 'in' ? 'Received' : 'Paid',
  number: ledger.voucherNo(payment),
  party: ledger.partyName(payment.party),
  detail: dotted(payment.ref, payment.note),
  mode: payment.mode,
  moneyIn: payment.dir === 'in' ? payment.amount : 0,
  moneyOut: payment.dir === 'in' ? 0 : payment.amount,
  sale: 0,
  profit: 0,
})

/**
 * An unpaid expense lowers profit at once but moves no money: 1,200 unpaid gives moneyOut 0 and
 * profit -1,200.
 */
const expenseRow = (expense: AgencyExpense): DayBookRow => ({
  at: entryMoment(expense),
  kind: 'exp',
  type: say('Expense', 'Kharcha'),
  number: '',
  party: expense.category,
  detail: expense.desc + (expense.paid ? '' : ' (unpaid)'),
  mode: expense.paidFrom,
  moneyIn: 0,
  moneyOut: expense.paid ? expense.amount : 0,
  sale: 0,
  profit: -expense.amount,
})

/** Every money entry of a period, or those of one kind, the newest first. */
export function dayBookRows(ledger: AgencyLedger, range: DateRange, kind?: DayBookKind): DayBookRow[] {
  const { tickets, refunds, buys, payments, expenses } = recordsIn(ledger, range)
  // The sort is stable, so entries of the same moment keep the order of the groups below, tickets
  // first and expenses last.
  return [
    ...tickets.map((ticket) => ticketRow(ledger, ticket)),
    ...refunds.map((ticket) => refundRow(ledger, ticket)),
    ...buys.map((buy) => buyRow(ledger, buy)),
    ...payments.map((payment) => paymentRow(ledger, payment)),
    ...expenses.map(expenseRow),
  ]
    .filter((row) => !kind || row.kind === kind)
    .sort((a, b) => b.at - a.at)
}
