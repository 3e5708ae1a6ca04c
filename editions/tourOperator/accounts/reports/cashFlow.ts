import { memoize } from '#core/database/memoize.ts'
import { isCashOrBank } from '../../posting/accounts.ts'
import type { LedgerLine } from '../../posting/ledgerLine.ts'
import { type DayRange, isInRange } from './dayRange.ts'

export interface Flow {
  inflow: number
  outflow: number
}

/** The ledger's list on the page, which is another object after each change. */
type Lines = { rows: readonly Pick<LedgerLine, 'dt' | 'dr' | 'cr' | 'amount'>[] }

/** Every day with a line, so that another period is added up from days and not from all lines again. */
const flowByDay = memoize(({ rows }: Lines) => {
  const days = new Map<string, Flow>()
  for (const { dt, dr, cr, amount } of rows) {
    const day = dt.slice(0, 10)
    const flow = days.get(day) ?? { inflow: 0, outflow: 0 }
    days.set(day, flow)
    // money that only moves between cash and bank neither comes nor goes
    if (isCashOrBank(dr) !== isCashOrBank(cr)) flow[isCashOrBank(dr) ? 'inflow' : 'outflow'] += amount
  }
  return days
})

/** What came into cash and bank and what left them, by month "yyyy-MM", the oldest first. */
export function monthlyCashFlow(lines: Lines, range: DayRange): Map<string, Flow> {
  const months = new Map<string, Flow>()
  for (const [day, { inflow, outflow }] of [...flowByDay(lines)].sort(([a], [b]) => (a < b ? -1 : 1))) {
    if (day.length < 7 || !isInRange(range, day) || inflow + outflow === 0) continue
    const sum = months.get(day.slice(0, 7)) ?? { inflow: 0, outflow: 0 }
    months.set(day.slice(0, 7), { inflow: sum.inflow + inflow, outflow: sum.outflow + outflow })
  }
  return months
}

export const ledgerYears = (lines: Lines): string[] =>
  [...new Set([...flowByDay(lines).keys()].map((day) => day.slice(0, 4)))].filter((year) => year.length === 4).sort()

/** The part of the inflow that stayed, in percent. */
export const efficiencyOf = ({ inflow, outflow }: Flow): number =>
  inflow > 0 ? ((inflow - outflow) / inflow) * 100 : 0

/** A round top for the chart's axis, with some room over the largest amount. */
export function flowAxisTop(largest: number): number {
  const step = largest >= 1_000_000 ? 1_000_000 : 100_000
  return Math.max(1, Math.ceil((largest * 1.15) / step)) * step
}
