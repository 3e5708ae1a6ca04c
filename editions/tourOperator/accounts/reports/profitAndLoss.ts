/*
 * Adds up what the agency earned between two days and shapes the result for the statement, the
 * ring chart and the lists of open amounts. `profitAndLoss` reads the shop's records and returns
 * plain numbers; the statement's rows, its net and the ring's shares are worked out from that
 * object alone, so they agree with each other. The net inside the figures counts documents and
 * counter sales, while `statementNet` does not, so the two may differ for the same days.
 * `openLists` stands apart: it takes no range and reads present balances.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Share } from '#kit/charts/RingChart.tsx'
import { money } from '#kit/formats/money.ts'
import { receivables } from '../../khata/receivable.ts'
import { supplierPaidTotal, supplierPayableTotal, suppliers } from '../../parties/supplier.ts'
import { posSales } from '../../travel/counter/posSale.ts'
import { groupDate, groups } from '../../travel/groups/group.ts'
import { allDocuments } from '../../travel/lineDocuments/documentFamilies.ts'
import {
  directionOf,
  documentDate,
  documentSellTotal,
  isPosted,
  profitOf,
} from '../../travel/lineDocuments/lineDocument.ts'
import { currencyDeals } from '../currency/currencyDeal.ts'
import { expenses } from '../expenses/expense.ts'
import { type DayRange, isInRange } from './dayRange.ts'
import { ticketsIn } from './ticketReports.ts'

/** All that the agency earns by in a period: the net is the dashboard's profit of the same days. */
export function profitAndLoss(shop: ShopController, range: DayRange) {
  // A ticket sold earlier but refunded in the range is in here too, with a negative sale, so
  // ticket revenue can drop below zero.
  const sold = ticketsIn(shop, range)
  const ownGroups = shop.docs.of(groups).rows.filter((group) => isInRange(range, groupDate(group)))
  const deals = shop.docs.of(currencyDeals).rows.filter(({ date }) => isInRange(range, date))
  const documents = allDocuments(shop).filter((one) => isPosted(one) && isInRange(range, documentDate(one)))
  const counter = shop.docs.of(posSales).rows.filter(({ posting_date }) => isInRange(range, posting_date))
  const spent = shop.docs.of(expenses).rows.filter(({ expense_date }) => isInRange(range, expense_date))
  // Only deals of type 'Sale' bring forex revenue, but the profit of each deal in the range
  // counts. Document sell totals get their sign from `directionOf`, whereas `profitOf` is added as
  // it comes.
  const figures = {
    ticketRevenue: sumOf(sold, ({ sale }) => sale),
    ticketProfit: sumOf(sold, ({ profit }) => profit),
    groupRevenue: sumOf(ownGroups, (group) => group.sale_price),
    groupCost: sumOf(ownGroups, (group) => group.buy_price),
    documentRevenue: sumOf(documents, (one) => directionOf(one) * documentSellTotal(one)),
    documentProfit: sumOf(documents, profitOf),
    counterRevenue: sumOf(counter, (sale) => sale.total),
    counterProfit: sumOf(counter, (sale) => sale.profit),
    forexRevenue: sumOf(deals, (deal) => (deal.type === 'Sale' ? deal.total_pkr : 0)),
    forexProfit: sumOf(deals, (deal) => deal.profit),
    overheads: sumOf(spent, (expense) => expense.amount),
  }
  const groupProfit = figures.groupRevenue - figures.groupCost
  const earned = [figures.ticketProfit, groupProfit, figures.documentProfit, figures.counterProfit, figures.forexProfit]
  // Overheads are taken off once, after the five profits are added. With tickets at -5000, a group
  // at 300, a document at 50 and overheads of 10000, the net is -14650; `statementNet` lacks the
  // 50 and gives -14700.
  return { ...figures, groupProfit, net: sumOf(earned, (profit) => profit) - figures.overheads }
}

export type ProfitAndLoss = ReturnType<typeof profitAndLoss>

/** The result of the statement. Invoices, vouchers and the counter are no part of it. */
export const statementNet = ({ ticketProfit, groupProfit, forexProfit, overheads }: ProfitAndLoss): number =>
  ticketProfit + groupProfit + forexProfit - overheads

/**
 * The sign is set by hand and `money` gets the absolute amount, so a loss does not show two signs.
 * Zero reads as a plus.
 */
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

/**
 * `filter` makes a new array, so sorting in place leaves the caller's rows as they were.
 */
const largestFirst = (rows: OpenAmount[]) =>
  rows.filter(({ amount }) => isDue(amount)).sort((a, b) => b.amount - a.amount)

/**
 * The cut comes after the sort, so the largest amounts stay. Groups and suppliers are listed in
 * full.
 */
const mostTickets = 20

/** What is open now, whatever the period. */
export function openLists(shop: ShopController) {
  // One reading serves both lists below. An entry with neither a group nor a ticket lands in
  // neither, so the lists need not add up to all that is owed.
  const owed = receivables(shop)
  const ofGroups = owed.flatMap(({ group, name, outstanding: amount }) =>
    group ? [{ name: group.name, detail: group.leader, amount, printed: `${group.name} (${name})` }] : [],
  )
  const ofTickets = owed.flatMap(({ ticket, outstanding: amount }) => {
    if (!ticket) return []
    const { passenger_name: name, pnr_code: detail } = ticket
    return [{ name, detail, amount, printed: `${name} — ${detail}` }]
  })
  // What is payable less what was paid: 500 against 200 leaves 300, and an overpaid supplier comes
  // out negative.
  const ofSuppliers = shop.docs.of(suppliers).rows.map(({ uid, name, service_type }) => ({
    name,
    detail: service_type,
    amount: supplierPayableTotal(shop, uid) - supplierPaidTotal(shop, uid),
    printed: name,
  }))
  return [
    { emoji: '📥', title: 'Client Receivables — Groups', rows: largestFirst(ofGroups) },
    { emoji: '🎫', title: 'Ticket Receivables', rows: largestFirst(ofTickets).slice(0, mostTickets) },
    { emoji: '📤', title: 'Supplier Payables', rows: largestFirst(ofSuppliers) },
  ]
}
