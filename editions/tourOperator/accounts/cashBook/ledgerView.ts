import type { ShopController } from '#core/shop/ShopController.ts'
import { isCostVisible } from '../../access/Profit.tsx'
import { findRecord, listAgencyRecords } from '../../access/record.ts'
import { joinDealLines } from '../../khata/hiddenCosts.ts'
import { type OpenDocument, openDocuments } from '../../khata/receivable.ts'
import { accountLabel } from '../../parties/accountOptions.ts'
import { accountKey, accounts, isCashOrBank } from '../../posting/accounts.ts'
import { accountBalance, liquidityBalance } from '../../posting/balances.ts'
import { type LedgerLine, ledgerLines } from '../../posting/ledgerLine.ts'
import { groups } from '../../travel/groups/group.ts'
import { findDocument } from '../../travel/lineDocuments/documentFamilies.ts'
import { profitOf } from '../../travel/lineDocuments/lineDocument.ts'
import { currencyDeals } from '../currency/currencyDeal.ts'

type LedgerStatus = 'Received' | 'Disbursed' | 'Unreceived'

/** A row of the cash book: money that came or went, or a document whose money is still to come. */
export interface LedgerViewRow {
  id: string
  line?: LedgerLine
  due?: OpenDocument
  dateTime: string
  category: string
  description: string
  mode: string
  status: LedgerStatus
  /** the code of the cash or bank account; empty for a document */
  account: string
  /** always above 0 */
  amount: number
  /** of cash and bank after this row */
  balance: number
}

export const rowDate = ({ dateTime }: LedgerViewRow): string => dateTime.slice(0, 10)

/**
 * The cash book, the oldest row first: of one account, or of all cash and bank accounts together with the documents that
 * wait for money.
 */
export function buildLedgerViewRows(shop: ShopController, account = ''): LedgerViewRow[] {
  const inScope = account ? (code: string) => code === account : isCashOrBank
  const waiting = account ? [] : openDocuments(shop)
  const categoryOf = categoryReader(shop)
  const rows: LedgerViewRow[] = []
  // Walks back in time from the present balance, as the lines are listed.
  let balance = account ? accountBalance(shop, account) : liquidityBalance(shop)
  const addWaitingSince = (dateTime: string) => {
    while (waiting.length > 0 && waiting[waiting.length - 1].dateTime >= dateTime)
      rows.push(unreceivedRow(waiting.pop()!, balance))
  }
  const lines = listAgencyRecords(shop, ledgerLines)
  for (const line of isCostVisible(shop) ? lines : joinDealLines(lines)) {
    const isReceived = inScope(line.dr)
    if (isReceived === inScope(line.cr)) continue
    addWaitingSince(line.dt)
    rows.push({
      id: line.uid,
      line,
      dateTime: line.dt,
      category: categoryOf(line, isReceived),
      description: line.desc,
      mode: line.mode,
      status: isReceived ? 'Received' : 'Disbursed',
      account: isReceived ? line.dr : line.cr,
      amount: line.amount,
      balance,
    })
    balance -= isReceived ? line.amount : -line.amount
  }
  addWaitingSince('')
  return rows.reverse()
}

const unreceivedRow = (due: OpenDocument, balance: number): LedgerViewRow => ({
  id: due.id,
  due,
  dateTime: due.dateTime,
  category: due.name || 'Customers',
  description: due.title,
  mode: '—',
  status: 'Unreceived',
  account: '',
  amount: due.outstanding,
  balance,
})

const categories = new Map([
  ['2001', 'Suppliers'],
  ['1100', 'Customers'],
  ['5001', 'Office Expenses'],
  ['5003', 'Office Expenses'],
  ['1200', 'Currency'],
  ['4003', 'Currency'],
  ['4001', 'Tickets'],
  ['4008', 'POS Sales'],
  ['1300', 'Inventory'],
])

/** Tells the ledger group of a line from its other side. Labels are kept, since thousands of lines share each. */
function categoryReader(shop: ShopController): (line: LedgerLine, isReceived: boolean) => string {
  const labels = new Map(categories)
  const partyLabels = new Map<string, string>()
  return (line, isReceived) => {
    const group = line.grp && findRecord(shop, groups, line.grp)
    if (group) return group.name
    const code = isReceived ? line.cr : line.dr
    const party = code !== accounts.receivables ? '' : isReceived ? line.pc : line.pd
    const known = party ? partyLabels : labels
    let label = known.get(party || code)
    if (label === undefined) {
      label = isCashOrBank(code) ? 'Contra (Cash ↔ Bank)' : accountLabel(shop, accountKey(code, party))
      known.set(party || code, label)
    }
    return label
  }
}

/** The profit of the sale behind a row, where the book shows one: a document, a receipt on one, or a currency deal. */
export function rowProfit(shop: ShopController, { line, due }: LedgerViewRow): number {
  if (!line) return due ? profitOf(due.document) : 0
  if (!line.rcv) {
    const profit = findRecord(shop, currencyDeals, line.src)?.profit ?? 0
    // a sale with a profit has two lines
    return profit <= 0 || [line.dr, line.cr].includes(accounts.currencySales) ? profit : 0
  }
  const paid = findDocument(shop, line.src)
  return paid ? profitOf(paid) : 0
}

export interface LedgerFilter {
  /** empty for all, "cash:<account code>", or a category */
  group: string
  from: string
  to: string
}

export const accountGroupPrefix = 'cash:'

/** `all` are the rows of all accounts together. */
export function filterLedgerRows(
  shop: ShopController,
  all: readonly LedgerViewRow[],
  { group, from, to }: LedgerFilter,
): readonly LedgerViewRow[] {
  const ofGroup = group.startsWith(accountGroupPrefix)
    ? buildLedgerViewRows(shop, group.slice(accountGroupPrefix.length))
    : group
      ? all.filter(({ category }) => category === group)
      : all
  return from || to ? ofGroup.filter((row) => row.dateTime >= from && (!to || rowDate(row) <= to)) : ofGroup
}

export function totalsByStatus(rows: readonly LedgerViewRow[]): Record<LedgerStatus, number> {
  const totals = { Received: 0, Disbursed: 0, Unreceived: 0 }
  for (const { status, amount } of rows) totals[status] += amount
  return totals
}
