import { roundMoney } from '#core/formats/rounding.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { FamilyView } from '#core/shop/lists/FamilyList.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { type AgencyExpense, buys, expenses, type ItemBuy } from '../expenses/expense.ts'
import { type AgencyParty, blankParty, isSupplier, parties, partyNameOf, type Side } from '../parties/party.ts'
import { type AgencyPayment, payments, seriesOf } from '../payments/payment.ts'
import { type AgencyProfile, agencyProfile } from '../settings/profile.ts'
import { seesProfit } from '../staff/agencyUser.ts'
import {
  type AirTicket,
  beforeRefund,
  buyerOwes,
  dueDate,
  inRefundState,
  netSale,
  paidBack,
  refundMoment,
  refundStates,
  refundsOf,
  type TicketStatus,
  tickets,
} from '../tickets/ticket.ts'
import { buildAccount, oneSideOf, overdueOf, type PartyAccount, type PartyRecords } from './account.ts'
import { docNumberText, numbersOfSeries, type Series } from './documentNumbers.ts'
import { entriesIn, roundedSum } from './entries.ts'
import { joinPurchases } from './hiddenCosts.ts'

export type PayState = 'refund_due' | 'paid' | 'overdue' | 'partial' | 'credit' | Exclude<TicketStatus, 'issued'>

interface Records {
  profile: AgencyProfile
  /** of the user at work */
  seesCosts: boolean
  parties: FamilyView<AgencyParty>
  tickets: FamilyView<AirTicket>
  buys: FamilyView<ItemBuy>
  payments: FamilyView<AgencyPayment>
  expenses: FamilyView<AgencyExpense>
}

/**
 * The one source of every balance, open invoice and payment state. A ledger belongs to one state of the records and works
 * things out when they are first asked for. It takes over the accounts of the ledger before it that nothing has touched.
 */
export class AgencyLedger {
  readonly records: Records
  /** false while older records are still coming: no figure is right yet */
  readonly loaded: boolean
  private readonly accounts = new Map<string, PartyAccount>()
  private readonly shownAccounts = new Map<string, PartyAccount>()
  private readonly earlierAccounts: Map<string, PartyAccount>
  private readonly series = new Map<Series, Map<string, number>>()
  private pending?: AirTicket[]

  constructor(records: Records, earlier?: AgencyLedger) {
    this.records = records
    this.loaded = [records.tickets, records.buys, records.payments, records.expenses].every(({ loaded }) => loaded)
    this.earlierAccounts = earlier?.earlierAccounts ?? new Map()
  }

  partyName(id: string): string {
    return partyNameOf(this.records.parties.get(id), id)
  }

  /** A party's account, or one side of it, as the user at work may read it. */
  accountOf(id: string, side: Side = ''): PartyAccount {
    const key = `${side} ${id}`
    const known = this.shownAccounts.get(key)
    if (known) return known
    const whole = this.wholeAccountOf(id)
    const account = side && !whole.side ? oneSideOf(whole, side) : whole
    const shown = this.records.seesCosts ? account : joinPurchases(account)
    this.shownAccounts.set(key, shown)
    return shown
  }

  /** With what each purchase has cost: for sums and checks, never for a list. */
  wholeAccountOf(id: string): PartyAccount {
    let account = this.accounts.get(id)
    if (account) return account
    const records = this.recordsOf(id)
    account = this.earlierAccounts.get(id)
    if (!account || !hasSameValues(records, account)) account = buildAccount(records)
    this.accounts.set(id, account)
    this.earlierAccounts.set(id, account)
    return account
  }

  allAccounts(): PartyAccount[] {
    return this.records.parties.rows.map(({ uid }) => this.wholeAccountOf(uid))
  }

  /** What all parties owe the agency, or the agency them. */
  totalOf(side: 'receivable' | 'payable', now: number): { total: number; overdue: number } {
    const sides = this.allAccounts().map((account) => account[side])
    return { total: roundedSum(sides, ({ total }) => total), overdue: roundedSum(sides, (one) => overdueOf(one, now)) }
  }

  invoiceNo({ uid, no }: AirTicket): string {
    return this.numberText('INV', uid, no)
  }

  creditNoteNo(ticket: AirTicket): string {
    return inRefundState(ticket) ? this.numberText('CN', ticket.uid, ticket.cnNo) : ''
  }

  voucherNo(payment: AgencyPayment): string {
    return this.numberText(seriesOf(payment), payment.uid, payment.no)
  }

  /** What the buyer still owes. A buyer without an account can have paid nothing since. */
  ticketOutstanding(ticket: AirTicket): number {
    if (!this.records.parties.get(ticket.soldTo)) return Math.max(0, buyerOwes(ticket))
    return this.wholeAccountOf(ticket.soldTo).outstanding.get(ticket.uid) ?? 0
  }

  ticketRefundDue(ticket: AirTicket): number {
    if (!inRefundState(ticket) || !ticket.soldTo) return 0
    return this.wholeAccountOf(ticket.soldTo).refundDue.get(ticket.uid) ?? 0
  }

  /** What a buyer got back for a ticket: with its refund, or later from his account. */
  ticketPaidBack(ticket: AirTicket): number {
    if (!inRefundState(ticket) || !ticket.soldTo) return paidBack(ticket)
    const later = Math.max(0, -buyerOwes(ticket)) - this.ticketRefundDue(ticket)
    return roundMoney(paidBack(ticket) + later)
  }

  ticketPaid(ticket: AirTicket): number {
    return roundMoney(
      netSale(ticket) + this.ticketPaidBack(ticket) - this.ticketOutstanding(ticket) + this.ticketRefundDue(ticket),
    )
  }

  /** The most that its buyer had ever paid for a ticket, also when it was given back since. */
  mostPaid(ticket: AirTicket): number {
    const paid = refundsOf(ticket).map((refund) => {
      const at = refundMoment(refund)
      return netSale(beforeRefund(ticket, at)) - this.outstandingAt(ticket, at)
    })
    return roundMoney(Math.max(netSale(ticket) - this.ticketOutstanding(ticket), ...paid))
  }

  /**
   * What was open of a ticket just before its refund of this moment: on its buyer's account as it was then. What he paid later
   * was for something else.
   */
  private outstandingAt(ticket: AirTicket, at: number): number {
    if (!this.records.parties.get(ticket.soldTo)) return Math.max(0, buyerOwes(beforeRefund(ticket, at)))
    const records = this.recordsOf(ticket.soldTo)
    const until = { start: 0, end: at }
    const account = buildAccount({
      ...records,
      sold: entriesIn(records.sold, until).map((one) => beforeRefund(one, at)),
      bought: entriesIn(records.bought, until).map((one) => beforeRefund(one, at)),
      itemsSold: entriesIn(records.itemsSold, until),
      itemsBought: entriesIn(records.itemsBought, until),
      payments: entriesIn(records.payments, until),
    })
    return account.outstanding.get(ticket.uid) ?? 0
  }

  /** What is still open of an item, on its buyer's account or on its supplier's. */
  itemOutstanding({ uid, soldTo, supplier }: ItemBuy, isSale: boolean): number {
    const { open } = isSale ? this.wholeAccountOf(soldTo).receivable : this.wholeAccountOf(supplier).payable
    return open.find(({ kind, id }) => kind === 'buy' && id === uid)?.left ?? 0
  }

  /** What the supplier of an item has got for it, with it or in "Payments". */
  itemPaid(item: ItemBuy): number {
    return roundMoney(item.buy - this.itemOutstanding(item, false))
  }

  ticketPayState(ticket: AirTicket, now = Date.now()): PayState {
    if (isPositive(this.ticketRefundDue(ticket))) return 'refund_due'
    if (!isPositive(this.ticketOutstanding(ticket))) return ticket.status === 'issued' ? 'paid' : ticket.status
    if (dueDate(ticket) < now) return 'overdue'
    return isPositive(this.ticketPaid(ticket)) ? 'partial' : 'credit'
  }

  /** The invoices that a payment went to, the oldest first. */
  allocationsOf({ uid, party, dir }: AgencyPayment) {
    return this.accountOf(party)[dir === 'in' ? 'receivable' : 'payable'].applied.get(uid) ?? []
  }

  /** The tickets on which something is still to be received, the newest first. */
  pendingTickets(): readonly AirTicket[] {
    const { tickets, parties } = this.records
    const ofBuyer = (id: string) =>
      parties.get(id)
        ? [...this.wholeAccountOf(id).outstanding.keys()].map((uid) => tickets.get(uid)!)
        : tickets.where('soldTo', id).filter((ticket) => isPositive(buyerOwes(ticket)))
    this.pending ??= tickets
      .values('soldTo')
      .flatMap(ofBuyer)
      .sort((a, b) => b.date - a.date)
    return this.pending
  }

  /** The tickets that were voided or refunded, fully or in part. */
  refundedTickets(): AirTicket[] {
    const states = [...refundStates, 'reissued'] as const
    return states.flatMap((status) => this.records.tickets.where('status', status)).filter(inRefundState)
  }

  private numberText(series: Series, uid: string, stored: number): string {
    if (stored > 0) return docNumberText(series, stored)
    const { tickets, payments } = this.records
    if (!this.series.has(series))
      this.series.set(series, numbersOfSeries(series, { tickets: () => tickets.rows, payments: () => payments.rows }))
    return docNumberText(series, this.series.get(series)?.get(uid) ?? 0)
  }

  /** A list gives the same array for a party until one of its records changes. */
  private recordsOf(id: string): PartyRecords {
    const { parties, tickets, buys, payments } = this.records
    const party = parties.get(id) ?? deletedParty
    const sold = tickets.where('soldTo', id)
    const bought = tickets.where('supplier', id)
    const itemsSold = id ? buys.where('soldTo', id) : []
    const itemsBought = buys.where('supplier', id)
    // also a supplier may be sold to
    const isBuyer = party.type !== 'supplier' || sold.length + itemsSold.length > 0
    const isSeller = isSupplier(party) || bought.length + itemsBought.length > 0
    return {
      ...{ party, side: isBuyer && isSeller ? '' : isBuyer ? 'agent' : 'sup', opening: party.opening },
      ...{ sold, bought, itemsSold, itemsBought },
      payments: payments.where('party', id),
    }
  }
}

const deletedParty: AgencyParty = { ...blankParty, name: 'Deleted party', uid: '', createdAt: 0, updatedAt: 0 }

const hasSameValues = <T extends object>(values: T, other: T) =>
  (Object.keys(values) as (keyof T)[]).every((key) => values[key] === other[key])

const ledgers = new WeakMap<ShopController, AgencyLedger>()

/** The ledger of the records as they are now: the same object until one of them changes. */
export function ledgerOf(shop: ShopController): AgencyLedger {
  const { docs } = shop
  const records: Records = {
    profile: settingsOf(shop, agencyProfile),
    seesCosts: seesProfit(shop),
    parties: docs.of(parties),
    tickets: docs.of(tickets),
    buys: docs.of(buys),
    payments: docs.of(payments),
    expenses: docs.of(expenses),
  }
  const known = ledgers.get(shop)
  if (known && hasSameValues(records, known.records)) return known
  const ledger = new AgencyLedger(records, known)
  ledgers.set(shop, ledger)
  return ledger
}

/** For a question or a paper that must not be made from half of the records. */
export async function loadedLedger(shop: ShopController): Promise<AgencyLedger> {
  await shop.until(() => ledgerOf(shop).loaded)
  return ledgerOf(shop)
}
