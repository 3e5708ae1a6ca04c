/** Quantities carry at most three decimals; half away from zero, decided on the number's decimal text. */
export function roundTo3Decimals(value: number): number {
  if (!Number.isFinite(value)) return 0
  if (Number.isInteger(value)) return value
  const digits = String(Math.abs(value))
  if (digits.includes('e')) return Number(value.toFixed(3)) || 0
  const point = digits.indexOf('.')
  if (point < 0 || digits.length - point - 1 <= 3) return value
  const kept = BigInt(digits.slice(0, point) + digits.slice(point + 1, point + 4))
  const rounded = String(kept + (digits[point + 4] >= '5' ? 1n : 0n)).padStart(4, '0')
  const result = Number(`${rounded.slice(0, -3)}.${rounded.slice(-3)}`)
  return value < 0 ? -result || 0 : result
}

/** Money to the paisa, half away from zero. */
export function roundMoney(value: number): number {
  if (!Number.isFinite(value)) return 0
  // Most amounts are whole rupees, and the way over a text is slow.
  if (Number.isInteger(value)) return value || 0
  // Numbers this large are too coarse to hold paisa.
  if (Math.abs(value) >= 1e15) return value
  const paisa = Math.round(Number(`${Math.abs(value).toFixed(6)}e2`)) / 100
  return value < 0 ? -paisa || 0 : paisa
}

/** Money to the whole rupee, half away from zero. 100.5 that came out as 100.49999999999999 still gives 101. */
export function roundRupees(value: number): number {
  if (!Number.isFinite(value)) return 0
  return Math.sign(value) * Math.round(Math.round(Math.abs(value) * 1e6) / 1e6) || 0
}
