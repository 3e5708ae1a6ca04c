import { roundTo3Decimals } from './rounding.ts'

/** A quantity without a needless decimal part, with its unit when one is given: "2", "1.5 kg". */
export function quantityText(quantity: number, unit = ''): string {
  const number = String(roundTo3Decimals(quantity) || 0)
  return unit ? `${number} ${unit}` : number
}
