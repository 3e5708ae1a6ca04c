import { memoize } from '#core/database/memoize.ts'
import { Tx } from '#core/database/Tx.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { halfPaisa } from '#core/formats/tolerances.ts'
import { allocate } from '#editions/shared/ledger/ledger.ts'
import { addDays } from '../../access/dates.ts'
import { type AgencyBooks, recordsWhere, sumIn } from '../../access/record.ts'
import { openingPaidBook, type Party, partyOfBill } from '../../parties/party.ts'
import { isStanding, type PosSale, posSaleNumber, posSalePaid, posSales } from '../counter/posSale.ts'
import { documentsOfCustomer } from '../lineDocuments/documentFamilies.ts'
import {
  documentBalanceDue,
  documentDate,
  documentNumber,
  documentReceivedTotal,
  isRefundDocument,
  type LineDocument,
} from '../lineDocuments/lineDocument.ts'
import {
  isRefunded,
  refundDay,
  type Ticket,
  ticketBalance,
  ticketPaidBack,
  ticketReceived,
  tickets,
} from '../tickets/ticket.ts'
import { partyBalanceOf } from './partyBalance.ts'

// What a party owes is the limit of what is open on its bills. Money that was never applied to a bill, such as an
// advance or an entry voucher, is taken off the oldest bills first. What was received for a ticket that was refunded is none
// of it: it is owed back until it is paid.

/** Something that a party still owes. */
export interface PartyDue {
  /** an `entry` is a debt that only the ledger knows, which no bill stands for */
  kind: 'opening' | 'ticket' | 'sale' | 'document' | 'entry'
  /** of the record; the party's for its opening balance and its entries */
  id: string
  /** as ledger lines name it */
  label: string
  date: string
  /** empty for one that never falls due */
  dueDate: string
  amount: number
}

const ticketUnpaid = (books: AgencyBooks, ticket: Ticket) => Math.max(0, ticketBalance(books, ticket))
/** What was received for a refunded ticket, less the penalty. */
const ticketToReturn = (books: AgencyBooks, ticket: Ticket) => Math.max(0, -ticketBalance(books, ticket))
const saleUnpaid = (books: AgencyBooks, sale: PosSale) =>
  isStanding(sale) ? Math.max(0, sale.total - posSalePaid(books, sale)) : 0
/** A refund is nothing that its customer owes. */
const documentUnpaid = (books: AgencyBooks, document: LineDocument) =>
  isRefundDocument(document) ? 0 : Math.max(0, documentBalanceDue(books, document))

/** Bill by bill, whatever else the party has paid: the opening balance, then the oldest first. */
function unpaidBills(books: AgencyBooks, { uid, opening, opening_side, terms }: Party): PartyDue[] {
  const dues: { due: PartyDue; place: string }[] = []
  const add = (
    amount: number,
    record: { uid: string; created_at: string },
    rest: () => Omit<PartyDue, 'id' | 'amount'>,
  ) => {
    if (amount <= halfPaisa) return
    const due = { ...rest(), id: record.uid, amount }
    dues.push({ due, place: `${due.date} ${record.created_at}${record.uid}` })
  }

  const openingLeft = opening_side === 'Dr' ? opening - sumIn(books, openingPaidBook, uid) : 0
  add(openingLeft, { uid, created_at: '' }, () => ({
    kind: 'opening',
    label: 'opening balance',
    date: '',
    dueDate: '',
  }))
  for (const ticket of recordsWhere(books, tickets, 'client_id', uid))
    add(ticketUnpaid(books, ticket), ticket, () => ({
      kind: 'ticket',
      label: `ticket #${ticket.no}`,
      date: ticket.posting_date,
      dueDate: ticket.due_date || ticket.posting_date,
    }))
  for (const sale of recordsWhere(books, posSales, 'client_id', uid))
    add(saleUnpaid(books, sale), sale, () => ({
      kind: 'sale',
      label: posSaleNumber(sale),
      date: sale.posting_date,
      dueDate: sale.due_date,
    }))
  for (const document of documentsOfCustomer(books, uid))
    add(documentUnpaid(books, document), document, () => ({
      kind: 'document',
      label: documentNumber(document),
      date: documentDate(document),
      dueDate: addDays(documentDate(document), terms),
    }))
  return dues.sort((a, b) => (a.place < b.place ? -1 : 1)).map(({ due }) => due)
}

/**
 * In the order in which a receipt pays them. They come to what the party owes; `balance` is that of its khata where it is
 * another than the client's own, as that of one who is also a supplier.
 */
export function openDues(books: AgencyBooks, party: Party, balance?: number): PartyDue[] {
  const owed = balanceBeside(books, party, balance)
  if (owed <= halfPaisa) return []
  const bills = unpaidBills(books, party)
  const beyond = owed - sumOf(bills, ({ amount }) => amount)
  if (beyond > halfPaisa)
    return [...bills, { kind: 'entry', id: party.uid, label: 'khata', date: '', dueDate: '', amount: beyond }]
  return newestOf(bills, owed)
}

/**
 * What is still owed back of the money for refunded tickets. What else a party was paid, beyond all that it owes on its bills,
 * has gone back for the oldest of them.
 */
function openReturns(books: AgencyBooks, party: Party, balance = partyBalanceOf(books, party, true)) {
  const returns = recordsWhere(books, tickets, 'client_id', party.uid)
    .filter(isRefunded)
    .map((ticket) => ({ id: ticket.uid, day: refundDay(ticket), amount: ticketToReturn(books, ticket) }))
    .filter(({ amount }) => amount > halfPaisa)
    .sort((a, b) => a.day.localeCompare(b.day))
  if (returns.length === 0) return []
  return newestOf(returns, sumOf(unpaidBills(books, party), ({ amount }) => amount) - balance)
}

/** A party's balance beside that; below 0 when it has an advance. */
const balanceBeside = (books: AgencyBooks, party: Party, balance = partyBalanceOf(books, party, true)) =>
  balance + sumOf(openReturns(books, party, balance), ({ amount }) => amount)

/** What is left of bills, given oldest first, of which no more than `open` in all is. */
function newestOf<B extends { id: string; amount: number }>(bills: readonly B[], open: number): B[] {
  const settled = sumOf(bills, ({ amount }) => amount) - open
  const dues = bills.map((bill) => ({ ...bill, date: 0, of: bill }))
  return allocate(dues, [{ id: '', amount: Math.max(0, settled) }], { tolerance: halfPaisa })
    .dues.filter(({ left }) => left > halfPaisa)
    .map(({ of, left }) => ({ ...of, amount: left }))
}

/**
 * What else the agency has to pay back on a party's credit notes, where his khata has paid for them: no more than it leaves,
 * since that also pays the party's other bills.
 */
function openRefunds(books: AgencyBooks, party: Party): Map<string, number> {
  const advance = -balanceBeside(books, party)
  if (advance <= halfPaisa) return new Map()
  // Those of tickets come last: nobody may ever have paid them.
  const ofTickets = recordsWhere(books, tickets, 'client_id', party.uid)
    .filter(isRefunded)
    .map((ticket) => ({
      id: ticket.uid,
      place: `0 ${refundDay(ticket)} ${ticket.updated_at}`,
      amount: (ticket.rf_cust ?? 0) - ticketPaidBack(books, ticket) - ticketToReturn(books, ticket),
    }))
  const ofDocuments = documentsOfCustomer(books, party.uid)
    .filter(isRefundDocument)
    .map((document) => ({
      id: document.uid,
      place: `1 ${documentDate(document)} ${document.created_at}`,
      amount: documentBalanceDue(books, document),
    }))
  const notes = [...ofTickets, ...ofDocuments].filter(({ amount }) => amount > halfPaisa)
  notes.sort((a, b) => (a.place < b.place ? -1 : 1))
  return new Map(newestOf(notes, advance).map(({ id, amount }) => [id, amount]))
}

/** What a party owes on each bill, or what it still gets back on it. */
function openByBill(books: AgencyBooks, party: Party) {
  const refunds = openRefunds(books, party)
  for (const { id, amount } of openReturns(books, party)) refunds.set(id, amount + (refunds.get(id) ?? 0))
  return { dues: new Map(openDues(books, party).map(({ id, amount }) => [id, amount])), refunds }
}

/** By party. The page asks for every row of a list, so its answers are kept until the next change. */
const known = memoize((_docs: object) =>
  memoize((_tallies: object) => new Map<string, ReturnType<typeof openByBill>>()),
)

function openOf(books: AgencyBooks, party: Party): ReturnType<typeof openByBill> {
  if (books instanceof Tx) return openByBill(books, party)
  const ofParties = known(books.docs)(books.tallies)
  const open = ofParties.get(party.uid) ?? openByBill(books, party)
  ofParties.set(party.uid, open)
  return open
}

/** The part of a bill's unpaid amount that its party still owes; of a walk-in's all of it. */
function pendingOn(books: AgencyBooks, id: string, partyId: string, unpaid: number): number {
  const party = unpaid > halfPaisa ? partyOfBill(books, partyId) : undefined
  return party ? (openOf(books, party).dues.get(id) ?? 0) : unpaid
}

/** What its party still gets back on a credit note; nothing is known of a walk-in's. */
function refundOn(books: AgencyBooks, id: string, partyId: string): number | undefined {
  const party = partyOfBill(books, partyId)
  return party && (openOf(books, party).refunds.get(id) ?? 0)
}

export const ticketRefundDue = (books: AgencyBooks, ticket: Ticket): number =>
  isRefunded(ticket) ? (refundOn(books, ticket.uid, ticket.client_id) ?? ticketToReturn(books, ticket)) : 0

/** What a party is to get back on all its credit notes. */
export const refundsOf = (books: AgencyBooks, party: Party): number =>
  sumOf([...openOf(books, party).refunds.values()], (amount) => amount)

export const ticketPending = (books: AgencyBooks, ticket: Ticket): number =>
  pendingOn(books, ticket.uid, ticket.client_id, ticketUnpaid(books, ticket))

export const salePending = (books: AgencyBooks, sale: PosSale): number =>
  pendingOn(books, sale.uid, sale.client_id, saleUnpaid(books, sale))

/** What the customer still owes the agency for it: nothing for a refund. */
export const documentPending = (books: AgencyBooks, document: LineDocument): number =>
  pendingOn(books, document.uid, document.customer_id, documentUnpaid(books, document))

// What has been paid for a bill, with the party's other money that settles it: with what is pending it makes the price.

export const ticketPaid = (books: AgencyBooks, ticket: Ticket): number =>
  ticketReceived(books, ticket) +
  ticketUnpaid(books, ticket) -
  ticketPending(books, ticket) -
  returnedOnAccount(books, ticket)

const returnedOnAccount = (books: AgencyBooks, ticket: Ticket) =>
  isRefunded(ticket) ? Math.max(0, ticketToReturn(books, ticket) - ticketRefundDue(books, ticket)) : 0

/** What has gone back for a refunded ticket, on the ticket itself or on its party's account. */
export const ticketReturned = (books: AgencyBooks, ticket: Ticket): number =>
  ticketPaidBack(books, ticket) + returnedOnAccount(books, ticket)

export const salePaid = (books: AgencyBooks, sale: PosSale): number =>
  posSalePaid(books, sale) + saleUnpaid(books, sale) - salePending(books, sale)

function settledOn(books: AgencyBooks, document: LineDocument): number {
  if (!isRefundDocument(document)) return documentUnpaid(books, document) - documentPending(books, document)
  const unpaid = Math.max(0, documentBalanceDue(books, document))
  return unpaid - (refundOn(books, document.uid, document.customer_id) ?? unpaid)
}

/** For a refund: what has been paid back, or has paid for something else. */
export const documentPaid = (books: AgencyBooks, document: LineDocument): number =>
  documentReceivedTotal(books, document) + settledOn(books, document)

/** What is left of its price; for a refund, what is still to be paid back. Below 0 when too much was paid. */
export const documentLeft = (books: AgencyBooks, document: LineDocument): number =>
  documentBalanceDue(books, document) - settledOn(books, document)
