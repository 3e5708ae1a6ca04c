import { useCostVisible } from '../../access/Profit.tsx'
import type { ActivityEntry } from '../../posting/activity.ts'

/** An entry's detail as the user at work may read it. That of a stock buy ends with its cost. */
export function useActivityDetail(): (entry: ActivityEntry) => string {
  const showsCost = useCostVisible()
  return ({ action, detail }) => (showsCost || action !== 'inv_buy' ? detail : detail.replace(/ = [^=]*$/, ''))
}
