import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import { isDue, showsAsZero } from '../formats/tolerances.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { type InstallmentPlan, installmentPlans } from './installmentPlan.ts'
import type { Customer } from './party.ts'
import { customerPayments } from './partyPayment.ts'

type Terms = Pick<InstallmentPlan, 'total' | 'down' | 'months' | 'startAt' | 'payments'>

/** Rounded up to the rupee, so the last month is a little less. */
export const monthlyAmount = (financed: number, months: number): number =>
  months > 0 ? Math.ceil(financed / months) : financed

/** A day that the month lacks runs over into the next one. */
function dueAt(startAt: number, month: number): number {
  const date = new Date(startAt)
  return date.setMonth(date.getMonth() + month + 1)
}

/** What is paid of a plan, laid over its months in order. */
export function planFigures({ total, down, months, startAt, payments }: Terms) {
  const financed = Math.max(0, total - down)
  const paid = roundMoney(sumOf(payments, ({ amount }) => amount))
  const monthly = monthlyAmount(financed, months)
  const shareOf = (amount: number, month: number) => Math.min(Math.max(amount - month * monthly, 0), monthly)
  const schedule = Array.from({ length: Math.min(Math.max(months, 0), 600) }, (_, month) => {
    const [due, received] = [shareOf(financed, month), shareOf(paid, month)]
    return { at: dueAt(startAt, month), due, received, isCovered: !isDue(due - received) }
  })
  return {
    paid,
    monthly,
    schedule,
    remaining: Math.max(0, roundMoney(financed - paid)),
    paidCount: schedule.filter((month) => month.isCovered).length,
    /** the first month that is not covered */
    next: schedule.find((month) => !month.isCovered),
  }
}

/** A plan as it stands now. One whose bill came back has ended, and nothing of it is owed. */
function stateOf(
  stored: InstallmentPlan,
  customer: Customer | undefined,
  inKhata: InstallmentPlan['payments'],
  owed: number,
  isReturned: boolean,
) {
  const { name, phone } = customer ?? {}
  const plan = { ...stored, customerName: name ?? stored.customerName, phone: phone || stored.phone }
  const payments = [...plan.payments, ...inKhata].sort((a, b) => a.at - b.at)
  const noted = planFigures({ ...plan, payments })
  // What he had in advance pays for his plan, too: he cannot owe more on it than he owes at all.
  const unnoted = { at: plan.startAt, amount: Math.max(0, noted.remaining - owed), note: '' }
  const figures = unnoted.amount > 0 ? planFigures({ ...plan, payments: [...payments, unnoted] }) : noted
  const isRunning = !isReturned && !showsAsZero(figures.remaining)
  const isLate = isRunning && figures.next !== undefined && figures.next.at < Date.now()
  return {
    ...figures,
    plan,
    payments,
    remaining: isReturned ? 0 : figures.remaining,
    isReturned,
    isRunning,
    isLate,
  }
}

export type PlanState = ReturnType<typeof stateOf>

export type PlanStates = ReadonlyMap<string, PlanState>

let latest: { sources: unknown[]; states: PlanStates } | undefined
const none: PlanStates = new Map()

/** All plans as they stand now. Together they leave open no more than their customer owes, the newest plan most. */
export function planStates(shop: ShopController): PlanStates {
  const [plans, payments] = [shop.docs.of(installmentPlans), shop.docs.of(customerPayments)]
  if (plans.rows.length === 0) return none
  const sources = [plans, payments, shop.sales, shop.customers]
  if (latest?.sources.every((source, at) => source === sources[at])) return latest.states
  const shares = payments.rows.flatMap(({ at, note, plans }) =>
    plans.map(({ uid, amount }) => ({ uid, payment: { at, amount, note } })),
  )
  const inKhata = Map.groupBy(shares, ({ uid }) => uid)
  const owed = new Map<string, number>()
  const states = new Map<string, PlanState>()
  for (const plan of plans.rows) {
    const sale = plan.saleUid ? shop.sales.byUid(plan.saleUid) : undefined
    const customer = sale?.customerUid ? shop.customers.byUid(sale.customerUid) : undefined
    const own = (inKhata.get(plan.uid) ?? []).map(({ payment }) => payment)
    const left = customer ? (owed.get(customer.uid) ?? Math.max(customer.balanceToGet, 0)) : Number.POSITIVE_INFINITY
    const state = stateOf(plan, customer, own, left, sale?.isReturned === true)
    if (customer) owed.set(customer.uid, roundMoney(left - state.remaining))
    states.set(plan.uid, state)
  }
  latest = { sources, states }
  return states
}

/** One plan of them. */
export const planState = (shop: ShopController, { uid }: Pick<InstallmentPlan, 'uid'>): PlanState =>
  planStates(shop).get(uid)!
