import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { openWhatsAppChat } from '#editions/shared/papers/paper.tsx'
import { type Report, type TableColumn, tableOf } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { letterhead, type TradeStore } from '../BooksStore.ts'
import { largestUnit, type StockItem } from '../items/item.ts'
import { supplierName } from '../parties/balances.ts'
import { godamQty, shopFloorQty, stockText, totalQty } from './stock.ts'

/** Enough to hold twice the minimum, in base units. It is rounded up to the largest pack that is not too much. */
function suggestedOrderQty(item: StockItem, stock: number): number {
  const wanted = Math.max(2 * item.min - stock, 1)
  const { f } = largestUnit(item)
  const pack = f <= wanted ? f : 1
  return Math.ceil(wanted / pack) * pack
}

export const orderQtyText = (books: TradeStore, item: StockItem): string =>
  quantityText(suggestedOrderQty(item, totalQty(books, item.uid)), item.base)

/** The brand where another item has the same name: whoever reads it has to know which of them is meant. */
export function brandsApart({ kind, items }: TradeStore): (item: StockItem) => string {
  const named = Map.groupBy(items.rows, kind.lineName)
  return (item) => (named.get(kind.lineName(item))!.length > 1 ? item.brand : '')
}

/** The order for these items, as a chat message. */
export function buildReorderText(books: TradeStore, items: readonly StockItem[]): string {
  const brandOf = brandsApart(books)
  const lines = items.map((item) => {
    const [number] = books.kind.itemNumbers(item)
    return `• ${dotted(books.kind.lineName(item), brandOf(item))}${number ? ` [${number}]` : ''} — ${orderQtyText(books, item)}`
  })
  return [`*Order — ${letterhead(books).shopName}*`, dateText(Date.now()), '', ...lines, '', 'Shukriya', ''].join('\n')
}

export const sendOrder = (books: TradeStore, items: readonly StockItem[]): boolean =>
  openWhatsAppChat('', buildReorderText(books, items))

/** The same as a list for each supplier, with the stock that is left. It is handed to them: no cost and no rate. */
export function orderReport(books: TradeStore, items: readonly StockItem[], title: string): Report {
  const { words, lineName, itemNumbers } = books.kind
  const brandOf = brandsApart(books)
  const columns: (TableColumn<StockItem> | false)[] = [
    [words.item, (item) => dotted(lineName(item), brandOf(item))],
    !!words.itemNumber && [words.itemNumber, (item) => itemNumbers(item)[0] ?? ''],
    ['Godam', stockText(books, godamQty)],
    ['Dukaan', stockText(books, shopFloorQty)],
    ['Kul', stockText(books, totalQty)],
    ['Kam se kam', ({ min, base }) => quantityText(min, base)],
    ['Mangwayein', (item) => orderQtyText(books, item)],
  ]
  const sections = [...Map.groupBy(items, ({ sup }) => sup)].map(([sup, ofSupplier]) =>
    tableOf(ofSupplier, columns, sup ? supplierName(books, sup) : 'Supplier nahi'),
  )
  return {
    title,
    subtitle: `${items.length} ${words.items.toLowerCase()} kam`,
    sections: sections.length > 0 ? sections : [tableOf([], columns)],
  }
}
