import { roundMoney } from '#core/formats/rounding.ts'
import { isPositive, roundingRest } from '#core/formats/tolerances.ts'
import { ageBuckets, allocate, dayLength } from '#editions/shared/ledger/ledger.ts'
import type { ItemBuy } from '../expenses/expense.ts'
import type { AgencyParty, Side } from '../parties/party.ts'
import type { AgencyPayment, Direction } from '../payments/payment.ts'
import { type AirTicket, buyerOwes, netCost, refundMoment, refundsOf } from '../tickets/ticket.ts'
import { midnight, roundedSum } from './entries.ts'

/** All that names a party, each list with the newest first. */
export interface PartyRecords {
  party: AgencyParty
  /** what the party does: it buys from the agency, sells to it, or both */
  side: Side
  /** above 0 the party owes the agency */
  opening: number
  /** tickets sold to the party, and bought from it */
  sold: readonly AirTicket[]
  bought: readonly AirTicket[]
  itemsSold: readonly ItemBuy[]
  itemsBought: readonly ItemBuy[]
  payments: readonly AgencyPayment[]
}

interface Invoice {
  /** the id of its ticket or buy, or "open" */
  id: string
  kind: 'open' | 'tix' | 'refund' | 'buy'
  label: string
  pax: string
  date: number
  /** from when on payments can be for it, where that is before its date */
  since?: number
  due: number
  /** net of refunds and of the money taken with it */
  amount: number
}

/** An amount that one side has to settle, with what the payments have left of it. */
export type PendingInvoice = Invoice & { paid: number; left: number }

/** What the party owes the agency, or the agency the party. */
export interface AccountSide {
  /** those with something left, the oldest first */
  open: readonly PendingInvoice[]
  /** the same with each one's age, where `open` shows them as one */
  aged?: readonly PendingInvoice[]
  total: number
  /** paid beyond all invoices */
  advance: number
  /** by payment id, in the order in which the payments were applied */
  applied: Map<string, { due: Invoice; amount: number }[]>
}

export interface PartyAccount extends PartyRecords {
  receivable: AccountSide
  payable: AccountSide
  /** by ticket id: what the buyer still owes, and what he is still to get back */
  outstanding: Map<string, number>
  refundDue: Map<string, number>
  /** above 0 the party owes the agency */
  balances: Record<Side, number>
  /** of who buys and sells: each side as an account of its own */
  sides?: Record<Exclude<Side, ''>, PartyAccount>
  /** the date of the newest entry */
  lastActivity: number
}

/** What a payment in this direction settles, and what was paid in advance the other way: that goes back with it. */
export function settledBy({ receivable, payable }: PartyAccount, direction: Direction) {
  const [side, other] = direction === 'in' ? [receivable, payable] : [payable, receivable]
  return { open: side.open, goesBack: other.advance }
}

export function buildAccount(records: PartyRecords): PartyAccount {
  const { receivable, payable, wentBack } = settle(records)
  const leftOf = ({ open }: AccountSide, kind: Invoice['kind']) =>
    new Map(open.filter((invoice) => invoice.kind === kind).map(({ id, left }) => [id, left]))
  const { sold, bought, itemsSold, itemsBought, payments } = records
  const account = {
    ...records,
    receivable,
    payable,
    outstanding: leftOf(receivable, 'tix'),
    refundDue: leftOf(payable, 'refund'),
    balances: balancesOf(records),
    lastActivity: Math.max(...[sold, bought, itemsSold, itemsBought, payments].map(([newest]) => newest?.date ?? 0)),
  }
  if (records.side) return account
  const sides = sidesOf(account, wentBack)
  const { agent, sup } = sides
  return { ...account, sides, balances: { ...account.balances, agent: agent.balances[''], sup: sup.balances[''] } }
}

/** A payment stands on the side whose invoices it paid or whose advance it gave back; a refund is one of the other side. */
function sidesOf(account: PartyAccount, wentBack: Map<string, number>): Record<'agent' | 'sup', PartyAccount> {
  const { opening, sold, bought, itemsSold, itemsBought, payments, receivable, payable } = account
  const isRefund = ({ kind }: Invoice) => kind === 'refund'
  const across = ({ uid, dir }: AgencyPayment) => {
    const parts = (dir === 'in' ? receivable : payable).applied.get(uid) ?? []
    return (wentBack.get(uid) ?? 0) + roundedSum(parts, ({ due, amount }) => (isRefund(due) ? amount : 0))
  }
  const sideWith = (direction: Direction, own: Omit<PartyRecords, 'party' | 'payments'>): PartyAccount => {
    const paid = payments
      .map((one) => ({ ...one, amount: roundMoney(one.dir === direction ? one.amount - across(one) : across(one)) }))
      .filter(({ amount }) => isPositive(amount))
    const part = (side: AccountSide, isOwn: boolean) => {
      const open = side.open.filter((invoice) => isRefund(invoice) !== isOwn)
      return { ...side, open, total: roundedSum(open, ({ left }) => left), advance: isOwn ? side.advance : 0 }
    }
    const side = { ...account, ...own, payments: paid }
    return {
      ...side,
      receivable: part(receivable, direction === 'in'),
      payable: part(payable, direction === 'out'),
      balances: balancesOf(side),
    }
  }
  return {
    agent: sideWith('in', {
      ...{ side: 'agent', opening: Math.max(0, opening) },
      ...{ sold, itemsSold, bought: [], itemsBought: [] },
    }),
    sup: sideWith('out', {
      ...{ side: 'sup', opening: Math.min(0, opening) },
      ...{ sold: [], itemsSold: [], bought, itemsBought },
    }),
  }
}

const daysAfter = (date: number, days: number) => midnight(date) + Math.max(0, days) * dayLength

/** A ticket's due date in the accounts: credit days count from the start of its day. */
export const invoiceDue = ({ due, payType, date, terms }: AirTicket): number =>
  due > 0 ? due : payType === 'credit' ? daysAfter(date, terms) : date

function invoicesOf({ party, opening, sold, bought, itemsSold, itemsBought }: Omit<PartyRecords, 'side' | 'payments'>) {
  const receivable: Invoice[] = []
  const payable: Invoice[] = []
  const add = (side: Invoice[], invoice: Invoice) => isPositive(invoice.amount) && side.push(invoice)

  const { createdAt } = party
  const previous = {
    id: 'open',
    kind: 'open',
    label: 'Opening balance',
    pax: '',
    date: createdAt,
    since: 0,
    due: createdAt,
  } as const
  add(opening > 0 ? receivable : payable, { ...previous, amount: Math.abs(opening) })

  const addTicket = (ticket: AirTicket, amount: number, due: number, owed: Invoice[], owedBack: Invoice[]) => {
    const { uid: id, pnr, pax, date } = ticket
    if (amount >= 0) return add(owed, { id, kind: 'tix', label: pnr, pax, date, due, amount })
    const at = refundMoment(ticket)
    const refund = { id, kind: 'refund', label: `${pnr} refund`, pax, date: at, since: date, due: at } as const
    return add(owedBack, { ...refund, amount: -amount })
  }
  for (const ticket of sold.toReversed()) addTicket(ticket, buyerOwes(ticket), invoiceDue(ticket), receivable, payable)
  for (const ticket of bought.toReversed())
    addTicket(ticket, netCost(ticket), daysAfter(ticket.date, party.terms), payable, receivable)

  const addItem = (side: Invoice[], { uid: id, ref, item, date }: ItemBuy, amount: number) =>
    add(side, {
      id,
      kind: 'buy',
      label: `${ref} ${item}`.trim(),
      pax: '',
      date,
      due: daysAfter(date, party.terms),
      amount,
    })
  for (const buy of itemsBought.toReversed()) addItem(payable, buy, roundMoney(buy.buy - buy.paid))
  for (const buy of itemsSold.toReversed()) addItem(receivable, buy, roundMoney(buy.sale - buy.received))

  for (const side of [receivable, payable]) side.sort((a, b) => a.date - b.date)
  return { receivable, payable }
}

/** Payments go to the oldest invoice first, whatever their own dates: that is how an advance reaches the next ticket. */
export const allocateFifo = <D extends Invoice>(
  invoices: readonly D[],
  credits: readonly { id: string; amount: number }[],
) => allocate(invoices, credits, { tolerance: roundingRest, round: roundMoney })

/**
 * Sets payments off against the invoices of their direction. What a payment has beyond them gives back money of the other
 * direction, the newest first: any, where the party only buys or only sells; else what was paid in advance.
 */
function settle({ side, payments, ...records }: PartyRecords) {
  const { receivable, payable } = invoicesOf(records)
  const credits: Record<Direction, { id: string; amount: number }[]> = { in: [], out: [] }
  const ahead = { in: 0, out: 0 }
  const wentBack = new Map<string, number>()
  const dues = (dir: Direction, invoices: readonly Invoice[]) =>
    invoices.map(({ date, since = date, amount }) => ({ uid: '', dir, date: since, amount: -amount }))
  const entries = [
    ...(side === 'agent' ? [] : dues('in', receivable)),
    ...(side === 'sup' ? [] : dues('out', payable)),
    ...payments.toReversed().map((payment) => ({ ...payment, date: paidAt(payment) })),
  ]
  for (const { uid, dir, amount } of entries.sort((a, b) => a.date - b.date)) {
    ahead[dir] += amount
    if (!uid) continue
    const back = Math.max(0, roundMoney(Math.min(amount, ahead.in, ahead.out)))
    ahead.in -= back
    ahead.out -= back
    const others = credits[dir === 'in' ? 'out' : 'in']
    for (let at = others.length - 1, rest = back; at >= 0 && isPositive(rest); at--) {
      const taken = Math.min(rest, others[at].amount)
      others[at].amount = roundMoney(others[at].amount - taken)
      rest -= taken
    }
    credits[dir].push({ id: uid, amount: roundMoney(amount - back) })
    wentBack.set(uid, back)
  }
  const applied = (invoices: readonly Invoice[], direction: Direction): AccountSide => {
    const { dues, applied, advance } = allocateFifo(invoices, credits[direction])
    const open = dues.filter(({ left }) => isPositive(left))
    return { open, total: roundedSum(open, ({ left }) => left), advance, applied }
  }
  return { receivable: applied(receivable, 'in'), payable: applied(payable, 'out'), wentBack }
}

/** A payment that was dated back has no hour of its own: it comes after all else of its day. */
const paidAt = ({ date, createdAt }: AgencyPayment): number =>
  createdAt > date ? Math.min(createdAt, midnight(date) + dayLength - 1) : date

/** Purchases that are shown as one stand on no day of their own: an account with them is only shown whole. */
export const hasDays = ({ payable }: PartyAccount): boolean => !payable.aged

export const overdueOf = ({ open, aged = open }: AccountSide, now: number): number =>
  roundedSum(aged, ({ due, left }) => (due < now ? left : 0))

/** Of both what is to be received and to be paid. */
export const allOverdueOf = ({ receivable, payable }: PartyAccount, now: number): number =>
  roundMoney(overdueOf(receivable, now) + overdueOf(payable, now))

export const agingLabels = ['0-30', '31-60', '61-90', '90+']

/** What is open, by the days since each invoice's date. */
export const agingBuckets = ({ open, aged = open }: AccountSide, now: number): number[] =>
  ageBuckets(aged, now, [30, 60, 90], (date) => Math.round((midnight(now) - midnight(date)) / dayLength)).map(
    roundMoney,
  )

/** What a movement of an account is, with the record that it comes from. */
export type Source =
  | { kind: 'open'; record: AgencyParty }
  | { kind: 'tix_sale' | 'tix_rcv' | 'tix_ref' | 'tix_refpaid' | 'tix_buy' | 'tix_supref'; record: AirTicket }
  | { kind: 'buy' | 'buy_paid' | 'buy_sale' | 'buy_rcv'; record: ItemBuy }
  | { kind: 'pay_in' | 'pay_out'; record: AgencyPayment }

export type RowKind = Source['kind']

/** Visits every movement of an account. An amount above 0 is a debit: the party owes that much more. */
export function eachMovement(
  { party, opening, sold, bought, itemsSold, itemsBought, payments }: PartyRecords,
  visit: (kind: RowKind, record: Source['record'], amount: number) => void,
): void {
  const ifAny = (kind: RowKind, record: Source['record'], amount: number) =>
    isPositive(Math.abs(amount)) && visit(kind, record, amount)
  ifAny('open', party, opening)
  for (const ticket of sold.toReversed()) {
    visit('tix_sale', ticket, ticket.sell)
    ifAny('tix_rcv', ticket, -ticket.received)
    for (const refund of refundsOf(ticket)) {
      ifAny('tix_ref', refund, -refund.rfCust)
      ifAny('tix_refpaid', refund, refund.rfPaid)
    }
  }
  for (const ticket of bought.toReversed()) {
    visit('tix_buy', ticket, -ticket.cost)
    for (const refund of refundsOf(ticket)) ifAny('tix_supref', refund, refund.rfSup)
  }
  for (const buy of itemsBought.toReversed()) {
    visit('buy', buy, -buy.buy)
    ifAny('buy_paid', buy, buy.paid)
  }
  for (const buy of itemsSold.toReversed()) {
    visit('buy_sale', buy, buy.sale)
    ifAny('buy_rcv', buy, -buy.received)
  }
  for (const payment of payments.toReversed())
    payment.dir === 'in' ? visit('pay_in', payment, -payment.amount) : visit('pay_out', payment, payment.amount)
}

function balancesOf(records: PartyRecords): Record<Side, number> {
  let sum = 0
  eachMovement(records, (_kind, _record, amount) => {
    sum += amount
  })
  const balance = roundMoney(sum)
  return { agent: balance, sup: balance, '': balance }
}
