import { type Suggestion, suggestionsFrom } from '#kit/suggestions/Suggestion.ts'
import type { Edition } from '#shell/Edition.ts'
import { customers } from './khata/customer.ts'

const customerSuggestion = ({ name, phone }: Record<'name' | 'phone', string>): Suggestion => ({
  text: name,
  detail: phone,
  tag: 'Customer',
  icon: 'customers',
})

export const printShop: Edition = {
  home: async () => (await import('./PrintShopHome.tsx')).PrintShopHome,
  suggestions: (shop) =>
    suggestionsFrom([['party', 'doc'], () => shop.docs.of(customers).rows.map(customerSuggestion)]),
}
