/*
 * Defines the reports of the agency: what each is called, what limits it, which documents it needs
 * and how its table is built. A builder receives a ReportQuestion with the shop, the range and the
 * visibility of profit, and returns a ReportSection for screen, CSV and paper alike. Most builders
 * describe their columns to tableOf; the business summary lays out its rows by hand. Builders read
 * the shop directly, so the families in needs have to be loaded before build is called. The kinds
 * are looked up by sub-route, and their order is the order of the tiles.
 */
import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { type ReportSection, tableOf } from '#kit/data/report.ts'
import type { Tone } from '#kit/theme/styling.ts'
import { displayDate } from '../../access/dates.ts'
import { debtors, receivableFamilies } from '../../khata/receivable.ts'
import { supplierPaidTotal, supplierPayableTotal, suppliers } from '../../parties/supplier.ts'
import { cashBankAccounts } from '../../posting/accounts.ts'
import { accountBalance } from '../../posting/balances.ts'
import { posSaleCustomerName, posSaleNumber, posSales } from '../../travel/counter/posSale.ts'
import { groupBalance, groups } from '../../travel/groups/group.ts'
import { hotelVouchers } from '../../travel/hotelVouchers/hotelVoucher.ts'
import {
  type InventoryItem,
  inventoryItems,
  isService,
  itemStock,
  itemUnitCost,
  stockMovements,
} from '../../travel/inventory/item.ts'
import { documentFamilies } from '../../travel/lineDocuments/documentFamilies.ts'
import { documentSellTotal, isPosted } from '../../travel/lineDocuments/lineDocument.ts'
import { documentPending, salePending } from '../../travel/payments/openDues.ts'
import { pilgrims, visaStatuses } from '../../travel/pilgrims/pilgrim.ts'
import { tickets } from '../../travel/tickets/ticket.ts'
import { ticketRouteText } from '../../travel/tickets/ticketFacts.ts'
import { currencyDeals } from '../currency/currencyDeal.ts'
import { expenses } from '../expenses/expense.ts'
import { isInRange } from './dayRange.ts'
import { profitAndLoss } from './profitAndLoss.ts'
import {
  dueReport,
  groupedTicketReport,
  passportReport,
  profitReport,
  type ReportQuestion,
  refundReport,
  saleReport,
} from './ticketReports.ts'

/**
 * The filter returns a new array, so the rows held by the shop are left as they are.
 */
const counterSalesIn = ({ shop, range }: ReportQuestion) =>
  shop.docs.of(posSales).rows.filter(({ posting_date }) => isInRange(range, posting_date))

/** All that the agency earns by, so its result is the dashboard's profit of the same period. */
function earningsReport(question: ReportQuestion): ReportSection {
  const figures = profitAndLoss(question.shop, question.range)
  // Each head gives only sale and profit, and the cost column follows from them. Expenses have no
  // sale and count as negative profit: overheads of 40,000 make a cost of 0 - (-40,000) = 40,000
  // and a profit of -40,000.
  const heads: [head: string, sale: number, profit: number][] = [
    ['Flight Tickets', figures.ticketRevenue, figures.ticketProfit],
    ['Tour Groups', figures.groupRevenue, figures.groupProfit],
    ['Invoices & Vouchers', figures.documentRevenue, figures.documentProfit],
    ['POS Sales', figures.counterRevenue, figures.counterProfit],
    ['Currency Exchange', figures.forexRevenue, figures.forexProfit],
    ['Office Expenses', 0, -figures.overheads],
  ]
  // Because cost is sale minus profit in each row, the three sums agree as well. Tickets sold for
  // 100,000 at a profit of 15,000 cost 85,000; with the 40,000 of overheads the totals are
  // 100,000, 125,000 and -25,000.
  return tableOf(heads, [
    ['Head', ([head]) => head, { total: 'NET PROFIT' }],
    ['Sale', ([, sale]) => sale, 'sum'],
    ['Cost', ([, sale, profit]) => sale - profit, 'sum'],
    ['Profit', ([, , profit]) => profit, 'sum'],
  ])
}

function counterReport(question: ReportQuestion): ReportSection {
  const { shop, showsProfit } = question
  // With profit hidden the last entry is false instead of a column, so neither its header nor its
  // amounts enter the section, and they cannot reach an export either.
  return tableOf(counterSalesIn(question), [
    ['Date', (sale) => displayDate(sale.posting_date)],
    ['Sale No', posSaleNumber],
    ['Customer', (sale) => posSaleCustomerName(shop, sale)],
    ['Items', ({ lines }) => lines.map(({ name, qty }) => `${name} × ${qty}`).join(', ')],
    ['Total', (sale) => sale.total, 'sum'],
    ['Pending', (sale) => salePending(shop, sale), 'sum'],
    showsProfit && ['Profit', (sale) => sale.profit, 'sum'],
  ])
}

function stockReport({ shop, showsProfit }: ReportQuestion): ReportSection {
  // Counts stock below zero as none, so an oversold item does not take value away from the others.
  // The Stock column shows the true count: at -3 it reads -3, with status OUT and both values 0.
  const onHand = (item: InventoryItem) => Math.max(0, itemStock(shop, item))
  // OUT has to be tested first, as 0 would also pass for LOW. With an alert level of 5, a stock of
  // 0 is OUT, 5 is LOW and 6 is OK.
  const state = (item: InventoryItem) => (onHand(item) === 0 ? 'OUT' : onHand(item) <= item.low_alert ? 'LOW' : 'OK')
  // Services are left out, having no place in a count of goods. The filter also makes the copy
  // that the sort below may reorder in place.
  const goods = shop.docs.of(inventoryItems).rows.filter((item) => !isService(item))
  // Stock and Sale Rate are marked as amounts and not as sums, since pieces of different goods and
  // their rates do not add up to anything useful. The two value columns do add up.
  return tableOf(
    goods.sort((a, b) => a.name.localeCompare(b.name)),
    [
      ['Item', (item) => item.name],
      ['Category', (item) => item.category],
      ['Status', state],
      ['Stock', (item) => itemStock(shop, item), 'amount'],
      ['Sale Rate', (item) => item.sale_rate, 'amount'],
      showsProfit && ['Cost Value', (item) => onHand(item) * itemUnitCost(item), 'sum'],
      ['Sale Value', (item) => onHand(item) * item.sale_rate, 'sum'],
    ],
  )
}

/** By who is to pay: parties, groups and walk-ins. */
function receivableReport({ shop }: ReportQuestion): ReportSection {
  // Largest balance first. A debtor may come with a party, a group, a ticket or a document, so
  // each cell falls back from one to the next. The contact is the party's, or the ticket's when
  // there is no party; if that one has no contact, it is the lead phone of the document.
  return tableOf(
    debtors(shop).sort((a, b) => b.balance - a.balance),
    [
      ['Party', ({ name, group }) => group?.name ?? name],
      ['Type', ({ party, group }) => party?.party_type ?? (group ? 'Group' : 'Walk-in')],
      ['City', ({ party }) => party?.city ?? ''],
      ['Contact', ({ party, ticket, document }) => (party ?? ticket)?.contact ?? document?.lead_phone ?? ''],
      ['Receivable', ({ balance }) => balance, 'sum'],
    ],
  )
}

function payableReport({ shop }: ReportQuestion): ReportSection {
  // Works out both totals once for each supplier and carries them along, as the filter, the sort
  // and three columns need them. Suppliers whose difference does not count as due are dropped:
  // 120,000 bought and 90,000 paid leaves 30,000 to be judged by isDue.
  const open = shop.docs
    .of(suppliers)
    .rows.map((one) => ({
      ...one,
      bought: supplierPayableTotal(shop, one.uid),
      paid: supplierPaidTotal(shop, one.uid),
    }))
    .filter(({ bought, paid }) => isDue(bought - paid))
  // Largest debt first. The sort works in place, on the new array that map and filter have made.
  return tableOf(
    open.sort((a, b) => b.bought - b.paid - (a.bought - a.paid)),
    [
      ['Supplier', ({ name }) => name],
      ['Category', ({ service_type }) => service_type],
      ['Contact', ({ contact }) => contact],
      ['Purchases', ({ bought }) => bought, 'sum'],
      ['Paid', ({ paid }) => paid, 'sum'],
      ['Payable', ({ bought, paid }) => bought - paid, 'sum'],
    ],
  )
}

function businessSummary({ shop }: ReportQuestion): ReportSection {
  // Keeps the whole collection and not just its rows, because the counts by visa status are asked
  // of it with where.
  const people = shop.docs.of(pilgrims)
  const ownGroups = shop.docs.of(groups).rows
  // Vouchers that are not posted stay out of the count, the sale and the pending amount alike.
  const vouchers = shop.docs.of(hotelVouchers).rows.filter(isPosted)
  // A blank cell marks a figure that the head does not have, which a 0 would misstate. Pending
  // amounts of groups are cut at zero one by one, so an overpaid group does not hide what another
  // owes: balances of 5,000 and -2,000 give 5,000, not 3,000. One row follows for each visa status
  // and each cash or bank account.
  const rows = [
    ['Mutamers', people.rows.length, ''],
    ...visaStatuses.map((status) => [`Mutamers — ${status}`, people.where('status', status).length, '']),
    ['Groups — sale', ownGroups.length, sumOf(ownGroups, (group) => group.sale_price)],
    ['Groups — pending', '', sumOf(ownGroups, (group) => Math.max(0, groupBalance(shop, group)))],
    ['Hotel vouchers — sale', vouchers.length, sumOf(vouchers, documentSellTotal)],
    ['Hotel vouchers — pending', '', sumOf(vouchers, (voucher) => documentPending(shop, voucher))],
    ...cashBankAccounts(shop).map(({ code, name }) => [`Ledger — ${name}`, '', accountBalance(shop, code)]),
  ]
  // Has no total, as people, sales and ledger balances cannot be added together; export and print
  // both cope with a section that lacks one. The amounts are column positions counted from 0, here
  // Count and Amount.
  return { headers: ['Head', 'Count', 'Amount'], rows, amounts: [1, 2] }
}

/**
 * One tile and the report behind it. The limit chooses only the field and the subtitle that
 * ReportCard shows. The range and the months are in the question whatever the limit is, so a
 * builder has to apply them itself.
 */
export interface ReportKind {
  /**
   * Also part of the key ReportCard gives to useFromBooks, and the source of the file name, so two
   * kinds should not share a title.
   */
  title: string
  caption: string
  icon: string
  tone?: Tone
  /** what limits it: the two dates, or the months until a passport expires */
  limit?: 'dates' | 'months'
  /** left out while cost and profit are hidden */
  isProfit?: boolean
  /** the history that must have been read; the tickets unless given */
  needs?: readonly DocFamily[]
  /**
   * Called by ReportCard only after the needed families are loaded. It should depend on nothing
   * but the question, since the key that ReportCard makes covers no other input.
   */
  build: (question: ReportQuestion) => ReportSection
}

/** By the sub-route that opens each, in the order of their tiles. */
export const agencyReports: Readonly<Record<string, ReportKind>> = {
  sale: {
    title: 'Ticket Sales',
    caption: 'Har ticket ki sale, received, pending',
    icon: 'ticket',
    tone: 'blue',
    limit: 'dates',
    build: saleReport,
  },
  profit: {
    title: 'Ticket Profit',
    caption: 'Ticket-wise cost, sale, profit',
    icon: 'profit',
    tone: 'green',
    limit: 'dates',
    isProfit: true,
    build: profitReport,
  },
  pl: {
    title: 'Profit & Loss',
    caption: 'Sale - cost - expenses',
    icon: 'calculator',
    tone: 'teal',
    limit: 'dates',
    isProfit: true,
    needs: [tickets, groups, ...documentFamilies, posSales, stockMovements, currencyDeals, expenses],
    build: earningsReport,
  },
  posr: {
    title: 'POS Sales',
    caption: 'Inventory items sold via POS',
    icon: 'sale',
    limit: 'dates',
    needs: [posSales],
    build: counterReport,
  },
  stock: { title: 'Stock Report', caption: 'Stock, value, low / out', icon: 'stocks', needs: [], build: stockReport },
  out: {
    title: 'Outstanding',
    caption: 'Agent / customer receivable',
    icon: 'due_list',
    tone: 'red',
    needs: receivableFamilies,
    build: receivableReport,
  },
  pay: {
    title: 'Supplier Payables',
    caption: 'Supplier ko dena',
    icon: 'suppliers',
    tone: 'orange',
    needs: [],
    build: payableReport,
  },
  air: {
    title: 'Airline-wise',
    caption: 'Har airline ka business',
    icon: 'flights',
    tone: 'cyan',
    limit: 'dates',
    build: groupedTicketReport('Airline', ({ airline }) => airline),
  },
  route: {
    title: 'Route-wise',
    caption: 'ISB-JED, LHE-DXB…',
    icon: 'route',
    tone: 'indigo',
    limit: 'dates',
    build: groupedTicketReport('Route', ticketRouteText),
  },
  due: {
    title: 'Daily Pending',
    caption: 'Aaj kis se wasool karna hai',
    icon: 'pending',
    tone: 'amber',
    build: dueReport,
  },
  ref: {
    title: 'Refunds & Voids',
    caption: 'Credit notes, penalty',
    icon: 'return',
    tone: 'pink',
    limit: 'dates',
    build: refundReport,
  },
  pp: {
    title: 'Passport Expiry',
    caption: '3 / 6 / 12 mahine mein expiry',
    icon: 'passport',
    tone: 'violet',
    limit: 'months',
    needs: [tickets, pilgrims],
    build: passportReport,
  },
  grp: {
    title: 'Group-wise',
    caption: 'Group ke tickets, profit',
    icon: 'groups',
    tone: 'lime',
    limit: 'dates',
    build: groupedTicketReport('Group', ({ group_name }) => group_name),
  },
}

/** Has a page of its own. */
export const summaryReport: ReportKind = {
  title: 'Business Summary',
  caption: 'Mutamers, groups, vouchers, ledger',
  icon: 'dashboard',
  tone: 'slate',
  needs: [pilgrims, groups, hotelVouchers],
  build: businessSummary,
}
