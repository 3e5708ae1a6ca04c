import { dotted } from '#core/formats/texts.ts'
import { booksStore } from '#editions/shopTemplate/BooksStore.ts'
import { money } from '#kit/formats/money.ts'
import { type Suggestion, type SuggestionProvider, suggestionsFrom } from '#kit/suggestions/Suggestion.ts'
import type { Edition } from '#shell/Edition.ts'
import { type PharmacyStore, pharmacy } from './kind.ts'

export const pharmacyShop: Edition = {
  home: async () => (await import('./PharmacyShell.tsx')).PharmacyShell,
  suggestions: (shop) => pharmacySuggestions(booksStore(shop, pharmacy)),
}

/** The medicines, customers and distributors, offered where their names are typed. */
function pharmacySuggestions(books: PharmacyStore): SuggestionProvider {
  const medicines = (): Suggestion[] =>
    books.medicines.rows.map(({ name, formula, company, rate }) => {
      const detail = dotted(formula, company, rate > 0 && money(rate, { decimals: Number.isInteger(rate) ? 0 : 2 }))
      return { text: name, detail, tag: 'Dawai', icon: 'medicine_stock' }
    })
  const parties = (): Suggestion[] => [
    ...books.customers.rows.map(({ name, phone }) => ({
      text: name,
      detail: phone,
      tag: 'Customer',
      icon: 'customers',
    })),
    ...books.suppliers.rows.map(({ name, phone, salesman }) => {
      return { text: name, detail: dotted(phone, salesman), tag: 'Distributor', icon: 'distributor' }
    }),
  ]
  return suggestionsFrom([['item'], medicines], [['party'], parties])
}
