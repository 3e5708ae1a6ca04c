import type { DocumentLine } from './lineDocument.ts'

/** For tests: a line that is described by its category. */
export const pricedLine = (cat: string, sell: number, buy: number, sup = ''): DocumentLine => ({
  cat,
  sup,
  buy,
  sell,
  desc: cat,
  detail: '',
  qty: 1,
  rate: '',
})
