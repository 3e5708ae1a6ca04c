import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, oneOf, type ValuesOf } from '#core/database/field.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { halfPaisa } from '#core/formats/tolerances.ts'
import { type AgencyBooks, agencyRecords, listAgencyRecords, sumIn, sumsIn } from '../../access/record.ts'
import { paymentAccount } from '../../posting/accounts.ts'
import { expectPostings } from '../../posting/expectedPostings.ts'
import type { PlannedLine } from '../../posting/ledgerLine.ts'
import { postings } from '../../posting/postings.ts'
import { postProfit } from '../../posting/profit.ts'

/** By code. */
export const currencyLabels: Record<string, string> = {
  SAR: 'Saudi Riyal (SAR)',
  USD: 'US Dollar (USD)',
  AED: 'UAE Dirham (AED)',
  GBP: 'British Pound (GBP)',
  EUR: 'Euro (EUR)',
}

/** Each by currency. */
const vault = {
  deals: 'jd.vault.deals',
  stock: 'jd.vault.stock',
  bought: 'jd.vault.bought',
  paid: 'jd.vault.paid',
  profit: 'jd.vault.profit',
}

const dealFields = {
  date: looseText(),
  type: oneOf('Sale', 'Buy'),
  currency: looseText(),
  /** units of the currency */
  amount: looseDecimal(),
  /** rupees per unit, like `cost_rate` */
  rate: looseDecimal(),
  total_pkr: looseDecimal(),
  /** of a sale: the average buying rate at that moment */
  cost_rate: looseDecimal(),
  profit: looseDecimal(),
  customer_name: looseText('Walk-in'),
  phone: looseText(),
  /** a name, not an id */
  supplier: looseText(),
  pay_mode: looseText('Cash'),
  acc: looseText(),
  description: looseText(),
  /** 2 when a sale took its cost out of the vault; an older sale posted its whole price as revenue */
  v: looseInteger(),
}

type DealValues = ValuesOf<typeof dealFields>

export const currencyDeals = agencyRecords('jd_log', 'fx_', dealFields, {
  post: (deal, post) => {
    const { type, currency, amount, total_pkr, profit, date } = deal
    expectPostings(post, deal.uid, dealLines(deal))
    post(vault.deals, currency, 1)
    post(vault.stock, currency, type === 'Buy' ? amount : -amount)
    post(vault.profit, currency, profit)
    postProfit(post, 'currency', date, profit)
    if (type !== 'Buy') return
    post(vault.bought, currency, amount)
    post(vault.paid, currency, total_pkr)
  },
})

export type CurrencyDeal = DocOf<typeof currencyDeals>

export const dealTypeLabels = { Sale: 'Currency Sale', Buy: 'Currency Purchase' }

/** "1,000 SAR @ 75.5000" */
export const dealSummary = ({ amount, currency, rate }: CurrencyDeal): string =>
  `${amountText(amount)} ${currency} @ ${rate.toFixed(4)}`

interface DealLine extends PlannedLine {
  /** tells the reversals of a sale apart */
  part?: 'cost' | 'profit' | 'loss'
}

const unitsText = ({ amount, currency }: DealValues) => `${amount.toFixed(2)} ${currency}`
export const dealText = (deal: DealValues): string => `${unitsText(deal)} @ ${deal.rate.toFixed(4)}`

export function dealLines(deal: DealValues): DealLine[] {
  const { total_pkr: total, profit, date: dt } = deal
  const [cash, customer] = [paymentAccount(deal), `(${deal.customer_name})`]
  if (deal.type === 'Buy')
    return [{ ...postings.currencyBought(cash, total), desc: `Forex Buy ${dealText(deal)} ${customer}`, dt }]
  const sale = `Forex Sale ${dealText(deal)} ${customer}`
  if (deal.v < 2) return [{ ...postings.currencyProfit(cash, total), desc: sale, dt }]
  const part = profit > 0 ? 'profit' : 'loss'
  const result = profit > 0 ? postings.currencyProfit(cash, profit) : postings.currencyLoss(-profit)
  const lines: DealLine[] = [
    { ...postings.currencySold(cash, total - Math.max(0, profit)), desc: `${sale} — cost`, dt, part: 'cost' },
    { ...result, desc: `Forex Sale ${part} ${unitsText(deal)} ${customer}`, dt, part },
  ]
  return lines.filter(({ amount }) => amount > halfPaisa)
}

export interface ForexPosition {
  currency: string
  stock: number
  /** over every purchase ever made, also those that have been sold */
  averageRate: number
  profit: number
}

export function forexPosition(books: AgencyBooks, currency: string): ForexPosition {
  const sum = (book: string) => sumIn(books, book, currency)
  const averageRate = sum(vault.bought) > 0 ? sum(vault.paid) / sum(vault.bought) : 0
  return { currency, stock: sum(vault.stock), averageRate, profit: sum(vault.profit) }
}

/**
 * What one unit has cost for a sale of this day: who corrects a sale of an earlier month does not change its profit by what was
 * bought since. `position` is that of now.
 */
export function costRateOn(
  books: AgencyBooks,
  { currency, averageRate }: ForexPosition,
  day: string,
  today: string,
): number {
  if (day >= today) return averageRate
  const isEarlier = (deal: CurrencyDeal) => deal.type === 'Buy' && deal.currency === currency && deal.date <= day
  const earlier = listAgencyRecords(books, currencyDeals).filter(isEarlier)
  const amount = sumOf(earlier, (deal) => deal.amount)
  return amount > 0 ? sumOf(earlier, (deal) => deal.total_pkr) / amount : averageRate
}

/** Of every currency that has a deal. */
export const forexPositions = (books: AgencyBooks): ForexPosition[] =>
  [...sumsIn(books, vault.deals).keys()].sort().map((currency) => forexPosition(books, currency))
