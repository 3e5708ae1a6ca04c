import { type Doc, type DocFamily, isLive, type StoredDoc } from '#core/database/documents/docFamily.ts'
import { markedKeys } from '#core/database/documents/familyDocs.ts'
import { Refusal } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { findRecord, listAgencyRecords, recordsWhere, sumsIn } from '../access/record.ts'
import { syncOpeningPurchase } from '../khata/suppliers/operations.ts'
import { entryVouchers, pairRows } from '../khata/vouchers/entryVoucher.ts'
import { postVoucher } from '../khata/vouchers/voucherPosting.ts'
import { openingLine, parties, partyOfBill } from '../parties/party.ts'
import { supplierPurchases, suppliers } from '../parties/supplier.ts'
import { type Batch, batchBy } from '../posting/batch.ts'
import { unboughtBook, unpostedBook } from '../posting/expectedPostings.ts'
import { followsRecord, ledgerLines, type PlannedLine, postRecordLine, standsFor } from '../posting/ledgerLine.ts'
import type { Posting } from '../posting/postings.ts'
import { groups } from '../travel/groups/group.ts'
import { syncGroupPurchase } from '../travel/groups/operations.ts'
import { documentFamilies } from '../travel/lineDocuments/documentFamilies.ts'
import { moveDocumentMoney, postDocumentLines, unpostLine } from '../travel/lineDocuments/documentPosting.ts'
import { type DocumentPosting, documentPostings, type LineDocument } from '../travel/lineDocuments/lineDocument.ts'
import { bringBackParty } from '../travel/payments/partyBalance.ts'
import { bringBackSupplier, purchaseLine, removeAutoPurchase } from '../travel/payments/supplierPosting.ts'
import { syncTicketPurchase } from '../travel/tickets/operations.ts'
import { keepTicketPayment, moveTicketMoney } from '../travel/tickets/paymentOperations.ts'
import { binEntries, givenBook, ticketPayments, tickets } from '../travel/tickets/ticket.ts'
import { currencyDeals, dealLines } from './currency/currencyDeal.ts'
import { expenseLine, expenses } from './expenses/expense.ts'

/**
 * When two devices change the same record before they sync, they end up with one record but with what both changes have
 * posted. The record holds: its ledger lines and its supplier's purchase are brought back in step with it. Every device
 * comes to the same result, so it does no harm when several do this at once.
 */
export function repostAfterPull(tx: Tx): void {
  const batch = batchBy(tx, 'System')
  // Lines first: changing a purchase reverses the line that it is taken to have.
  mend(batch, lineRules, [...sumsIn(tx, unpostedBook).keys()])
  mend(batch, purchaseRules, [...sumsIn(tx, unboughtBook).keys()])
  moveLatePayments(batch)
  keepLatePayments(batch)
  bringBackParties(tx)
}

/** What one desk received for a ticket while another gave it to somebody else. */
function moveLatePayments(batch: Batch): void {
  for (const id of sumsIn(batch.tx, givenBook).keys()) {
    const ticket = findRecord(batch.tx, tickets, id)
    if (ticket) unlessRefused(() => moveTicketMoney(batch, ticket))
  }
}

/** What one desk received for a ticket while another deleted it stays with the party. */
function keepLatePayments(batch: Batch): void {
  const { tx } = batch
  for (const { uid, title } of listAgencyRecords(tx, binEntries)) {
    const ticket = tickets.keyOf(uid.slice(binEntries.prefix.length))
    for (const payment of recordsWhere(tx, ticketPayments, 'ticket_id', ticket))
      if (partyOfBill(tx, payment.client_id))
        unlessRefused(() => keepTicketPayment(batch, payment, payment.client_id, `${title} deleted`))
  }
}

/** A party or supplier that one desk deleted while another dealt with it or took back its payment. */
function bringBackParties(tx: Tx): void {
  for (const uid of markedKeys(tx, parties)) bringBackParty(tx, uid)
  for (const uid of markedKeys(tx, suppliers)) bringBackSupplier(tx, uid)
}

interface Rule {
  family: DocFamily
  apply(batch: Batch, stored: StoredDoc): void
}

function mend(batch: Batch, rules: readonly Rule[], tallyKeys: readonly string[]): void {
  for (const id of new Set(tallyKeys.map((key) => key.split(' ')[0]))) {
    const rule = rules.find(({ family }) => id.startsWith(family.prefix))
    const stored = rule && batch.tx.getDoc(rule.family.collection, id)
    // Nobody has edited it, so the rest of its first save is still on its way.
    if (!stored || (isLive(stored) && !stored.data.updated_at)) continue
    unlessRefused(() => rule.apply(batch, stored))
  }
}

/** A record whose account was deleted meanwhile cannot be posted; that must not stop the sync. */
function unlessRefused(post: () => void): void {
  try {
    post()
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
  }
}

const lineRule = <V, P extends Posting>(
  family: DocFamily<V>,
  wanted: (record: Doc<V>, batch: Batch) => P[],
  post: (batch: Batch, record: Doc<V>, missing: P[]) => void,
): Rule => ({
  family,
  apply(batch, stored) {
    const record = family.read(stored)
    // A party is deleted with a settled khata, and its opening balance is a part of that.
    const counts = isLive(stored) || parties.has(stored)
    post(batch, record, keepOnly(batch, stored.uid, counts ? wanted(record, batch) : []))
  },
})

function postLines(batch: Batch, { uid }: Doc, lines: PlannedLine[]): void {
  for (const line of lines) postRecordLine(batch, uid, line)
}

function postDocument(batch: Batch, document: LineDocument, missing: DocumentPosting[]): void {
  postDocumentLines(batch, document, missing)
  moveDocumentMoney(batch, document)
}

const lineRules = [
  ...documentFamilies.map((family) => lineRule(family, documentPostings, postDocument)),
  lineRule(entryVouchers, ({ rows }) => pairRows(rows), postVoucher),
  lineRule(expenses, (expense) => [expenseLine(expense)], postLines),
  lineRule(currencyDeals, dealLines, postLines),
  lineRule(parties, (party) => [openingLine(party)], postLines),
  lineRule(supplierPurchases, (purchase, batch) => [purchaseLine(batch, purchase)], postLines),
]

const purchaseRule = <V>(
  family: DocFamily<V>,
  sync: (batch: Batch, record: Doc<V>) => void,
  remove: (batch: Batch, record: Doc<V>) => void,
): Rule => ({ family, apply: (batch, stored) => (isLive(stored) ? sync : remove)(batch, family.read(stored)) })

const purchaseRules = [
  purchaseRule(tickets, syncTicketPurchase, (batch, ticket) => removeAutoPurchase(batch, 'ticket', ticket)),
  purchaseRule(groups, syncGroupPurchase, (batch, group) => removeAutoPurchase(batch, 'group', group)),
  // what was owed to a deleted one at the opening has been paid, and stays in the books
  purchaseRule(suppliers, syncOpeningPurchase, () => undefined),
]

const isSame = (a: Posting, b: Posting) => a.debit === b.debit && a.credit === b.credit && a.amount === b.amount

/**
 * Deletes the record's lines that are neither wanted nor reversed, and the reversals that take back nothing. Gives the
 * wanted postings that have no line. Of equal lines all devices keep the same.
 */
function keepOnly<P extends Posting>(batch: Batch, id: string, wanted: P[]): P[] {
  const lines = recordsWhere(batch.tx, ledgerLines, 'src', id).filter(followsRecord)
  lines.sort((a, b) => (a.uid > b.uid ? -1 : 1))
  const [missing, reversals] = [[...wanted], lines.filter(({ rev }) => rev)]
  for (const line of lines.filter(({ rev }) => !rev)) {
    const isLine = (posting: Posting) => isSame(posting, standsFor(line))
    if (!takeOut(reversals, (reversal) => isLine(standsFor(reversal))) && !takeOut(missing, isLine))
      unpostLine(batch, line)
  }
  for (const reversal of reversals) unpostLine(batch, reversal)
  return missing
}

function takeOut<T>(list: T[], isMeant: (item: T) => boolean): boolean {
  const at = list.findIndex(isMeant)
  if (at >= 0) list.splice(at, 1)
  return at >= 0
}
