import { roundTo3Decimals } from './rounding.ts'

const formats = new Map<number, Intl.NumberFormat>()

/** A number with commas between the thousands, rounded half away from zero: 1234.5 with no decimals is "1,235". */
export function amountText(value: number, decimals = 0): string {
  let format = formats.get(decimals)
  if (!format) {
    // 'negative' keeps a rounded -0.4 from reading "-0"
    format = new Intl.NumberFormat('en-US', {
      minimumFractionDigits: decimals,
      maximumFractionDigits: decimals,
      signDisplay: 'negative',
    })
    formats.set(decimals, format)
  }
  return format.format(Number.isFinite(value) ? value : 0)
}

/** A quantity without a needless decimal part, with its unit when one is given: "2", "1.5 kg". */
export function quantityText(quantity: number, unit = ''): string {
  const number = String(roundTo3Decimals(quantity) || 0)
  return unit ? `${number} ${unit}` : number
}
