/*
 * Sets the totals that the agency's reports and lists show beside the same totals recounted from
 * the stored records. `figuresInStep` passes no judgement itself: it yields triples, and its
 * caller decides how far found and expected may lie apart. Debts are recounted by `owedInAll`,
 * payables from the suppliers' shares of account 2001, and profits by `profitIn` for each period.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import { halfRupee } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { agencyReports } from '#editions/tourOperator/accounts/reports/agencyReports.ts'
import { profitAndLoss } from '#editions/tourOperator/accounts/reports/profitAndLoss.ts'
import { receivables, totalReceivable } from '#editions/tourOperator/khata/receivable.ts'
import { parties } from '#editions/tourOperator/parties/party.ts'
import { suppliers } from '#editions/tourOperator/parties/supplier.ts'
import { ledgerLines } from '#editions/tourOperator/posting/ledgerLine.ts'
import { groupPayments, groups } from '#editions/tourOperator/travel/groups/group.ts'
import { tickets } from '#editions/tourOperator/travel/tickets/ticket.ts'
import { all, clientNet, ledgerNet, postedDocuments, profitIn, sumWhere, ticketFigures } from './recount.ts'

/** What is meant, the figure found, and the figure that it must be. */
export type Comparison = [what: string, found: number, expected: number]

/** By the text that their records' dates begin with. */
const periods = {
  '2025-12': { from: '2025-12-01', to: '2025-12-31' },
  '2026-01-15': { from: '2026-01-15', to: '2026-01-15' },
  '2026': { from: '2026-01-01', to: '2026-12-31' },
  '': { from: '', to: '' },
}

/**
 * Applied to each balance before summing, so one party's credit can't lower another's debt: 500
 * and -200 make 500 owed, not 300.
 */
const above0 = (amount: number) => Math.max(0, amount)

/** Counted from the papers: what parties, groups and walk-ins owe. */
function owedInAll(shop: ShopController): number {
  // who was deleted with a settled khata has paid his bills
  const { rows, deleted } = shop.docs.of(parties)
  const known = new Set([...rows, ...deleted].map(({ uid }) => uid))
  // Bills of known parties are already within `clientNet`, so only those of ids without any party,
  // present or deleted, are added one by one below. Otherwise they would count twice.
  const isWalkIn = (id: string) => !known.has(id)
  // A receipt credits 1100 and a debit takes it back: 500 received and 200 returned leave 300.
  const receivedOn = (src: string) =>
    sumWhere(shop, ledgerLines, { src, rcv: true, cr: '1100' }, 'amount') -
    sumWhere(shop, ledgerLines, { src, rcv: true, dr: '1100' }, 'amount')
  return (
    sumOf(all(shop, parties), ({ uid }) => above0(clientNet(shop, uid))) +
    sumOf(all(shop, groups), ({ uid, sale_price }) =>
      above0(sale_price - sumWhere(shop, groupPayments, { group_id: uid }, 'amount_received')),
    ) +
    sumOf(all(shop, tickets), (ticket) => {
      const { sale, received } = ticketFigures(shop, ticket)
      return isWalkIn(ticket.client_id) ? above0(sale - received) : 0
    }) +
    sumOf(postedDocuments(shop), ({ uid, sign, total_sell, customer_id }) =>
      sign > 0 && isWalkIn(customer_id) ? above0(total_sell - receivedOn(uid)) : 0,
    )
  )
}

/** What stands in more than one place is the same everywhere, and what the papers come to. */
export function* figuresInStep(shop: ShopController): Iterable<Comparison> {
  const totalOf = (key: string, column: string, range = periods['']) => {
    const question = { shop, range, months: 0, today: '2026-01-15', showsProfit: true }
    const { headers, total } = agencyReports[key].build(question)
    // A report without a total gives 0, and so does a column missing from the headers, as index -1
    // finds no cell.
    return Number(total?.[headers.indexOf(column)] ?? 0)
  }
  // Lists leave out what reads as 0 in whole rupees.
  const leftOut = halfRupee * (all(shop, parties).length + all(shop, tickets).length + postedDocuments(shop).length + 9)
  // Within the allowance the expected figure itself is answered, so that it passes the caller's
  // much finer tolerance; a larger gap is returned as found. With 3 parties, 4 tickets and 2
  // documents the allowance is 18 times `halfRupee`.
  const inRupees = (found: number, expected: number) => (Math.abs(found - expected) < leftOut ? expected : found)
  const owed = owedInAll(shop)
  yield ['owed by all', inRupees(totalReceivable(shop), owed), owed]
  // No allowance here, because both figures come from the program and must agree with each other.
  yield ['the report of what is owed', totalOf('out', 'Receivable'), totalReceivable(shop)]
  // Put as a negated `>` so that NaN is counted too, which `<= 0` would miss.
  yield ['debts without an amount', receivables(shop).filter(({ outstanding }) => !(outstanding > 0)).length, 0]

  // The net of 2001 is below 0 while a supplier is owed money, hence the minus; one who was paid
  // too much counts as 0.
  const toSuppliers = sumOf(all(shop, suppliers), ({ uid }) => above0(-ledgerNet(shop, '2001', uid)))
  yield ['the report of payables', inRupees(totalOf('pay', 'Payable'), toSuppliers), toSuppliers]

  for (const [start, range] of Object.entries(periods)) {
    const earned = profitIn(shop, start)
    yield [`net profit of "${start}"`, profitAndLoss(shop, range).net, earned]
    yield [`profit report of "${start}"`, totalOf('pl', 'Profit', range), earned]
  }
}
