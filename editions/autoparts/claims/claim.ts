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
