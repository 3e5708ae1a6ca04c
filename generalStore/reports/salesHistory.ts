import { type DateRange, isWithin } from '#core/formats/dates.ts'
import type { Sale, SaleItem } from '#core/sales/sale.ts'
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

/** Visits every line of the period's bills that were not returned, in the order they were stored. */
export function visitSoldLines(
  { sales, saleItems }: ShopController,
  period: DateRange,
  visit: (line: SaleItem, sale: Sale) => void,
): Work<void> {
  let sale: Sale | undefined
  return visitAll(saleItems.rows, (line) => {
    // the lines of a bill follow each other
    if (sale?.id !== line.saleId) sale = sales.get(line.saleId)
    if (sale && !sale.isReturned && isWithin(period, sale.timestamp)) visit(line, sale)
  })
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
