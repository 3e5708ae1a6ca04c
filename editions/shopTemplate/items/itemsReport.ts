import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { type Report, type ReportCell, tableOf } from '#kit/data/report.ts'
import { money } from '#kit/formats/money.ts'
import type { TradeStore } from '../BooksStore.ts'
import { godamQty, itemValue, shopFloorQty, stockText, totalQty } from '../stock/stock.ts'
import type { GoodsPages } from './GoodsPages.ts'
import type { StockItem } from './item.ts'

const listedValue = (books: TradeStore, items: readonly StockItem[]) => sumOf(items, (item) => itemValue(books, item))

export const itemsSubtitle = (books: TradeStore, items: readonly StockItem[]): string =>
  dotted(
    `${items.length} ${books.kind.words.items.toLowerCase()}`,
    !books.hidesCost && `maal ${money(listedValue(books, items))}`,
  )

/** The listed items with stock and rates, whatever the switches hide on the screen. Staff get no cost and no value. */
export function itemsReport(
  books: TradeStore,
  { exported }: GoodsPages['list'],
  items: readonly StockItem[],
  title = books.kind.words.goods.list.exportTitle,
): Report {
  const { words } = books.kind
  const showsCost = !books.hidesCost
  const columns = {
    ...exported.texts,
    Godam: stockText(books, godamQty),
    Dukaan: stockText(books, shopFloorQty),
    'Kul stock': stockText(books, totalQty),
    ...(showsCost && { Laagat: ({ cost }: StockItem) => cost }),
    Retail: ({ retail }: StockItem) => retail,
    ...exported.rates,
  } as Record<string, (item: StockItem) => ReportCell>
  const value = listedValue(books, items)
  const table = tableOf(items, [
    ...Object.entries(columns),
    showsCost && ['Maal', (item) => itemValue(books, item), 'sum'],
  ])
  return {
    title,
    subtitle: itemsSubtitle(books, items),
    sections: [{ ...table, total: table.total?.with(0, 'Kul') }],
    summary: [[words.items, `${items.length}`], ...(showsCost ? [['Maal (laagat)', money(value)] as const] : [])],
  }
}
