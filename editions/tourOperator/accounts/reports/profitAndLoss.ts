import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Share } from '#kit/charts/RingChart.tsx'
import { money } from '#kit/formats/money.ts'
import { supplierPaidTotal, supplierPayableTotal, suppliers } from '../../parties/supplier.ts'
import { groupBalance, groupDate, groups } from '../../travel/groups/group.ts'
import { pendingTickets } from '../../travel/tickets/openTickets.ts'
import { ticketNetSale, ticketPending, ticketProfit } from '../../travel/tickets/ticket.ts'
import { currencyDeals } from '../currency/currencyDeal.ts'
import { expenses } from '../expenses/expense.ts'
import { type DayRange, isInRange } from './dayRange.ts'
import { ticketsIn } from './ticketReports.ts'

/** The statement of a period. Invoices, vouchers and counter sales are no part of it. */
export function profitAndLoss(shop: ShopController, range: DayRange) {
  const sold = ticketsIn(shop, range)
  const ownGroups = shop.docs.of(groups).rows.filter((group) => isInRange(range, groupDate(group)))
  const deals = shop.docs.of(currencyDeals).rows.filter(({ date }) => isInRange(range, date))
  const spent = shop.docs.of(expenses).rows.filter(({ expense_date }) => isInRange(range, expense_date))
  const figures = {
    ticketRevenue: sumOf(sold, (ticket) => ticketNetSale(shop, ticket)),
    ticketProfit: sumOf(sold, (ticket) => ticketProfit(shop, ticket)),
    groupRevenue: sumOf(ownGroups, (group) => group.sale_price),
    groupCost: sumOf(ownGroups, (group) => group.buy_price),
    forexRevenue: sumOf(deals, (deal) => (deal.type === 'Sale' ? deal.total_pkr : 0)),
    forexProfit: sumOf(deals, (deal) => deal.profit),
    overheads: sumOf(spent, (expense) => expense.amount),
  }
  const groupProfit = figures.groupRevenue - figures.groupCost
  return { ...figures, groupProfit, net: figures.ticketProfit + groupProfit + figures.forexProfit - figures.overheads }
}

export type ProfitAndLoss = ReturnType<typeof profitAndLoss>

const signed = (amount: number) => `${amount < 0 ? '−' : '+'}${money(Math.abs(amount))}`

/** The rows over the net result, as screen and paper show them. */
export const statementRows = (figures: ProfitAndLoss) => [
  { emoji: '✈️', label: 'Ticket Revenue', revenue: money(figures.ticketRevenue), result: signed(figures.ticketProfit) },
  {
    emoji: '🧳',
    label: `Group Revenue (Cost ${money(figures.groupCost)})`,
    revenue: money(figures.groupRevenue),
    result: signed(figures.groupProfit),
  },
  { emoji: '💱', label: 'Forex Profit', revenue: '', result: signed(figures.forexProfit) },
  { emoji: '🧾', label: 'Office Overheads', revenue: '', result: `−${money(figures.overheads)}`, isCost: true },
]

export const netLabel = 'NET PROFIT / (LOSS)'

/** A loss has no share of the ring. */
export const profitShares = (figures: ProfitAndLoss): Share[] => [
  { label: 'Ticket Profit', amount: Math.max(0, figures.ticketProfit), tone: 'info' },
  { label: 'Group Profit', amount: Math.max(0, figures.groupProfit), tone: 'success' },
  { label: 'Forex Profit', amount: Math.max(0, figures.forexProfit), tone: 'kind' },
  { label: 'Overheads', amount: figures.overheads, tone: 'danger' },
]

interface OpenAmount {
  name: string
  detail: string
  amount: number
  /** its name on paper */
  printed: string
}

const largestFirst = (rows: OpenAmount[]) =>
  rows.filter(({ amount }) => isDue(amount)).sort((a, b) => b.amount - a.amount)

/** What is open now, whatever the period. */
export function openLists(shop: ShopController) {
  const ofGroups = shop.docs.of(groups).rows.map((group) => ({
    name: group.name,
    detail: group.leader,
    amount: groupBalance(shop, group),
    printed: `${group.name} (${group.leader})`,
  }))
  const ofTickets = pendingTickets(shop).map((ticket) => ({
    name: ticket.passenger_name,
    detail: ticket.pnr_code,
    amount: ticketPending(shop, ticket),
    printed: `${ticket.passenger_name} — ${ticket.pnr_code}`,
  }))
  const ofSuppliers = shop.docs.of(suppliers).rows.map(({ uid, name, service_type }) => ({
    name,
    detail: service_type,
    amount: supplierPayableTotal(shop, uid) - supplierPaidTotal(shop, uid),
    printed: name,
  }))
  return [
    { emoji: '📥', title: 'Client Receivables — Groups', rows: largestFirst(ofGroups) },
    { emoji: '🎫', title: 'Ticket Receivables', rows: largestFirst(ofTickets).slice(0, 20) },
    { emoji: '📤', title: 'Supplier Payables', rows: largestFirst(ofSuppliers) },
  ]
}
