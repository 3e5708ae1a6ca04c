import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { TradeReturn } from '#editions/shopTemplate/returns/return.ts'

/** Why goods came back. Only goods that go to a supplier can be a `claim`. */
export const returnReasons = new Map([
  ['wapsi', 'Wapsi / zaroorat nahi'],
  ['warranty', 'Warranty / kharab nikla'],
  ['galat', 'Galat part / fit nahi aaya'],
  ['claim', 'Company claim'],
])

export const returnReasonLabel = (reason: string): string => returnReasons.get(reason) ?? reason

/** By the stored `status`. */
export const claimStatuses = ['Pending', 'Mil gaya', 'Reject'] as const

export const claimStatusLabel = (status: number): string => claimStatuses[status] ?? claimStatuses[0]

/** A claim that the supplier has neither met nor refused. */
export const isPendingClaim = ({ kind, status }: TradeReturn): boolean => kind === 'sup' && status !== 1 && status !== 2

/** How much is left of a warranty of so many months of 30 days; nothing for a part without one. */
export function warrantyNote(months: number, soldAt: number, now = Date.now()): string {
  if (months <= 0) return ''
  const days = Math.trunc(months * 30 - (now - soldAt) / dayLength)
  return days >= 0 ? `warranty ${Math.ceil(days / 30)} mahine baqi` : 'warranty khatam'
}
