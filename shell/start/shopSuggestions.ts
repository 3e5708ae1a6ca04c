import { quantityText } from '../../core/formats/numberText.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { money } from '../../kit/formats/money.ts'
import type { Suggestion, SuggestionProvider } from '../../kit/suggestions/Suggestion.ts'

const details = (...parts: string[]) => parts.filter(Boolean).join(' • ')

/** The shop's goods and customers, offered where their names are typed. */
export const shopSuggestions =
  (shop: ShopController): SuggestionProvider =>
  (kinds) => {
    const isAsked = (kind: 'item' | 'party') => kinds.size === 0 || kinds.has(kind)
    const goods: Suggestion[] = (isAsked('item') ? shop.products.rows : []).map((product) => ({
      text: product.name,
      detail: details(
        product.category,
        product.salePrice > 0 ? money(product.salePrice) : '',
        `stock ${quantityText(product.stockQuantity)}`,
      ),
      tag: 'Item',
      icon: 'product',
    }))
    const people: Suggestion[] = (isAsked('party') ? shop.customers.rows : []).map((customer) => ({
      text: customer.name,
      detail: details(customer.phone, customer.balanceToGet > 0 ? `udhaar ${money(customer.balanceToGet)}` : ''),
      tag: 'Customer',
      icon: 'customers',
    }))
    return [...goods, ...people]
  }
