import { quantityText } from '#core/formats/numberText.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { letterhead, type TradeStore } from '../BooksStore.ts'
import { largestUnit, type StockItem } from '../items/item.ts'
import { totalQty } from './stock.ts'

/** Enough to hold twice the minimum, in base units. It is rounded up to the largest pack that is not too much. */
function suggestedOrderQty(item: StockItem, stock: number): number {
  const wanted = Math.max(2 * item.min - stock, 1)
  const { f } = largestUnit(item)
  const pack = f <= wanted ? f : 1
  return Math.ceil(wanted / pack) * pack
}

export const orderQtyText = (books: TradeStore, item: StockItem): string =>
  quantityText(suggestedOrderQty(item, totalQty(books, item.uid)), item.base)

/** The order for these items, as a chat message. */
export function buildReorderText(books: TradeStore, items: readonly StockItem[]): string {
  const lines = items.map((item) => {
    const [number] = books.kind.itemNumbers(item)
    return `• ${books.kind.lineName(item)}${number ? ` [${number}]` : ''} — ${orderQtyText(books, item)}`
  })
  return [`*Order — ${letterhead(books).shopName}*`, dateText(Date.now()), '', ...lines, '', 'Shukriya', ''].join('\n')
}
