import type { Product } from '../product.ts'

const day = 86_400_000

/** Whole days until a product expires: 0 today, below 0 afterwards; none without a date that can be read. */
export function daysToExpiry({ expiryDate }: Pick<Product, 'expiryDate'>, now = Date.now()): number | undefined {
  const [, year, month, date] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(expiryDate.trim()) ?? []
  if (!year) return undefined
  const today = new Date(now)
  // counted between midnights of the same calendar, so that daylight saving time cannot shift the day
  const expires = Date.UTC(Number(year), Number(month) - 1, Number(date))
  return Math.round((expires - Date.UTC(today.getFullYear(), today.getMonth(), today.getDate())) / day)
}
