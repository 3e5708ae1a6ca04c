import type { DateRange } from '#core/formats/dates.ts'
import { discountShares } from '#core/sales/returns/soldBill.ts'
import { additionsOf, type Sale, type SaleItem } from '#core/sales/sale.ts'
import { saleExtras, saleExtrasUid } from '#core/sales/saleExtras.ts'
import { countIn } from '#core/sales/saleQueries.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Work } from './useFigures.ts'

const rowsPerStep = 2_000

export function* visitAll<Row>(rows: readonly Row[], visit: (row: Row) => void): Work<void> {
  for (let from = 0; from < rows.length; from += rowsPerStep) {
    const to = Math.min(rows.length, from + rowsPerStep)
    for (let index = from; index < to; index++) visit(rows[index])
    yield
  }
}

/** Visits every line that a period sold (`count` is 1) or took back (-1), in the order they were stored. */
export function visitSoldLines(
  { sales, saleItems }: ShopController,
  period: DateRange,
  visit: (line: SaleItem, sale: Sale, count: 1 | -1) => void,
): Work<void> {
  let sale: Sale | undefined
  let count: -1 | 0 | 1 = 0
  return visitAll(saleItems.rows, (line) => {
    // the lines of a bill follow each other
    if (sale?.id !== line.saleId) {
      sale = sales.get(line.saleId)
      count = sale ? countIn(period, sale) : 0
    }
    if (sale && count !== 0) visit(line, sale, count)
  })
}

/** What a line brings of its bill's total and profit. Charges and tax are in the total, but are no profit. */
export function shareOfBill(shop: ShopController, sale: Sale, line: SaleItem): { sale: number; profit: number } {
  const part = sale.totalAmount > 0 ? line.totalPrice / sale.totalAmount : 0
  const afterDiscount = line.totalPrice - discountOf(shop, sale, line, part)
  return {
    sale: afterDiscount + part * additionsOf(sale),
    profit: afterDiscount - line.purchasePrice * line.quantity,
  }
}

/** An offer is on its own goods; any other discount is on all of them alike. */
function discountOf(shop: ShopController, sale: Sale, line: SaleItem, part: number): number {
  if (sale.discountAmount === 0) return 0
  const { discountOn = {} } = shop.docs.get(saleExtras, saleExtrasUid(sale.uid)) ?? {}
  if (Object.keys(discountOn).length === 0) return part * sale.discountAmount
  const items = shop.saleItems.where('saleId', sale.id)
  return line.totalPrice * discountShares(sale, items, discountOn)[items.indexOf(line)]
}

/** The group of this key; a new one the first time. */
export function groupOf<Group>(groups: Map<string, Group>, key: string, make: (key: string) => Group): Group {
  let group = groups.get(key)
  if (!group) {
    group = make(key)
    groups.set(key, group)
  }
  return group
}
