import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { allocate } from '#editions/shared/ledger/ledger.ts'
import { addDays, todayText } from '../access/dates.ts'
import { type AgencyBooks, findRecord, recordsWhere } from '../access/record.ts'
import { type Party, parties, partyReceipts } from '../parties/party.ts'
import {
  type Supplier,
  supplierPaidTotal,
  supplierPayments,
  supplierPurchases,
  suppliers,
} from '../parties/supplier.ts'
import { ledgerLines } from '../posting/ledgerLine.ts'
import { posReceipts, posSales } from '../travel/counter/posSale.ts'
import { documentFamilies } from '../travel/lineDocuments/documentFamilies.ts'
import { openDues } from '../travel/payments/openDues.ts'
import { partyTrade } from '../travel/payments/partyBalance.ts'
import { ticketPayments, tickets } from '../travel/tickets/ticket.ts'
import { clientEntries, type StatementEntry, supplierEntries } from './statementEntries.ts'

/** A client, a supplier, or one business that is both. They share one khata. */
export interface PartyRef {
  client?: Party
  supplier?: Supplier
  /** the client when there is one */
  main: Party | Supplier
  /** "Agent", "Supplier", "Customer + Supplier" */
  typeLabel: string
  code: string
}

/** Either side brings the other one with it. None when neither exists. */
export function partyRefFor(books: AgencyBooks, clientId: string, supplierId = ''): PartyRef | undefined {
  const named = findRecord(books, suppliers, supplierId)
  const client = findRecord(books, parties, clientId) ?? findRecord(books, parties, named?.cli_link ?? '')
  // since a backup was restored, the client may be joined with another one
  const supplier = named ?? findRecord(books, suppliers, client?.sup_link ?? '')
  const main = client ?? supplier
  if (!main) return undefined
  const typeLabel = [client?.party_type, supplier && 'Supplier'].filter(Boolean).join(' + ')
  return { client, supplier, main, typeLabel, code: main.code || (client ? '' : String(main.no)) }
}

export type PartyStatementRow = StatementEntry & { balance: number }

export interface PartyStatement extends ReturnType<typeof partyTrade> {
  /** the opening balance, then the oldest first */
  rows: PartyStatementRow[]
  /** above 0 the party owes the agency */
  balance: number
  /** what is open on the client's bills; for a supplier alone, on the agency's purchases */
  pending: number
  pendingBills: number
  overdue: number
}

/** A statement is complete once these are loaded. */
export const statementFamilies = [
  tickets,
  ticketPayments,
  posSales,
  posReceipts,
  ...documentFamilies,
  partyReceipts,
  supplierPurchases,
  supplierPayments,
  ledgerLines,
]

const noTrade = { ticketCount: 0, counterSaleCount: 0, saleTotal: 0, received: 0, profit: 0 }

const placeOf = ({ kind, date, time }: StatementEntry) => (kind === 'open' ? '' : `${date} ${time}`)

export function buildPartyStatement(
  shop: ShopController,
  { client, supplier }: PartyRef,
  showsCost = true,
): PartyStatement {
  const entries = [
    ...(client ? clientEntries(shop, client) : []),
    ...(supplier ? supplierEntries(shop, supplier, showsCost) : []),
  ]
  let balance = 0
  const rows = entries
    .sort((a, b) => Number(placeOf(a) > placeOf(b)) - Number(placeOf(a) < placeOf(b)))
    .map((entry) => {
      balance += entry.lena - entry.dena
      return { ...entry, balance }
    })
  const dues = client ? openDues(shop, client, balance) : supplier ? supplierDues(shop, supplier) : []
  const open = dues.filter(({ amount }) => isDue(amount))
  const today = todayText()
  const overdue = sumOf(open, ({ amount, dueDate }) => (dueDate && dueDate < today ? amount : 0))
  return {
    ...(client ? partyTrade(shop, client) : noTrade),
    rows,
    balance,
    pending: sumOf(open, ({ amount }) => amount),
    pendingBills: open.length,
    // nobody is late with what the agency still has to pay back to him
    overdue: client ? Math.max(0, Math.min(overdue, balance)) : overdue,
  }
}

/** Payments name no purchase, so they and the supplier's refunds are taken to pay the oldest ones. */
function supplierDues(books: AgencyBooks, { uid, terms }: Supplier): { amount: number; dueDate: string }[] {
  const purchases = recordsWhere(books, supplierPurchases, 'supplier_id', uid)
  const refunded = sumOf(purchases, ({ cost_amount }) => Math.max(0, -cost_amount))
  const bills = purchases
    .map((purchase) => ({
      id: purchase.uid,
      date: 0,
      amount: purchase.cost_amount,
      dueDate: purchase.source_type === 'opening' ? '' : addDays(purchase.purchase_date, terms),
    }))
    .sort((a, b) => a.dueDate.localeCompare(b.dueDate))
  const { dues } = allocate(bills, [{ id: uid, amount: supplierPaidTotal(books, uid) + refunded }])
  return dues.map(({ left, dueDate }) => ({ amount: left, dueDate }))
}
