import { rateDoubts } from '#editions/shared/doubts/rates.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'

/** A price is less than half the cost, where most often a digit is missing. */
export const priceDoubts = (name: string, sale: number, cost: number): Doubt[] =>
  rateDoubts([{ name, total: sale, cost, isTyped: true }], true, 'Selling price theek karein')
