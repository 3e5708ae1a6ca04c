import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { Report, ReportCell } from '#kit/data/report.ts'
import { money } from '#kit/formats/money.ts'
import type { TradeStore } from '../BooksStore.ts'
import { godamQty, itemValue, shopFloorQty, totalQty } from '../stock/stock.ts'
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
  const stock = (of: typeof totalQty) => (item: StockItem) => quantityText(of(books, item.uid), item.base)
  const texts = { ...exported.texts, Godam: stock(godamQty), Dukaan: stock(shopFloorQty), 'Kul stock': stock(totalQty) }
  const rates = {
    ...(showsCost && { Laagat: (item: StockItem) => item.cost }),
    Retail: (item: StockItem) => item.retail,
    ...exported.rates,
  }
  const columns = {
    ...texts,
    ...rates,
    ...(showsCost && { Maal: (item: StockItem) => itemValue(books, item) }),
  } as Record<string, (item: StockItem) => ReportCell>
  const headers = Object.keys(columns)
  const cells = Object.values(columns)
  const value = listedValue(books, items)
  const table = {
    headers,
    rows: items.map((item) => cells.map((cell) => cell(item))),
    amounts: [headers.indexOf('Maal')],
    total: showsCost ? ['Kul', ...headers.slice(2).map(() => ''), value] : undefined,
  }
  return {
    title,
    subtitle: itemsSubtitle(books, items),
    sections: [table],
    summary: [[words.items, `${items.length}`], ...(showsCost ? [['Maal (laagat)', money(value)] as const] : [])],
  }
}
