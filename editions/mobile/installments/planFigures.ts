import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue, showsAsZero } from '#core/formats/tolerances.ts'
import type { InstallmentPlan } from '#core/khata/installmentPlan.ts'
import { memoize } from '#core/shop/memoize.ts'
import type { ShopController } from '#core/shop/ShopController.ts'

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
  const paid = sumOf(payments, ({ amount }) => amount)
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

const figuresOf = memoize((plan: InstallmentPlan) => planFigures(plan))

/** A plan as it stands now. One whose bill came back has ended, and nothing of it is owed. */
export function planState(shop: ShopController, plan: InstallmentPlan) {
  const figures = figuresOf(plan)
  const isReturned = plan.saleUid !== '' && shop.sales.byUid(plan.saleUid)?.isReturned === true
  const isRunning = !isReturned && !showsAsZero(figures.remaining)
  const isLate = isRunning && figures.next !== undefined && figures.next.at < Date.now()
  return { ...figures, plan, remaining: isReturned ? 0 : figures.remaining, isReturned, isRunning, isLate }
}

export type PlanState = ReturnType<typeof planState>
