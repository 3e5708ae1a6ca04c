import { allTime, type DateRange, formatDate, isWithin } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { say } from '#core/formats/say.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import { buyProfit, takenWithBuy } from '../expenses/expense.ts'
import { type AirTicket, marginPct, passengerCount, refundMoment, refundsOf, routeCode } from '../tickets/ticket.ts'
import type { AgencyLedger } from './AgencyLedger.ts'
import { entriesIn, entryMoment, midnight, paymentModes, roundedSum } from './entries.ts'

/** The records of a period. A refund counts in the period of its own date, whenever its ticket was sold. */
export function recordsIn(ledger: AgencyLedger, range: DateRange) {
  const { tickets, buys, payments, expenses } = ledger.records
  return {
    tickets: entriesIn(tickets.rows, range),
    refunds: ledger
      .refundedTickets()
      .flatMap(refundsOf)
      .filter((refund) => isWithin(range, refundMoment(refund))),
    buys: entriesIn(buys.rows, range),
    payments: entriesIn(payments.rows, range),
    expenses: entriesIn(expenses.rows, range),
  }
}

export type PeriodRecords = ReturnType<typeof recordsIn>

export function summaryOf({ tickets, refunds, buys, expenses }: PeriodRecords) {
  const sales = roundedSum(tickets, ({ sell }) => sell)
  const cost = roundedSum(tickets, ({ cost }) => cost)
  const customerRefunds = roundedSum(refunds, ({ rfCust }) => rfCust)
  const supplierRefunds = roundedSum(refunds, ({ rfSup }) => rfSup)
  const netSales = roundMoney(sales - customerRefunds)
  const ticketProfit = roundMoney(netSales - cost + supplierRefunds)
  const itemProfit = roundedSum(buys, buyProfit)
  const profit = roundMoney(ticketProfit + itemProfit)
  const spent = roundedSum(expenses, ({ amount }) => amount)
  return {
    tickets: tickets.length,
    passengers: roundedSum(tickets, passengerCount),
    refunds: refunds.length,
    sales,
    cost,
    customerRefunds,
    supplierRefunds,
    fees: roundedSum(tickets, ({ sFee }) => sFee),
    discounts: roundedSum(tickets, ({ disc }) => disc),
    netSales,
    ticketProfit,
    itemSales: roundedSum(buys, ({ sale }) => sale),
    itemProfit,
    profit,
    /** paid or not */
    expenses: spent,
    net: roundMoney(profit - spent),
    marginPct: marginPct(profit, netSales),
  }
}

export type AgencyPeriodSummary = ReturnType<typeof summaryOf>

export const periodSummary = (ledger: AgencyLedger, range: DateRange): AgencyPeriodSummary =>
  summaryOf(recordsIn(ledger, range))

/** What a ticket adds to a period: its sale on its own day, and each refund, below 0, on the refund's day. */
export interface TicketMove {
  ticket: AirTicket
  at: number
  sale: number
  cost: number
  isRefund: boolean
}

/** The newest first. They add up to the sale and the ticket profit of the period's summary. */
export function ticketMoves({ tickets, refunds }: Pick<PeriodRecords, 'tickets' | 'refunds'>): TicketMove[] {
  const sold = tickets.map((ticket) => ({
    ticket,
    at: entryMoment(ticket),
    sale: ticket.sell,
    cost: ticket.cost,
    isRefund: false,
  }))
  const returned = refunds.map((ticket) => ({
    ticket,
    at: refundMoment(ticket),
    sale: -ticket.rfCust,
    cost: -ticket.rfSup,
    isRefund: true,
  }))
  return [...sold, ...returned].sort((a, b) => b.at - a.at)
}

/** One movement of money; above 0 it came in. */
interface AgencyCashEntry {
  at: number
  mode: string
  amount: number
  text: string
  party: string
}

type Described = Pick<AgencyCashEntry, 'at' | 'text' | 'party'>

/** Visits every movement of money. Sums run over years of them, so the texts are only made on request. */
function eachCashMove(
  ledger: AgencyLedger,
  records: PeriodRecords,
  visit: (amount: number, mode: string, describe: () => Described) => void,
): void {
  const move: typeof visit = (amount, mode, describe) => isPositive(Math.abs(amount)) && visit(amount, mode, describe)
  const ofTicket = (word: string, at: number, { pnr, pax, soldTo }: AirTicket) => ({
    at,
    text: `${word} ${pnr} • ${pax}`,
    party: ledger.partyName(soldTo),
  })
  for (const ticket of records.tickets)
    move(ticket.received, ticket.mode, () => ofTicket('Ticket', entryMoment(ticket), ticket))
  for (const ticket of records.refunds)
    move(-ticket.rfPaid, ticket.rfMode, () => ofTicket('Refund', refundMoment(ticket), ticket))
  for (const buy of records.buys) {
    const ofBuy = (word: string, party: string) => ({ at: entryMoment(buy), text: `${word} • ${buy.item}`, party })
    move(takenWithBuy(buy), buy.mode, () =>
      ofBuy(say('Item sale', 'Saman sale'), buy.soldTo ? ledger.partyName(buy.soldTo) : 'Cash'),
    )
    move(-buy.paid, buy.mode, () => ofBuy(say('Item purchase', 'Saman khareed'), ledger.partyName(buy.supplier)))
  }
  for (const payment of records.payments) {
    const isIn = payment.dir === 'in'
    move(isIn ? payment.amount : -payment.amount, payment.mode, () => ({
      at: entryMoment(payment),
      text: isIn ? 'Payment received' : 'Payment paid',
      party: ledger.partyName(payment.party),
    }))
  }
  for (const expense of records.expenses)
    move(expense.paid ? -expense.amount : 0, expense.paidFrom, () => ({
      at: entryMoment(expense),
      text: `${say('Expense', 'Kharcha')} • ${expense.category}`,
      party: expense.desc,
    }))
}

export function cashFlow(ledger: AgencyLedger, records: PeriodRecords): { incoming: number; outgoing: number } {
  const sums = { incoming: 0, outgoing: 0 }
  eachCashMove(ledger, records, (amount) => {
    sums[amount > 0 ? 'incoming' : 'outgoing'] += Math.abs(amount)
  })
  return { incoming: roundMoney(sums.incoming), outgoing: roundMoney(sums.outgoing) }
}

/** What is in each money account now. An unknown mode counts as cash. */
export function cashByMode(ledger: AgencyLedger): Map<string, number> {
  const sums = new Map<string, number>(paymentModes.map((mode) => [mode, ledger.records.profile.open[mode] ?? 0]))
  eachCashMove(ledger, recordsIn(ledger, allTime), (amount, mode) => {
    const account = sums.has(mode) ? mode : 'Cash'
    sums.set(account, sums.get(account)! + amount)
  })
  return new Map([...sums].map(([mode, sum]) => [mode, roundMoney(sum)]))
}

/** The latest movements of money, the newest first. */
export function latestCashEntries(ledger: AgencyLedger, count: number): AgencyCashEntry[] {
  const since = (start: number) => {
    const entries: AgencyCashEntry[] = []
    eachCashMove(ledger, recordsIn(ledger, { ...allTime, start }), (amount, mode, describe) =>
      entries.push({ amount, mode, ...describe() }),
    )
    return entries.sort((a, b) => b.at - a.at).slice(0, count)
  }
  // Every payment moves money, so nothing from before the day of the last few payments can be among them.
  const payment = ledger.records.payments.rows[count]
  return since(payment ? midnight(payment.date) : 0)
}

export type Grouping = 'ticket' | 'day' | 'month' | 'airline' | 'route' | 'agent' | 'supplier'

export interface TicketGroupRow {
  label: string
  tickets: number
  passengers: number
  sale: number
  cost: number
  profit: number
  outstanding: number
}

interface GroupedBy {
  key: (ticket: AirTicket, at: number) => unknown
  label: (ticket: AirTicket, at: number) => string
}

const groupings = (ledger: AgencyLedger): Record<Grouping, GroupedBy> => ({
  ticket: { key: ({ uid }) => uid, label: ({ pnr, pax }) => `${pnr} • ${pax}` },
  day: { key: (_, at) => midnight(at), label: (_, at) => formatDate(at, 'dd-MM-yyyy') },
  month: { key: (_, at) => new Date(midnight(at)).setDate(1), label: (_, at) => formatDate(at, 'MMMM yyyy') },
  airline: {
    key: ({ airline }) => airline.toLowerCase(),
    label: ({ airline }) => airline || say('(No airline)', '(Airline nahi)'),
  },
  route: { key: routeCode, label: (ticket) => `${routeCode(ticket)}  (${ticket.from} > ${ticket.to})` },
  agent: { key: ({ soldTo }) => soldTo, label: ({ soldTo }) => ledger.partyName(soldTo) },
  supplier: { key: ({ supplier }) => supplier, label: ({ supplier }) => ledger.partyName(supplier) },
})

/** What a period's tickets brought, in groups: those by time with the newest first, the others by their profit. */
export function groupTickets(ledger: AgencyLedger, grouping: Grouping, range: DateRange): TicketGroupRow[] {
  const { key, label } = groupings(ledger)[grouping]
  const moves = ticketMoves(recordsIn(ledger, range))
  const groups = [...Map.groupBy(moves, ({ ticket, at }) => key(ticket, at)).values()].map((group) => {
    const sold = group.filter(({ isRefund }) => !isRefund).map(({ ticket }) => ticket)
    const [sale, cost] = [roundedSum(group, (move) => move.sale), roundedSum(group, (move) => move.cost)]
    return {
      label: label(group[0].ticket, group[0].at),
      tickets: sold.length,
      passengers: roundedSum(sold, passengerCount),
      sale,
      cost,
      profit: roundMoney(sale - cost),
      outstanding: roundedSum(sold, (ticket) => ledger.ticketOutstanding(ticket)),
    }
  })
  return ['ticket', 'day', 'month'].includes(grouping) ? groups : groups.sort((a, b) => b.profit - a.profit)
}
