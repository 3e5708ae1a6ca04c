/*
 * Puts the theme's currency before the price label of an order line; a rate takes the same path
 * with its `rate` as the price.
 */
import { currentTheme } from '#kit/theme/currentTheme.ts'
import type { PrintOrderLine } from '../orders/orderLine.ts'
import { type PrintRate, priceLabel } from './rate.ts'

/** "Rs 65 / sq ft" */
export const lineRateText = (line: Pick<PrintOrderLine, 'unit' | 'pack' | 'price'>): string =>
  currentTheme().currency + priceLabel(line, line.price)

export const rateText = (rate: PrintRate): string => lineRateText({ ...rate, price: rate.rate })
