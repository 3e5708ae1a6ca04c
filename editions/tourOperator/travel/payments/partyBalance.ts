import { changeDoc, restoreDoc } from '#core/database/documents/familyDocs.ts'
import type { Tx } from '#core/database/Tx.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue, showsAsZero } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { type AgencyBooks, findRecord, recordsWhere, sumIn } from '../../access/record.ts'
import { type Party, parties, partyOfBill, partyReceipts } from '../../parties/party.ts'
import { suppliers } from '../../parties/supplier.ts'
import { accountKey, accounts } from '../../posting/accounts.ts'
import { netBook } from '../../posting/ledgerLine.ts'
import { posSalePaid, posSales } from '../counter/posSale.ts'
import { documentsOfCustomer } from '../lineDocuments/documentFamilies.ts'
import {
  directionOf,
  documentReceivedTotal,
  documentSellTotal,
  isPosted,
  profitOf,
} from '../lineDocuments/lineDocument.ts'
import { ticketBalance, ticketNetSale, ticketProfit, ticketReceived, tickets } from '../tickets/ticket.ts'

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

/** A party that was deleted with a settled khata, and whose khata is open again. */
export function bringBackParty(tx: Tx, id: string): void {
  const party = findRecord(tx, parties, id) ? undefined : partyOfBill(tx, id)
  if (!party || !isDue(Math.abs(partyBalanceOf(tx, party, true)))) return
  restoreDoc(tx, parties, id)
  // his supplier may be another party's by now
  const supplier = findRecord(tx, suppliers, party.sup_link)
  if (supplier && supplier.cli_link !== id) changeDoc(tx, parties, id, { sup_link: '' })
}

/** Over all time: what was sold to the party, what it has paid, and what the agency has earned by it. */
export function partyTrade(books: AgencyBooks, { uid }: Party) {
  const sold = recordsWhere(books, tickets, 'client_id', uid)
  const sales = recordsWhere(books, posSales, 'client_id', uid)
  const documents = documentsOfCustomer(books, uid)
  const posted = documents.filter(isPosted)
  const onAccount = recordsWhere(books, partyReceipts, 'client_id', uid).filter(({ apply }) => apply !== 'doc')
  return {
    ticketCount: sold.length,
    counterSaleCount: sales.filter(({ return_of }) => !return_of).length,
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
