import { type Doc, newestFirst } from '#core/database/documents/docFamily.ts'
import {
  type Field,
  listOf,
  looseDecimal,
  looseInteger,
  looseText,
  optional,
  type ValuesOf,
} from '#core/database/field.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { floatError } from '#core/formats/tolerances.ts'
import { baseQty, goodsFields, itemsOf } from '../bills/bill.ts'
import { whenPositive } from '../items/item.ts'
import { accountsOf, booksFamily, type Prefix } from '../records.ts'
import { stockAt } from '../stock/stockMove.ts'

/** What a supplier's bill has in every kind. */
export const purchaseFields = {
  date: looseInteger(),
  /** the supplier's own number */
  billNo: looseText(),
  paid: looseDecimal(),
  method: looseText('cash'),
  note: looseText(),
  createdAt: looseInteger(),
}

export type BooksPurchase = Doc<ValuesOf<typeof purchaseFields>> & { lines: { name: string }[] }

export interface PurchaseLine extends ValuesOf<typeof goodsFields> {
  id?: string
  /** of one unit */
  rate: number
  /** a new retail rate of the base unit */
  retail?: number
}

const tradePurchaseFields = {
  ...purchaseFields,
  sup: looseText(),
  /** the number of the truck or the bilty */
  truck: looseText(),
  lines: listOf({ id: optional(looseText()), ...goodsFields, rate: looseDecimal(), retail: whenPositive }) as Field<
    PurchaseLine[]
  >,
  /** freight, and the other costs of getting the goods here */
  kiraya: looseDecimal(),
  mazdoori: looseDecimal(),
  loc: looseText('godam'),
}

export type TradePurchase = Doc<ValuesOf<typeof tradePurchaseFields>>

export function tradePurchaseFamily(prefix: Prefix) {
  const { payable } = accountsOf(prefix)
  return booksFamily(`${prefix}_log`, 'pur_', [tradePurchaseFields, {}], {
    tag: 'pur',
    order: newestFirst('date', 'createdAt'),
    indexes: { item: itemsOf, supplier: (purchase) => [purchase.sup] },
    post: (purchase, post) => {
      for (const line of purchase.lines) post(stockAt(prefix, purchase.loc), line.item, baseQty(line))
      // What was paid above the total is an advance.
      if (purchase.sup) post(payable, purchase.sup, purchaseTotal(purchase) - purchase.paid)
    },
  })
}

type Rated = { qty: number; rate: number }
type Costs = Pick<TradePurchase, 'kiraya' | 'mazdoori'> & { lines: readonly Rated[] }

/** The amount of a line of a purchase or a return. */
export const lineValue = ({ qty, rate }: Rated): number => roundRupees(qty * rate)

export const goodsTotal = ({ lines }: Pick<Costs, 'lines'>): number => sumOf(lines, lineValue)

export const purchaseTotal = (purchase: Costs): number => goodsTotal(purchase) + purchase.kiraya + purchase.mazdoori

/** What one base unit of a line has cost, with freight and labour spread over the goods by their value. */
export function landedUnitCost(purchase: Costs, line: Rated & { f: number }): number {
  if (baseQty(line) <= 0) return 0
  const goods = goodsTotal(purchase)
  const share = goods > 0 ? ((purchase.kiraya + purchase.mazdoori) * lineValue(line)) / goods : 0
  return (lineValue(line) + share) / baseQty(line)
}

/** Whether a price differs from all that are known. */
export const isOtherPrice = (price: number, ...known: (number | undefined)[]): boolean =>
  price > 0 && known.every((one) => one === undefined || Math.abs(price - one) > floatError)
