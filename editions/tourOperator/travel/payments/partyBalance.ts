import { sumOf } from '#core/formats/sumOf.ts'
import { halfPaisa, showsAsZero } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { addDays } from '../../access/dates.ts'
import { type AgencyBooks, findRecord, recordsWhere, sumIn } from '../../access/record.ts'
import { openingPaidBook, type Party, partyReceipts } from '../../parties/party.ts'
import { suppliers } from '../../parties/supplier.ts'
import { accountKey, accounts } from '../../posting/accounts.ts'
import { netBook } from '../../posting/ledgerLine.ts'
import { posSaleBalance, posSaleNumber, posSalePaid, posSales } from '../counter/posSale.ts'
import { documentsOfCustomer } from '../lineDocuments/documentFamilies.ts'
import {
  directionOf,
  documentDate,
  documentNumber,
  documentReceivable,
  documentReceivedTotal,
  documentSellTotal,
  isPosted,
  profitOf,
} from '../lineDocuments/lineDocument.ts'
import {
  ticketBalance,
  ticketNetSale,
  ticketPending,
  ticketProfit,
  ticketReceived,
  tickets,
} from '../tickets/ticket.ts'

/**
 * Above 0 the party owes the agency. The ledger knows its openings, documents and receipts; tickets and counter sales
 * are posted only as they are paid, so what is open on them is added. On the page it needs those two families loaded.
 */
export function partyBalanceOf(books: AgencyBooks, party: Party, withoutSupplier = false): number {
  const net = (code: string, id: string) => sumIn(books, netBook, accountKey(code, id))
  const supplier = withoutSupplier ? undefined : findRecord(books, suppliers, party.sup_link)
  return (
    net(accounts.receivables, party.uid) +
    net(accounts.payables, party.uid) +
    (supplier ? net(accounts.payables, supplier.uid) : 0) +
    sumOf(recordsWhere(books, tickets, 'client_id', party.uid), (ticket) => ticketBalance(books, ticket)) +
    sumOf(recordsWhere(books, posSales, 'client_id', party.uid), (sale) => sale.total - posSalePaid(books, sale))
  )
}

/** Something that a party has not paid in full. */
export interface PartyDue {
  kind: 'opening' | 'ticket' | 'sale' | 'document'
  /** of the record; the party's for its opening balance */
  id: string
  /** as ledger lines name it */
  label: string
  date: string
  /** empty for one that never falls due */
  dueDate: string
  amount: number
}

/** In the order in which a receipt pays them: the opening balance, then the oldest first. */
export function partyDues(books: AgencyBooks, party: Party): PartyDue[] {
  const { uid, opening, opening_side, terms } = party
  const openingLeft = opening_side === 'Dr' ? opening - sumIn(books, openingPaidBook, uid) : 0
  const dues: (PartyDue & { made: string })[] = []
  const add = (
    amount: number,
    record: { uid: string; created_at: string },
    rest: () => Omit<PartyDue, 'id' | 'amount'>,
  ) => amount > halfPaisa && dues.push({ ...rest(), id: record.uid, made: record.created_at + record.uid, amount })

  add(openingLeft, { uid, created_at: '' }, () => ({
    kind: 'opening',
    label: 'opening balance',
    date: '',
    dueDate: '',
  }))
  for (const ticket of recordsWhere(books, tickets, 'client_id', uid))
    add(ticketPending(books, ticket), ticket, () => ({
      kind: 'ticket',
      label: `ticket #${ticket.no}`,
      date: ticket.posting_date,
      dueDate: ticket.due_date || ticket.posting_date,
    }))
  for (const sale of recordsWhere(books, posSales, 'client_id', uid))
    add(posSaleBalance(books, sale), sale, () => ({
      kind: 'sale',
      label: posSaleNumber(sale),
      date: sale.posting_date,
      dueDate: sale.due_date,
    }))
  for (const document of documentsOfCustomer(books, uid))
    add(documentReceivable(books, document), document, () => ({
      kind: 'document',
      label: documentNumber(document),
      date: documentDate(document),
      dueDate: addDays(documentDate(document), terms),
    }))
  return dues.sort((a, b) => (`${a.date} ${a.made}` < `${b.date} ${b.made}` ? -1 : 1))
}

/** What a receipt can be applied to. Advances are not set off against it. */
export const partyPending = (books: AgencyBooks, party: Party): number =>
  sumOf(partyDues(books, party), ({ amount }) => amount)

/** Over all time: what was sold to the party, what it has paid, and what the agency has earned by it. */
export function partyTrade(books: AgencyBooks, { uid }: Party) {
  const sold = recordsWhere(books, tickets, 'client_id', uid)
  const sales = recordsWhere(books, posSales, 'client_id', uid)
  const documents = documentsOfCustomer(books, uid)
  const posted = documents.filter(isPosted)
  const onAccount = recordsWhere(books, partyReceipts, 'client_id', uid).filter(({ apply }) => apply !== 'doc')
  return {
    ticketCount: sold.length,
    counterSaleCount: sales.length,
    saleTotal:
      sumOf(sold, (ticket) => ticketNetSale(books, ticket)) +
      sumOf(sales, (sale) => sale.total) +
      sumOf(posted, (document) => directionOf(document) * documentSellTotal(document)),
    received:
      sumOf(sold, (ticket) => ticketReceived(books, ticket)) +
      sumOf(sales, (sale) => posSalePaid(books, sale)) +
      sumOf(documents, (document) => directionOf(document) * documentReceivedTotal(books, document)) +
      sumOf(onAccount, (receipt) => receipt.amount_received),
    profit:
      sumOf(sold, (ticket) => ticketProfit(books, ticket)) +
      sumOf(sales, (sale) => sale.profit) +
      sumOf(posted, profitOf),
  }
}

/** "Lena" is what the agency gets, "Dena" what it owes. */
export const partyBalanceText = (balance: number): string =>
  showsAsZero(balance) ? money(0) : `${money(Math.abs(balance))} ${balance > 0 ? 'Lena' : 'Dena'}`
