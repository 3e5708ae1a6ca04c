import { type Doc, newestFirst } from '#core/database/documents/docFamily.ts'
import {
  type Field,
  type Fields,
  listOf,
  looseDecimal,
  looseInteger,
  looseText,
  optional,
  type ValuesOf,
} from '#core/database/field.ts'
import { baseQty, goodsFields, itemsOf } from '../bills/bill.ts'
import { goodsTotal } from '../purchases/purchase.ts'
import { accountsOf, booksFamily, type Prefix } from '../records.ts'
import { stockAt } from '../stock/stockMove.ts'

/** What a return has in every kind. */
export const returnFields = {
  date: looseInteger(),
  /** `cust` for goods that a customer brings back, the kind's `supplierSide` for goods that go back to a supplier */
  kind: looseText('cust'),
  party: looseText(),
  /** the bill that the goods were sold on, if known */
  bill: looseText(),
  /** `cash`, or `khata` when it is set off against the party's balance */
  refund: looseText('cash'),
  note: looseText(),
  createdAt: looseInteger(),
}

export type BooksReturn = Doc<ValuesOf<typeof returnFields>> & { lines: { name: string }[] }

export interface ReturnLine extends ValuesOf<typeof goodsFields> {
  /** what is paid back for one unit */
  rate: number
  /** of one unit on the bill, before discount and GST */
  price?: number
  /** of one base unit, when it was sold */
  cost?: number
}

const returnLines: Field<ReturnLine[]> = listOf({
  ...goodsFields,
  rate: looseDecimal(),
  price: optional(looseDecimal()),
  cost: optional(looseDecimal()),
})

const tradeReturnFields = {
  ...returnFields,
  lines: returnLines,
  loc: looseText('vodevu'),
}

/** Only auto parts notes the reason, and how a claim stands. */
export type TradeReturn = Doc<ValuesOf<typeof tradeReturnFields>> & { reason?: string; status?: number }

export function tradeReturnFamily<Own extends Fields>(prefix: Prefix, own: Own) {
  const { receivable, payable, returned } = accountsOf(prefix)
  return booksFamily(`${prefix}_log`, 'ret_', [tradeReturnFields, own], {
    tag: 'ret',
    order: newestFirst('date'),
    indexes: { item: itemsOf },
    lookups: ['bill'],
    post: (goods, post) => {
      const toSupplier = goods.kind === 'sup'
      for (const line of goods.lines) {
        post(stockAt(prefix, goods.loc), line.item, toSupplier ? -baseQty(line) : baseQty(line))
        if (goods.bill) post(returned, returnedKey(goods.bill, line.item), baseQty(line))
      }
      if (isSetOff(goods) && goods.party) post(toSupplier ? payable : receivable, goods.party, -returnTotal(goods))
    },
  })
}

/** The key in the tally of what came back from a bill. */
export const returnedKey = (bill: string, item: string): string => `${bill}/${item}`

export const returnTotal = (goods: Pick<TradeReturn, 'lines'>): number => goodsTotal(goods)

export const isSetOff = (goods: Pick<BooksReturn, 'refund'>): boolean => goods.refund === 'khata'
