/*
 * Recomputes profit, client balances, refunds due and account balances straight from the stored
 * rows, and only reads the shop. ticketFigures and postedDocuments settle what a ticket or a line
 * document counts for, and the client and profit sums build on them. expectedBalances takes
 * another path: it hands one move callback to moveSales, moveKhatas and moveOffice, which replay
 * the records as debit and credit pairs into one shared map. It then adds those ledger lines that
 * the three replays do not cover.
 */
import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { currencyDeals } from '#editions/tourOperator/accounts/currency/currencyDeal.ts'
import { expenses } from '#editions/tourOperator/accounts/expenses/expense.ts'
import { entryVouchers } from '#editions/tourOperator/khata/vouchers/entryVoucher.ts'
import { type Party, parties, partyReceipts } from '#editions/tourOperator/parties/party.ts'
import { supplierPayments, supplierPurchases } from '#editions/tourOperator/parties/supplier.ts'
import { ownAccounts } from '#editions/tourOperator/posting/accounts.ts'
import { ledgerLines } from '#editions/tourOperator/posting/ledgerLine.ts'
import { posReceipts, posSales } from '#editions/tourOperator/travel/counter/posSale.ts'
import { groupPayments, groups } from '#editions/tourOperator/travel/groups/group.ts'
import { stockMovements } from '#editions/tourOperator/travel/inventory/item.ts'
import { documentFamilies } from '#editions/tourOperator/travel/lineDocuments/documentFamilies.ts'
import { type Ticket, ticketPayments, tickets } from '#editions/tourOperator/travel/tickets/ticket.ts'

// The agency's figures worked out the slow way, from its records: without tallies, and without its table of postings.

export const all = <V>(shop: ShopController, family: DocFamily<V>): readonly Doc<V>[] => shop.docs.of(family).rows

/**
 * Scans the whole family on each call and keeps the rows whose values strictly equal every entry
 * of `where`. Number turns an undefined field into NaN, so `field` must be filled in every row
 * that matches.
 */
export const sumWhere = <V>(
  shop: ShopController,
  family: DocFamily<V>,
  where: Partial<Doc<V>>,
  field: keyof Doc<V>,
): number =>
  sumOf(all(shop, family), (record) =>
    Object.entries(where).every(([key, value]) => record[key as never] === value) ? Number(record[field]) : 0,
  )

/**
 * Cancelled and posted_off documents drop out here, so callers need not test for them. Amounts
 * stay positive in the copies; a caller has to multiply by `sign` to make a refund of 500 count as
 * -500.
 */
export const postedDocuments = (shop: ShopController) =>
  documentFamilies
    .flatMap((family) => all(shop, family))
    .filter(({ posted_off, status }) => !posted_off && status !== 'Cancelled')
    .map((document) => ({ ...document, sign: document.type === 'refund' ? -1 : 1 }))

/** Debits less credits of an account in the ledger; with a party, of its share. */
export const ledgerNet = (shop: ShopController, code: string, party?: string): number =>
  sumWhere(shop, ledgerLines, party ? { dr: code, pd: party } : { dr: code }, 'amount') -
  sumWhere(shop, ledgerLines, party ? { cr: code, pc: party } : { cr: code }, 'amount')

/**
 * Void and Refunded tickets keep only what the refunds left. With net_fare 10,000, taxes 500,
 * sale_price 12,000, rf_sup 4,000 and rf_cust 9,000, cost is 6,500 and sale is 3,000. Without
 * rf_sup the cost is 0; without rf_cust the sale equals what was received, so neither side owes
 * the other.
 */
export function ticketFigures(shop: ShopController, ticket: Ticket) {
  const received = sumWhere(shop, ticketPayments, { ticket_id: ticket.uid }, 'amount_received')
  const cost = ticket.net_fare + ticket.taxes
  if (ticket.status !== 'Void' && ticket.status !== 'Refunded') return { received, cost, sale: ticket.sale_price }
  return {
    received,
    cost: ticket.rf_sup === undefined ? 0 : Math.max(0, cost - ticket.rf_sup),
    sale: ticket.rf_cust === undefined ? received : ticket.sale_price - ticket.rf_cust,
  }
}

/** What a client has not paid of his bills, whatever else he has paid. */
function unpaidBills(shop: ShopController, { uid, opening, opening_side }: Party): number {
  // Only receipts with apply 'opening' reduce the opening balance. An opening on the credit side
  // is no bill and enters the list as 0.
  const openingPaid = sumWhere(shop, partyReceipts, { client_id: uid, apply: 'opening' }, 'amount_received')
  const unpaid = [
    opening_side === 'Dr' ? opening - openingPaid : 0,
    ...shop.docs
      .of(tickets)
      .where('client_id', uid)
      .map((ticket) => {
        const { sale, received } = ticketFigures(shop, ticket)
        return sale - received
      }),
    ...shop.docs
      .of(posSales)
      .where('client_id', uid)
      .map((sale) => {
        const later = sumWhere(shop, posReceipts, { pos_id: sale.uid }, 'amount_received')
        // A sale tied to a return, from either end, is no longer a bill.
        return sale.return_of || sale.returned_as ? 0 : sale.total - sale.paid_now - later
      }),
    ...postedDocuments(shop)
      .filter(({ customer_id, sign }) => customer_id === uid && sign > 0)
      .map(({ uid: src, total_sell }) => {
        // Receipts credit 1100, and rcv lines that debit it are added back: a total_sell of 5,000
        // with 3,000 credited and 1,000 debited leaves 3,000 unpaid.
        const received = sumWhere(shop, ledgerLines, { src, rcv: true, cr: '1100' }, 'amount')
        return total_sell - received + sumWhere(shop, ledgerLines, { src, rcv: true, dr: '1100' }, 'amount')
      }),
  ]
  // Each bill is cut off at 0 before adding, so an overpaid one cannot hide the debt on another:
  // 500, -200 and 300 give 800, not 600.
  return sumOf(unpaid, (amount) => Math.max(0, amount))
}

/**
 * What was received for a client's refunded tickets, less their penalties and what was paid back: on the ticket itself, or on
 * account beyond all that he owes on his bills.
 */
export function toReturn(shop: ShopController, party: Party): number {
  const returns = sumOf(shop.docs.of(tickets).where('client_id', party.uid), (ticket) => {
    const { sale, received } = ticketFigures(shop, ticket)
    // Other tickets count as 0 even when overpaid, because nothing was refunded on them.
    return ['Void', 'Refunded'].includes(ticket.status) ? Math.max(0, received - sale) : 0
  })
  // Unpaid bills less the net balance is what he has on account beyond his bills. With bills of
  // 1,000 and a net of -500 that is 1,500, so returns of 2,000 are cut to 1,500. A net at or above
  // the bills gives 0.
  return Math.min(returns, Math.max(0, unpaidBills(shop, party) - clientNet(shop, party.uid)))
}

/** What a client owes, counted from his papers; below 0 when he is in credit. */
export function clientNet(shop: ShopController, client_id: string): number {
  // Nothing is cut off at 0 here, unlike in unpaidBills: an overpaid ticket lowers the whole
  // balance.
  const onTickets = sumOf(shop.docs.of(tickets).where('client_id', client_id), (ticket) => {
    const { sale, received } = ticketFigures(shop, ticket)
    return sale - received
  })
  const onSales = sumOf(
    shop.docs.of(posSales).where('client_id', client_id),
    ({ uid, total, paid_now }) => total - paid_now - sumWhere(shop, posReceipts, { pos_id: uid }, 'amount_received'),
  )
  // Both accounts are taken as debits less credits, so a credit standing in 2001 lowers what he
  // owes.
  return ledgerNet(shop, '1100', client_id) + ledgerNet(shop, '2001', client_id) + onTickets + onSales
}

/**
 * Each record counts on its own date, and a ticket may be spread over several: its sale on the
 * posting date, each refund on the day it was made. Expenses are the one part that is subtracted.
 */
export function profitIn(shop: ShopController, period: string): number {
  // The period is a prefix of the date, so '2026-01' takes a month and '2026' a year.
  const within = (date: string, amount: number) => (date.startsWith(period) ? amount : 0)
  return (
    sumOf(all(shop, tickets), (ticket) => {
      const { sale, cost } = ticketFigures(shop, ticket)
      const { posting_date, status_at, rf_cust, rf_before = [] } = ticket
      // Without a customer refund there is nothing to spread, and the whole result stays on the
      // posting date.
      if (rf_cust === undefined || !['Void', 'Refunded'].includes(ticket.status))
        return within(posting_date, sale - cost)
      // A price of 12,000 on a cost of 10,500 gives sold 1,500. After a first refund of cust 5,000
      // and sup 4,000, and a final state of 9,000 and 4,000, left is [0, -1,000, -5,000]. The days
      // then get -1,000 and -4,000, and all three amounts add up to sale less cost, -3,500.
      const sold = ticket.sale_price - ticket.net_fare - ticket.taxes
      // each refund changes the profit on its own day, by the difference to the one before
      const left = [0, ...rf_before.map(({ cust, sup }) => sup - cust), sale - cost - sold]
      // Sorting the two date strings and taking the second picks the later one, so a refund dated
      // before the posting date counts on the posting date.
      const days = [...rf_before.map(({ date }) => date), status_at].map((date) => [posting_date, date].sort()[1])
      // `left` has one entry more than `days`: day `at` gets the step from left[at] to left[at +
      // 1].
      return within(posting_date, sold) + sumOf(days.keys(), (at) => within(days[at], left[at + 1] - left[at]))
    }) +
    sumOf(all(shop, groups), (group) =>
      within(group.posting_date || group.created_at, group.sale_price - group.buy_price),
    ) +
    sumOf(all(shop, posSales), (sale) =>
      within(sale.dt, sale.total - sumOf(sale.lines, ({ qty, cost }) => qty * cost)),
    ) +
    sumOf(postedDocuments(shop), ({ date, voucher_date, sign, lines }) =>
      within(voucher_date ?? date, sign * sumOf(lines, ({ buy, sell }) => sell - buy)),
    ) +
    sumOf(all(shop, currencyDeals), ({ date, profit }) => within(date, profit)) -
    sumOf(all(shop, expenses), ({ expense_date, amount }) => within(expense_date, amount))
  )
}

/**
 * A negative amount swaps the sides, which refunds, stock decreases and currency sales rely on.
 */
type Move = (debit: string, credit: string, amount: number) => void

/**
 * Keyed by the category of a document line; moveSales sends a category not listed here to 4007.
 */
const revenueOf: Record<string, string> = { hotel: '4004', visa: '4005', ticket: '4001', package: '4002' }

/**
 * Tickets, groups and counter sales move only the money received, so an unpaid ticket leaves no
 * trace here. Line documents move their full sell and buy amounts, paid or not.
 */
function moveSales(shop: ShopController, move: Move): void {
  for (const { acc, amount_received } of all(shop, ticketPayments)) move(acc, '4001', amount_received)
  for (const { acc, amount_received } of all(shop, groupPayments)) move(acc, '4002', amount_received)
  for (const { acc, amount_received } of all(shop, posReceipts)) move(acc, '4008', amount_received)
  for (const { acc, paid_now, lines } of all(shop, posSales)) {
    move(acc, '4008', paid_now)
    // Only goods from stock take their cost out of 1300; lines of another kind have no such move.
    for (const { kind, qty, cost } of lines) if (kind === 'stock') move('5002', '1300', qty * cost)
  }
  for (const { lines, sign } of postedDocuments(shop))
    for (const { cat, buy, sell } of lines) {
      move('1100', revenueOf[cat] ?? '4007', sign * sell)
      move('5002', '2001', sign * buy)
    }
}

function moveKhatas(shop: ShopController, move: Move, keptOpenings: ReadonlySet<string>): void {
  const { rows, deleted } = shop.docs.of(parties)
  // A deleted party's opening counts only when its uid is in keptOpenings. Every side other than
  // 'Dr' is treated as credit.
  for (const { opening, opening_side } of [...rows, ...deleted.filter(({ uid }) => keptOpenings.has(uid))])
    if (opening_side === 'Dr') move('1100', '3001', opening)
    else move('3001', '2001', opening)
  // Records with a `src` only repeat a line of a document, a voucher or a manual entry.
  for (const { src, acc, amount_received } of all(shop, partyReceipts)) if (!src) move(acc, '1100', amount_received)
  for (const { src, pay_acc, amount_paid } of all(shop, supplierPayments)) if (!src) move('2001', pay_acc, amount_paid)
  // The order of the tests matters: a purchase with source_type 'opening' goes against 3001 even
  // when its kind is 'stock'.
  for (const { src, source_type, kind, cost_amount } of all(shop, supplierPurchases))
    if (!src) move(source_type === 'opening' ? '3001' : kind === 'stock' ? '1300' : '5002', '2001', cost_amount)
}

function moveOffice(shop: ShopController, move: Move): void {
  // A count of -7 at cost 100 lowers 1300 by 700 and raises 5002 by the same. Opening stock goes
  // against 3001 instead, so it does not touch 5002.
  for (const { qty, cost, reason } of all(shop, stockMovements))
    move('1300', reason === 'Opening stock' ? '3001' : '5002', qty * cost)
  for (const { pay_acc, amount } of all(shop, expenses)) move('5001', pay_acc, amount)
  // Openings are stored without a sign, so an account whose nature is not 'Dr' gets its own
  // negated: 1,000 stands at -1,000.
  for (const { code, nature, opening } of all(shop, ownAccounts))
    move(code, '3001', nature === 'Dr' ? opening : -opening)
  for (const { type, acc, amount, rate, cost_rate } of all(shop, currencyDeals)) {
    move('1200', acc, (type === 'Buy' ? 1 : -1) * amount * cost_rate)
    // Selling 100 at 76 with a cost_rate of 75 takes 7,500 out of 1200; acc gets 7,500 above and
    // 100 here, 7,600 together. Purchases pass here too, with 0 when both rates are equal.
    move(acc, '4003', amount * (rate - cost_rate))
  }
  // A row names a single account, so only its dr less cr is moved. The first four characters of
  // acc are the account code.
  for (const { rows } of all(shop, entryVouchers))
    for (const { acc, dr, cr } of rows) move(acc.slice(0, 4), '', dr - cr)
}

/** What every account must stand at. */
export function expectedBalances(shop: ShopController, keptOpenings: ReadonlySet<string>): Map<string, number> {
  const balances = new Map<string, number>()
  // Debits add and credits subtract, so the whole map sums to 0. An account that nothing moved is
  // missing from the map rather than 0.
  const move: Move = (debit, credit, amount) => {
    balances.set(debit, (balances.get(debit) ?? 0) + amount)
    balances.set(credit, (balances.get(credit) ?? 0) - amount)
  }
  moveSales(shop, move)
  moveKhatas(shop, move, keptOpenings)
  moveOffice(shop, move)
  // These lines are their own record: manual entries, money taken on a document, and a voucher's line taken back.
  const inReceipts = new Set(all(shop, partyReceipts).map(({ led_id }) => led_id))
  // A rcv line named by a receipt's led_id is skipped, or a receipt already moved by moveKhatas
  // would count twice. The conditions are joined by "or", so a line that meets two of them still
  // moves once.
  for (const { uid, src, rcv, rev, dr, cr, amount } of all(shop, ledgerLines))
    if (src.startsWith('man_') || (rcv && !inReceipts.has(uid)) || (rev && src && !/^(exp|fx|spur|cli)_/.test(src)))
      move(dr, cr, amount)
  return balances
}
