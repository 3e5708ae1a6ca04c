import { dotted } from '#core/formats/texts.ts'
import { type Suggestion, type SuggestionProvider, suggestionsFrom } from '#kit/suggestions/Suggestion.ts'
import type { TradeStore } from './BooksStore.ts'
import type { StockItem } from './items/item.ts'
import { partyKindOf } from './items/rates.ts'

/** The shop's items, customers and suppliers, offered where their names are typed. */
export function tradeSuggestions(books: TradeStore, itemDetail: (item: StockItem) => string): SuggestionProvider {
  const { kind } = books
  const items = (): Suggestion[] =>
    books.items.rows.map((item) => ({
      text: item.name,
      detail: itemDetail(item),
      tag: kind.words.item,
      icon: 'product',
    }))
  const parties = (): Suggestion[] => [
    ...books.customers.rows.map(({ name, phone, kind: key }) => {
      return { text: name, detail: phone, tag: partyKindOf(kind, key).customerLabel, icon: 'customers' }
    }),
    ...books.suppliers.rows.map(({ name, phone, company }) => {
      return { text: name, detail: dotted(phone, company), tag: 'Supplier', icon: 'suppliers' }
    }),
  ]
  return suggestionsFrom([['item'], items], [['party'], parties])
}
