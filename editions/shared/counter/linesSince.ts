import { roundTo3Decimals } from '#core/formats/rounding.ts'

interface Line {
  key: number | string
  qty: number
  /** typed for one customer */
  price?: number
}

/** What was scanned while a bill of the lines `stored` was being stored: it is the next customer's. */
export const linesSince = <L extends Line>(stored: readonly L[], now: readonly L[]): L[] =>
  now.flatMap((line) => {
    const before = stored.find(({ key }) => key === line.key)
    const qty = roundTo3Decimals(line.qty - (before?.qty ?? 0))
    return qty > 0 ? [before ? { ...line, qty, price: undefined } : line] : []
  })
