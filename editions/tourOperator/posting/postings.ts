import { accountKey, accounts } from './accounts.ts'

/** One debit and one credit of the same amount. Both sides are account keys, so they may name a party. */
export interface Posting {
  debit: string
  credit: string
  amount: number
}

/** An amount below 0 goes the other way: money paid back, a refund note, stock written off. */
export const posting = (debit: string, credit: string, amount: number): Posting =>
  amount < 0 ? { debit: credit, credit: debit, amount: -amount } : { debit, credit, amount }

export const reversed = ({ debit, credit, amount }: Posting): Posting => ({ debit: credit, credit: debit, amount })

const receivable = (party: string) => accountKey(accounts.receivables, party)
const payable = (party: string) => accountKey(accounts.payables, party)

/**
 * What each event of the business posts. `cash` is the code of a cash or bank account.
 *
 * Line documents post their price when they are saved. Tickets, groups and counter sales post only the money that comes
 * in, so what their customers owe is not in the receivables, and revenue less expenses is not the agency's profit.
 */
export const postings = {
  documentSale: (customer: string, revenue: string, amount: number) => posting(receivable(customer), revenue, amount),
  /** for a document, an opening balance, or in advance */
  partyReceipt: (cash: string, party: string, amount: number) => posting(cash, receivable(party), amount),

  ticketMoney: (cash: string, amount: number, party = '') =>
    posting(cash, accountKey(accounts.ticketSales, party), amount),
  groupMoney: (cash: string, amount: number) => posting(cash, accounts.packageSales, amount),
  counterMoney: (cash: string, amount: number, party = '') =>
    posting(cash, accountKey(accounts.counterSales, party), amount),

  /** of a document, a ticket, a group or a service; goods are bought `into` the stock */
  supplierCost: (supplier: string, amount: number, into: string = accounts.supplierCost) =>
    posting(into, payable(supplier), amount),
  supplierPayment: (supplier: string, cash: string, amount: number) => posting(payable(supplier), cash, amount),

  /** at cost: goods sold or lost, and below 0 goods found */
  stockOut: (cost: number) => posting(accounts.supplierCost, accounts.stock, cost),

  openingReceivable: (party: string, amount: number) => posting(receivable(party), accounts.capital, amount),
  /** to a supplier, or to a party that starts in credit */
  openingPayable: (party: string, amount: number) => posting(accounts.capital, payable(party), amount),
  /** of an account or the stock; below 0 for a credit balance */
  openingBalance: (code: string, amount: number) => posting(code, accounts.capital, amount),

  expense: (cash: string, amount: number) => posting(accounts.officeExpenses, cash, amount),

  currencyBought: (cash: string, amount: number) => posting(accounts.vault, cash, amount),
  currencySold: (cash: string, amount: number) => posting(cash, accounts.vault, amount),
  currencyProfit: (cash: string, amount: number) => posting(cash, accounts.currencySales, amount),
  currencyLoss: (amount: number) => posting(accounts.currencySales, accounts.vault, amount),
}
