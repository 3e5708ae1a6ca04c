import { roundMoney } from '#core/formats/rounding.ts'
import { isPositive, roundingRest } from '#core/formats/tolerances.ts'
import { ageBuckets, allocate, dayLength } from '#editions/shared/ledger/ledger.ts'
import type { ItemBuy } from '../expenses/expense.ts'
import type { AgencyParty, Side } from '../parties/party.ts'
import type { AgencyPayment, Direction } from '../payments/payment.ts'
import { type AirTicket, refundMoment, refundsOf } from '../tickets/ticket.ts'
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
  kind: 'open' | 'tix' | 'refund' | 'buy' | 'back'
  label: string
  pax: string
  date: number
  due: number
  /** net of refunds and of the money taken with it */
  amount: number
  /** from when on it may have been paid, where that is before its date */
  since?: number
  /** how it came to its amount, where that was not at once on its date */
  changes?: readonly Change[]
}

interface Change {
  at: number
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
  /** by payment id, in the order in which the payments were applied: what each paid, and last what it gave back */
  applied: Map<string, { due: Invoice; amount: number }[]>
}

export interface PartyAccount extends PartyRecords {
  receivable: AccountSide
  payable: AccountSide
  /** by ticket id: what the buyer still owes, and what he is still to get back */
  outstanding: Map<string, number>
  refundDue: Map<string, number>
  /** above 0 the party owes the agency */
  balance: number
  /** the date of the newest entry */
  lastActivity: number
}

/** What a payment in this direction settles, and what was paid in advance the other way: that goes back with it. */
export function settledBy({ receivable, payable }: PartyAccount, direction: Direction) {
  const [side, other] = direction === 'in' ? [receivable, payable] : [payable, receivable]
  return { open: side.open, goesBack: other.advance }
}

/**
 * A payment goes to the oldest invoices of its direction. What it has beyond them gives back what was paid in advance in the
 * other direction, and the rest is an advance itself.
 */
export function buildAccount(records: PartyRecords, known?: Credits): PartyAccount {
  const invoices = invoicesOf(records)
  const credits = known ?? creditsOf(records, invoices)
  const receivable = settle(invoices.receivable, credits.in)
  const payable = settle(invoices.payable, credits.out)
  const leftOf = ({ open }: AccountSide, kind: Invoice['kind']) => {
    const sums = new Map<string, number>()
    for (const one of open) if (one.kind === kind) sums.set(one.id, roundMoney((sums.get(one.id) ?? 0) + one.left))
    return sums
  }
  const { sold, bought, itemsSold, itemsBought, payments } = records
  return {
    ...records,
    receivable,
    payable,
    outstanding: leftOf(receivable, 'tix'),
    refundDue: leftOf(payable, 'refund'),
    balance: balanceOf(records),
    lastActivity: Math.max(...[sold, bought, itemsSold, itemsBought, payments].map(([newest]) => newest?.date ?? 0)),
  }
}

const daysAfter = (date: number, days: number) => midnight(date) + Math.max(0, days) * dayLength

/** A ticket's due date in the accounts: credit days count from the start of its day. */
export const invoiceDue = ({ due, payType, date, terms }: AirTicket): number =>
  due > 0 ? due : payType === 'credit' ? daysAfter(date, terms) : date

function invoicesOf({ party, opening, sold, bought, itemsSold, itemsBought }: PartyRecords) {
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
    due: createdAt,
  } as const
  const amount = Math.abs(opening)
  add(opening > 0 ? receivable : payable, { ...previous, amount, changes: [{ at: 0, amount }] })

  /** A refund first lowers what is open of its ticket. The rest of it is owed back, as an invoice of its own. */
  const addTicket = (
    { uid: id, pnr, pax, date }: AirTicket,
    due: number,
    movements: readonly Change[],
    [owed, owedBack]: [Invoice[], Invoice[]],
  ) => {
    const changes: Change[] = []
    let amount = 0
    for (const { at, amount: more } of movements) {
      const left = roundMoney(amount + more)
      changes.push({ at, amount: Math.max(more, -amount) })
      amount = Math.max(0, left)
      add(owedBack, { id, kind: 'refund', label: `${pnr} refund`, pax, date: at, since: date, due: at, amount: -left })
    }
    // also where nothing is left: it may have been paid before its refund
    owed.push({ id, kind: 'tix', label: pnr, pax, date, due, amount, changes })
  }
  for (const ticket of sold.toReversed()) {
    const sale = { at: ticket.date, amount: ticket.sell - ticket.received }
    const refunds = refundsOf(ticket).map((one) => ({ at: refundMoment(one), amount: one.rfPaid - one.rfCust }))
    addTicket(ticket, invoiceDue(ticket), [sale, ...refunds], [receivable, payable])
  }
  for (const ticket of bought.toReversed()) {
    const purchase = { at: ticket.date, amount: ticket.cost }
    const refunds = refundsOf(ticket).map((one) => ({ at: refundMoment(one), amount: -one.rfSup }))
    addTicket(ticket, daysAfter(ticket.date, party.terms), [purchase, ...refunds], [payable, receivable])
  }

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

function settle(invoices: readonly Invoice[], credits: readonly Credit[]): AccountSide {
  const { dues, applied, advance } = allocateFifo(invoices, credits)
  for (const { id, back: amount } of credits)
    if (amount > 0) applied.get(id)?.push({ due: { ...moneyBack, id, amount }, amount })
  const open = dues.filter(({ left }) => isPositive(left))
  return { open, total: roundedSum(open, ({ left }) => left), advance, applied }
}

/** Stands among the invoices of a payment for what it gave back. */
const moneyBack = { kind: 'back', label: 'Paid back', pax: '', date: 0, due: 0 } as const

/** What a payment has for the invoices of its direction, and what it gave back of the other direction's money. */
interface Credit {
  id: string
  at: number
  amount: number
  back: number
}

type Credits = Record<Direction, Credit[]>

/**
 * Goes through an account in the order of time, to find the money that went back. It counts for no invoice: neither the payment
 * that it had come with, nor the one that gave it back.
 */
export function creditsOf(records: PartyRecords, { receivable, payable } = invoicesOf(records)): Credits {
  const { side, payments } = records
  const credits: Credits = { in: [], out: [] }
  /** by direction: what was paid beyond all that was due by then */
  const ahead = { in: 0, out: 0 }
  const steps = [
    ...duesOf('in', receivable),
    ...duesOf('out', payable),
    ...payments.toReversed().map((payment) => ({ ...payment, at: paidAt(payment) })),
  ]
  // in one moment what is due comes first
  steps.sort((a, b) => a.at - b.at || Math.sign(a.amount) - Math.sign(b.amount))
  for (const { uid, dir, at, amount } of steps) {
    ahead[dir] += amount
    if (uid) credits[dir].push({ id: uid, at, amount, back: 0 })
    // where both sides have paid ahead, the later payment gave back what the other had paid in advance
    let back = Math.min(ahead.in, ahead.out)
    // who only buys gets nothing but his own money: what is for no refund had paid his tickets, and they are open again
    if (side === 'agent' && ahead.out > 0) back = Math.max(back, ahead.out - laterRefunds(payable, at))
    // who only sells pays nothing but what he had got
    if (side === 'sup') back = ahead.in
    const given = giveBack(credits, back)
    ahead.in -= given
    ahead.out -= given
  }
  return credits
}

const duesOf = (dir: Direction, invoices: readonly Invoice[]) =>
  invoices.flatMap(({ date, amount, changes = [{ at: date, amount }] }) =>
    changes.map((change) => ({ uid: '', dir, at: change.at, amount: -change.amount })),
  )

/** Refunds that are entered later, of tickets that were sold by then: they may be paid already. */
const laterRefunds = (payable: readonly Invoice[], at: number) =>
  roundedSum(payable, ({ date, since = date, amount }) => (since <= at && at < date ? amount : 0))

/** Takes an amount off the newest payments of both directions, as far as they have it. The later of two gave it back. */
function giveBack(credits: Credits, amount: number): number {
  let given = 0
  while (isPositive(amount - given)) {
    const [received, paid] = [credits.in, credits.out].map((all) => all.findLast((one) => isPositive(one.amount)))
    if (!received || !paid) break
    const part = roundMoney(Math.min(amount - given, received.amount, paid.amount))
    for (const one of [received, paid]) one.amount = roundMoney(one.amount - part)
    const giver = received.at > paid.at ? received : paid
    giver.back = roundMoney(giver.back + part)
    given += part
  }
  return given
}

/** A payment that was dated back has no hour of its own: it comes after all else of its day. */
const paidAt = ({ date, createdAt }: AgencyPayment): number =>
  createdAt > date ? Math.min(createdAt, midnight(date) + dayLength - 1) : date

/**
 * What somebody who buys and sells does as one of the two, as an account of its own. A refund stands on the side of its ticket,
 * and so does the payment that gives it back.
 */
export function oneSideOf(account: PartyAccount, side: 'agent' | 'sup'): PartyAccount {
  const isBuyer = side === 'agent'
  const { opening, sold, itemsSold, bought, itemsBought, payments, receivable, payable } = account
  const isBack = ({ kind }: Invoice) => kind === 'refund' || kind === 'back'
  const amountHere = ({ uid, dir, amount }: AgencyPayment) => {
    const parts = (dir === 'in' ? receivable : payable).applied.get(uid) ?? []
    const back = roundedSum(parts, (part) => (isBack(part.due) ? part.amount : 0))
    return (dir === 'in') === isBuyer ? roundMoney(amount - back) : back
  }
  const part = (whole: AccountSide, isOwn: boolean): AccountSide => {
    const open = whole.open.filter((invoice) => isBack(invoice) !== isOwn)
    return { ...whole, open, total: roundedSum(open, ({ left }) => left), advance: isOwn ? whole.advance : 0 }
  }
  const records = {
    ...account,
    side,
    opening: isBuyer ? Math.max(0, opening) : Math.min(0, opening),
    ...(isBuyer ? { sold, itemsSold, bought: [], itemsBought: [] } : { sold: [], itemsSold: [], bought, itemsBought }),
    payments: payments
      .map((payment) => ({ ...payment, amount: amountHere(payment) }))
      .filter(({ amount }) => isPositive(amount)),
  }
  return {
    ...records,
    receivable: part(receivable, isBuyer),
    payable: part(payable, !isBuyer),
    balance: balanceOf(records),
  }
}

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

function balanceOf(records: PartyRecords): number {
  let balance = 0
  eachMovement(records, (_kind, _record, amount) => {
    balance += amount
  })
  return roundMoney(balance)
}
