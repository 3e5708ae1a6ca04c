export const paymentMethods = [
  { value: 'Cash', label: 'Cash', icon: 'cash_in' },
  { value: 'Card', label: 'Card', icon: 'card' },
  { value: 'Online', label: 'Online', icon: 'phone' },
]

/** 0 for the exact amount, then three round sums that a customer is likely to hand over. */
export function quickCashAmounts(total: number): number[] {
  const whole = Math.ceil(total)
  const amounts = new Set(
    [500, 1000, 5000].map((step) => Math.ceil(whole / step) * step).filter((amount) => amount > whole),
  )
  for (let next = (Math.floor(whole / 1000) + 2) * 1000; amounts.size < 3; next += 1000) amounts.add(next)
  return [0, ...[...amounts].sort((a, b) => a - b)]
}
