import type { DocOf } from '../../../../core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, oneOf } from '../../../../core/database/field.ts'
import { amountText } from '../../../../core/formats/numberText.ts'
import { postProfit } from '../ledger/profit.ts'
import { agencyRecords, type Books, sumIn, sumsIn } from '../posting/record.ts'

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

export const currencyDeals = agencyRecords(
  'jd_log',
  'fx_',
  {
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
  },
  {
    post: ({ type, currency, amount, total_pkr, profit, date }, post) => {
      post(vault.deals, currency, 1)
      post(vault.stock, currency, type === 'Buy' ? amount : -amount)
      post(vault.profit, currency, profit)
      postProfit(post, 'currency', date, profit)
      if (type !== 'Buy') return
      post(vault.bought, currency, amount)
      post(vault.paid, currency, total_pkr)
    },
  },
)

export type CurrencyDeal = DocOf<typeof currencyDeals>

export const dealTypeLabels = { Sale: 'Currency Sale', Buy: 'Currency Purchase' }

/** "1,000 SAR @ 75.5000" */
export const dealSummary = ({ amount, currency, rate }: CurrencyDeal): string =>
  `${amountText(amount)} ${currency} @ ${rate.toFixed(4)}`

export interface ForexPosition {
  currency: string
  stock: number
  /** over every purchase ever made, also those that have been sold */
  averageRate: number
  profit: number
}

export function forexPosition(books: Books, currency: string): ForexPosition {
  const sum = (book: string) => sumIn(books, book, currency)
  const averageRate = sum(vault.bought) > 0 ? sum(vault.paid) / sum(vault.bought) : 0
  return { currency, stock: sum(vault.stock), averageRate, profit: sum(vault.profit) }
}

/** Of every currency that has a deal. */
export const forexPositions = (books: Books): ForexPosition[] =>
  [...sumsIn(books, vault.deals).keys()].sort().map((currency) => forexPosition(books, currency))
