import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { priceText } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import type { TradeStore } from '../BooksStore.ts'
import { totalQty } from '../stock/stock.ts'
import type { StockItem } from './item.ts'
import { itemsByCode } from './itemSearch.ts'

/** Hands over the item that a scanned code means, and asks which where several have it. False when none has. */
export function takeScannedItem(books: TradeStore, code: string, take: (item: StockItem) => unknown): boolean {
  const found = itemsByCode(books, code)
  if (found.length > 1) void askWhich(books, code, found).then((item) => item && take(item))
  else if (found.length === 1) take(found[0])
  return found.length > 0
}

async function askWhich(books: TradeStore, code: string, found: readonly StockItem[]): Promise<StockItem | undefined> {
  const { kind } = books
  const uid = await chooseOption({
    title: `Kaun sa ${kind.words.item.toLowerCase()}?`,
    subtitle: `${code} in sab ka number hai`,
    asksForChoice: true,
    options: found.map((item) => ({
      key: item.uid,
      label: kind.lineName(item),
      detail: dotted(item.brand, priceText(item.retail), `stock ${quantityText(totalQty(books, item.uid), item.base)}`),
    })),
  })
  return books.items.get(uid ?? '')
}
