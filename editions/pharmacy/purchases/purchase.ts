import { type DocOf, newestFirst } from '#core/database/documents/docFamily.ts'
import { listWithIds, looseDecimal, looseInteger, looseText, type ValuesOf } from '#core/database/field.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { purchaseFields } from '#editions/shopTemplate/purchases/purchase.ts'
import { accountsOf, booksFamily } from '#editions/shopTemplate/records.ts'
import { packSize } from '../medicines/medicine.ts'
import { postArrival, postPieces, sources } from '../stock/batches.ts'

const lineFields = {
  med: looseText(),
  name: looseText(),
  batch: looseText(),
  exp: looseInteger(),
  unit: looseText('dabba'),
  /** the pieces in one unit */
  factor: packSize,
  qty: looseDecimal(),
  /** units that came free */
  bonus: looseDecimal(),
  /** the trade price of one unit, and the discount on it in percent */
  tpUnit: looseDecimal(),
  disc: looseDecimal(),
  /** the retail price of one piece */
  rate: looseDecimal(),
}

export type PurchaseLine = ValuesOf<typeof lineFields> & { id?: string }
type Lines = { lines: readonly PurchaseLine[] }

/** The tally of how many bills each distributor has. */
export const billCountBook = 'md.purchases'

const fields = { ...purchaseFields, dist: looseText(), lines: listWithIds(lineFields) }

export const purchases = booksFamily('md_log', 'pur_', [fields, {}], {
  tag: 'pur',
  order: newestFirst('date', 'createdAt'),
  indexes: { supplier: ({ dist }) => [dist] },
  postVersion: 4,
  post: (purchase, post) => {
    const { date, dist } = purchase
    for (const line of purchase.lines) {
      const pieces = linePieces(line)
      postPieces(post, line.med, line.batch, line.exp, pieces)
      // The bonus lowers the cost of every piece.
      const cost = pieces > 0 ? lineValue(line) / pieces : 0
      postArrival(post, line.med, [sources.purchase, date, line.batch, line.exp, cost, dist])
    }
    post(accountsOf('md').payable, dist, purchaseTotal(purchase) - purchase.paid)
    post(billCountBook, dist, 1)
  },
})

export type Purchase = DocOf<typeof purchases>

export const lineValue = ({ qty, tpUnit, disc }: PurchaseLine): number => (qty * tpUnit * (100 - disc)) / 100

export const linePieces = ({ qty, bonus, factor }: PurchaseLine): number => Math.round((qty + bonus) * factor)

/** The trade price of a piece after the discount, whatever came free. */
export const tradePrice = ({ tpUnit, factor, disc }: PurchaseLine): number => ((tpUnit / factor) * (100 - disc)) / 100

export const purchaseTotal = ({ lines }: Lines): number => sumOf(lines, lineValue)

export const purchaseBonus = ({ lines }: Lines): number => sumOf(lines, ({ bonus }) => bonus)

export const retailValue = ({ lines }: Lines): number => sumOf(lines, (line) => linePieces(line) * line.rate)

export const purchaseUnpaid = (purchase: Lines & { paid: number }): number =>
  Math.max(purchaseTotal(purchase) - purchase.paid, 0)
