/*
 * Holds an agency's books, as a sequence has left them, against the rules that they must keep, and
 * words each breach as a line of text. `problemsOf` rebuilds the page's lists and tallies once and
 * hands that shop, with the world, to one generator after another. These yield triples of what is
 * meant, the figure found and the figure expected; a rule that is simply kept or broken is put as
 * a count that must be 0. Many expected figures are recounted from the records, so that tallies
 * and statements are not tested against themselves.
 */
import type { TallyRow } from '#core/database/documents/tallies.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { DocList } from '#core/shop/lists/DocList.ts'
import { TallyList } from '#core/shop/lists/TallyList.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { forexPositions } from '#editions/tourOperator/accounts/currency/currencyDeal.ts'
import { buildPartyStatement, partyRefFor } from '#editions/tourOperator/khata/partyStatement.ts'
import { parties, partyReceipts } from '#editions/tourOperator/parties/party.ts'
import {
  supplierPaidTotal,
  supplierPayableTotal,
  supplierPurchases,
  suppliers,
} from '#editions/tourOperator/parties/supplier.ts'
import { chartAccounts } from '#editions/tourOperator/posting/accounts.ts'
import { unpostedBook } from '#editions/tourOperator/posting/expectedPostings.ts'
import { ledgerLines, netBook } from '#editions/tourOperator/posting/ledgerLine.ts'
import { periodProfit } from '#editions/tourOperator/posting/profit.ts'
import { agencyCollections } from '#editions/tourOperator/shell/settings/backupOperations.ts'
import { posReceipts, posSalePaid, posSales } from '#editions/tourOperator/travel/counter/posSale.ts'
import { groupPaidAmount, groupPayments, groups } from '#editions/tourOperator/travel/groups/group.ts'
import { inventoryItems, itemStock, stockMovements } from '#editions/tourOperator/travel/inventory/item.ts'
import { findDocument, seatBlocks } from '#editions/tourOperator/travel/lineDocuments/documentFamilies.ts'
import { documentReceivedTotal } from '#editions/tourOperator/travel/lineDocuments/lineDocument.ts'
import { seatSales } from '#editions/tourOperator/travel/lineDocuments/seatSales.ts'
import { openDues, ticketRefundDue } from '#editions/tourOperator/travel/payments/openDues.ts'
import { partyBalanceOf } from '#editions/tourOperator/travel/payments/partyBalance.ts'
import { ticketPayments, ticketReceived, tickets } from '#editions/tourOperator/travel/tickets/ticket.ts'
import { type Comparison, figuresInStep } from './figuresInStep.ts'
import {
  all,
  clientNet,
  expectedBalances,
  ledgerNet,
  postedDocuments,
  profitIn,
  sumWhere,
  ticketFigures,
  toReturn,
} from './recount.ts'
import type { World } from './world.ts'

/** The lists and tallies that the page would hold now: all of the shop that the figures read. */
function asOnThePage({ agency }: World): ShopController {
  return agency.tx((tx) => {
    // Built with the families alone and a callback that does nothing. The casts here and at the
    // end let partial objects pass for whole ones, so an invariant can rely on only `docs` and
    // `tallies` of this shop.
    const docs = new DocList({ families: tx.families } as never, () => {})
    const stored = agencyCollections.flatMap((collection) => tx.listDocs(collection))
    // The family is looked up by collection and uid together, so rows are grouped by its name and
    // not by their collection. The `!` requires that each stored document has a family.
    for (const [family, rows] of Map.groupBy(stored, ({ collection, uid }) => tx.families.of(collection, uid)!.name))
      docs.apply(
        family,
        rows.map((row) => ({ table: family, key: row.uid, row })),
      )
    const tallies = new TallyList()
    // `Object.values` keeps the order of the selected columns, so book, key and n must stay in the
    // order that `TallyRow` has.
    tallies.load(tx.query('SELECT book, key, n FROM tallies').map((row) => Object.values(row) as TallyRow))
    return { docs: docs.view, tallies: tallies.view } as ShopController
  })
}

type Invariant = (shop: ShopController, world: World) => Iterable<Comparison>

/** Tallies count each posting in thousandths, and a sequence has many postings. */
const tolerance = 0.01

function* linesAreSound(shop: ShopController, { keptOpenings }: World): Iterable<Comparison> {
  const codes = new Set(chartAccounts(shop).map(({ code }) => code))
  const lines = all(shop, ledgerLines)
  yield [
    'unsound lines',
    lines.filter(({ dr, cr, amount }) => !(amount > 0 && codes.has(dr) && codes.has(cr))).length,
    0,
  ]
  // A line puts the same amount on both its sides, so over the whole chart the nets must cancel
  // out: 500 from one account to another adds 500 and -500.
  yield ['debits less credits', sumOf([...codes], (code) => shop.tallies.get(netBook, code)), 0]
  // A key left in this tally counts whatever its sum is. The part before the first space is the id
  // it belongs to, and ids of parties that a step set out to delete are let pass.
  const outOfStep = [...shop.tallies.of(unpostedBook).sums.keys()].filter((key) => !keptOpenings.has(key.split(' ')[0]))
  yield [`lines out of step with their records (${outOfStep})`, outOfStep.length, 0]
}

/** Every reversal has a line of its own to take back, which has not been deleted as well. */
function* takenBackOnce(shop: ShopController): Iterable<Comparison> {
  // A reversal is filed under the sides that it undoes: one of 500 with debit 1100 and credit 1002
  // joins the postings of 500 with debit 1002 and credit 1100. Reversals then count 1 and postings
  // -1, so two postings and one reversal give -1, clipped to 0, while one posting and two
  // reversals give 1 and fail.
  const alike = Map.groupBy(all(shop, ledgerLines), ({ dr, cr, amount, rev }) =>
    [rev ? [cr, dr] : [dr, cr], amount].join(),
  )
  for (const [posting, lines] of alike)
    yield [
      `reversals too many of ${posting}`,
      Math.max(
        0,
        sumOf(lines, ({ rev }) => (rev ? 1 : -1)),
      ),
      0,
    ]
}

/** So whatever is deleted leaves no trace in a balance, and vault and stock follow the costs stored on the records. */
function* accountsFollowTheRecords(shop: ShopController, { keptOpenings }: World): Iterable<Comparison> {
  // An account that is not in this map must stand at 0.
  const expected = expectedBalances(shop, keptOpenings)
  for (const { code } of chartAccounts(shop)) {
    yield [`account ${code}`, ledgerNet(shop, code), expected.get(code) ?? 0]
    // The lines are held against the records and the tally against the lines, so if this
    // comparison alone fails, the tally is what has drifted.
    yield [`tally of ${code}`, shop.tallies.get(netBook, code), ledgerNet(shop, code)]
  }
}

function* suppliersAgree(shop: ShopController): Iterable<Comparison> {
  // Deleted suppliers are included, since what is owed to them must still match their share of the
  // ledger.
  const { rows, deleted } = shop.docs.of(suppliers)
  for (const { uid } of [...rows, ...deleted])
    yield [
      `owed to ${uid}`,
      supplierPayableTotal(shop, uid) - supplierPaidTotal(shop, uid),
      -ledgerNet(shop, '2001', uid),
    ]
  for (const supplier of rows) {
    const { uid, opening_payable } = supplier
    const opening = sumWhere(shop, supplierPurchases, { supplier_id: uid, source_type: 'opening' }, 'cost_amount')
    // With `client` taken out, the statement covers the supplier's side alone, which is what the
    // net of 2001 can be compared with.
    const { balance } = buildPartyStatement(shop, { ...partyRefFor(shop, '', uid)!, client: undefined })
    yield [`opening of ${uid}`, opening, opening_payable]
    yield [`statement of ${uid}`, balance, ledgerNet(shop, '2001', uid)]
  }
}

function* partiesAgree(shop: ShopController): Iterable<Comparison> {
  for (const party of all(shop, parties)) {
    const { uid, sup_link } = party
    // A party linked to a supplier has both sides in one khata: 500 owed as a client and a
    // supplier net of -200 must read 300. Without such a supplier the share is 0.
    const asSupplier = shop.docs.get(suppliers, sup_link) ? ledgerNet(shop, '2001', sup_link) : 0
    const expected = clientNet(shop, uid) + asSupplier
    yield [`statement of ${uid}`, buildPartyStatement(shop, partyRefFor(shop, uid)!).balance, expected]
    yield [`balance of ${uid}`, partyBalanceOf(shop, party), expected]
    const notes = sumOf(shop.docs.of(tickets).where('client_id', uid), (ticket) => ticketRefundDue(shop, ticket))
    const least = toReturn(shop, party)
    // Money to be returned stands in the khata as credit, so adding it gives what is owed apart
    // from it: a net of -100 with 100 to return comes to 0.
    const owes = clientNet(shop, uid) + least
    // The notes may lie anywhere from `least` up to `least` plus the credit in the khata. They are
    // clamped into that range and compared with themselves, so they pass only if they were inside
    // already. With `least` 100 and `owes` -50 the range is 100 to 150: notes of 120 stay 120, but
    // 180 becomes 150 and fails.
    yield [
      `to pay back to ${uid} beside his khata`,
      Math.min(Math.max(notes, least), least + Math.max(0, -owes)),
      notes,
    ]
    const open = sumOf(openDues(shop, party), ({ amount }) => amount)
    // A party in credit must have nothing open, hence the floor of 0.
    yield [`open for ${uid}`, open, Math.max(0, owes)]
  }
}

/** Also after the document was given to another customer. */
function* moneyStandsWithItsDocument(shop: ShopController): Iterable<Comparison> {
  // The customer is taken from the debit side, or from the credit side if that is empty. A line
  // that names one while its document can't be found is astray as well, since undefined differs
  // from his id.
  const astray = all(shop, ledgerLines).filter(
    ({ rcv, src, pd, pc }) => rcv && findDocument(shop, src)?.customer_id !== (pd || pc),
  )
  yield ['documents whose money stands with another customer', astray.length, 0]
}

function* nothingIsOversold(shop: ShopController): Iterable<Comparison> {
  // Clipping lets only a shortage fail: a stock of 40 is yielded as 0, one of -40 as it is. Seats
  // work the other way round, so 50 sold out of 45 yield 5.
  for (const { currency, stock } of forexPositions(shop)) yield [`${currency} missing`, Math.min(0, stock), 0]
  for (const { uid, seats } of all(shop, seatBlocks))
    yield [`seats sold too often on ${uid}`, Math.max(0, seatSales(shop, uid).sold - seats), 0]
}

function* documentsAgree(shop: ShopController): Iterable<Comparison> {
  for (const document of postedDocuments(shop)) {
    const { uid: src, sign, total_sell } = document
    // A supplier's deletion may have reversed its cost, but never its price.
    const net =
      sumWhere(shop, ledgerLines, { src, dr: '1100' }, 'amount') -
      sumWhere(shop, ledgerLines, { src, cr: '1100' }, 'amount')
    // With a sign of 1, a price of 1000 and 400 received must leave 600 on account 1100; a sign of
    // -1 turns that into -600.
    yield [`open on ${src}`, net, sign * (total_sell - documentReceivedTotal(shop, document))]
  }
}

function* talliesAgree(shop: ShopController): Iterable<Comparison> {
  for (const ticket of all(shop, tickets))
    yield [`paid for ${ticket.uid}`, ticketReceived(shop, ticket), ticketFigures(shop, ticket).received]
  for (const group of all(shop, groups)) {
    const paid = sumWhere(shop, groupPayments, { group_id: group.uid }, 'amount_received')
    yield [`paid for ${group.uid}`, groupPaidAmount(shop, group), paid]
  }
  for (const sale of all(shop, posSales)) {
    // What was paid at the counter is on the sale itself and later receipts are records of their
    // own, so 300 at once and 200 later must read 500.
    const later = sumWhere(shop, posReceipts, { pos_id: sale.uid }, 'amount_received')
    yield [`paid for ${sale.uid}`, posSalePaid(shop, sale), sale.paid_now + later]
  }
  const sold = all(shop, posSales).flatMap(({ lines }) => lines.filter(({ kind }) => kind === 'stock'))
  for (const item of all(shop, inventoryItems)) {
    const bought = sumWhere(shop, supplierPurchases, { source_id: item.uid }, 'qty')
    const moved = sumWhere(shop, stockMovements, { item_id: item.uid }, 'qty')
    // Movements are added as they stand, so a negative one lowers the stock: 10 bought, -2 moved
    // and 3 sold leave 5.
    const left = bought + moved - sumOf(sold, ({ item_id, qty }) => (item_id === item.uid ? qty : 0))
    yield [`stock of ${item.uid}`, itemStock(shop, item), left]
  }
  for (const period of ['', '2026-01', '2026-01-15'])
    yield [`profit of "${period}"`, periodProfit(shop, period), profitIn(shop, period)]
}

/** No payment, purchase or receipt outlives what it belongs to. */
function* nothingIsOrphaned(shop: ShopController): Iterable<Comparison> {
  // Holds the owner of each record, or undefined if it is gone. A party's receipt without a
  // `led_id` has no line to point to and gives true, so it is not counted.
  const owners = [
    ...all(shop, ticketPayments).map(({ ticket_id }) => shop.docs.get(tickets, ticket_id)),
    ...all(shop, groupPayments).map(({ group_id }) => shop.docs.get(groups, group_id)),
    ...all(shop, posReceipts).map(({ pos_id }) => shop.docs.get(posSales, pos_id)),
    ...all(shop, partyReceipts).map(({ led_id }) => !led_id || shop.docs.get(ledgerLines, led_id)),
  ]
  yield ['records without their owner', owners.filter((owner) => !owner).length, 0]
  for (const { source_type, source_id, cost_amount } of all(shop, supplierPurchases)) {
    // The id is tried in both families, and `source_type` decides which result matters; purchases
    // of other types are passed over. If the ticket or group is gone the cost must be 0, so a
    // purchase that outlives it with a cost fails.
    const [ticket, group] = [shop.docs.get(tickets, source_id), shop.docs.get(groups, source_id)]
    if (source_type === 'ticket')
      yield [`cost of ${source_id}`, cost_amount, ticket ? ticketFigures(shop, ticket).cost : 0]
    if (source_type === 'group') yield [`cost of ${source_id}`, cost_amount, group?.buy_price ?? 0]
  }
}

/**
 * An invariant runs only if it is listed here, and the order is that in which problems are
 * reported.
 */
const invariants: Invariant[] = [
  linesAreSound,
  takenBackOnce,
  accountsFollowTheRecords,
  suppliersAgree,
  partiesAgree,
  moneyStandsWithItsDocument,
  nothingIsOversold,
  documentsAgree,
  talliesAgree,
  nothingIsOrphaned,
  figuresInStep,
]

export function problemsOf(world: World): string[] {
  const shop = asOnThePage(world)
  // Each generator is run to its end, so one breach does not hide the next. The negated comparison
  // also reports NaN, which is never below the tolerance; 100.004 against 100 passes, 100.02 does
  // not.
  return invariants
    .flatMap((invariant) => [...invariant(shop, world)])
    .filter(([, found, expected]) => !(Math.abs(found - expected) < tolerance))
    .map(([what, found, expected]) => `${what}: ${found}, expected ${expected}`)
}
