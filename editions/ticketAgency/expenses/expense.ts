import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseText, strictFlag } from '#core/database/field.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { entryFields, paymentMode, postParties, toldAmount, toldDay } from '../ledger/entries.ts'
import { storedPartyName } from '../ledger/stored.ts'

const expenseFields = {
  ...entryFields,
  category: looseText(),
  desc: looseText(),
  paidFrom: paymentMode(),
  amount: looseDecimal(),
  paid: strictFlag(),
}

/** What the office costs. */
export const expenses = docFamily('zv_log', 'exp_', expenseFields, {
  onRestore: 'keep',
  tag: 'exp',
  load: 'history',
  deletion: 'mark',
  order: newestFirst('date', 'createdAt'),
})

const buyFields = {
  ...entryFields,
  supplier: looseText(),
  /** empty for a cash sale and for own use */
  soldTo: looseText(),
  item: looseText(),
  detail: looseText(),
  ref: looseText(),
  mode: paymentMode(),
  buy: looseDecimal(),
  /** 0 for own use */
  sale: looseDecimal(),
  /** to the supplier, and from the buyer, at once */
  paid: looseDecimal(),
  received: looseDecimal(),
}

/** A car, a hotel room, a visa: bought from a supplier and perhaps sold on. */
export const buys = docFamily('zv_tix', 'buy_', buyFields, {
  onRestore: 'keep',
  tag: 'buy',
  load: 'history',
  deletion: 'mark',
  order: newestFirst('date', 'createdAt'),
  post: (buy, post) => postParties(post, buy.supplier, buy.soldTo),
  tells: ({ sale, received, soldTo, supplier, mode, date }, tx) => ({
    sale: toldAmount(sale),
    received: toldAmount(received),
    buyer: storedPartyName(tx, soldTo),
    supplier: storedPartyName(tx, supplier),
    mode,
    date: toldDay(date),
  }),
  tellsCost: ({ buy, paid }) => ({ buy: toldAmount(buy), paid: toldAmount(paid) }),
})

export type AgencyExpense = DocOf<typeof expenses>
export type ItemBuy = DocOf<typeof buys>

type Typed<Record> = Omit<Record, 'uid' | 'updatedAt' | Exclude<keyof typeof entryFields, 'date'>>
export type ExpenseValues = Typed<AgencyExpense>
export type BuyValues = Typed<ItemBuy>

export const buyProfit = ({ sale, buy }: ItemBuy): number => (sale > 0 ? roundMoney(sale - buy) : 0)

/** Without a buyer the whole sale was taken in cash. */
export const takenWithBuy = ({ soldTo, received, sale }: ItemBuy): number => (soldTo ? received : sale)
