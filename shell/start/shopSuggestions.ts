/*
 * Turns the shop's products and customers into suggestions, under the keys item and party. The
 * rows are passed as functions, so they are read when suggestionsFrom calls these, not while the
 * list of sources is built.
 */
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { Customer } from '#core/khata/party.ts'
import type { Product } from '#core/products/product.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { type Suggestion, type SuggestionProvider, suggestionsFrom } from '#kit/suggestions/Suggestion.ts'

/**
 * A price of 0 hands dotted a false in place of an amount; the stock part is passed even at zero.
 */
const productSuggestion = ({ name, category, salePrice, stockQuantity }: Product): Suggestion => ({
  text: name,
  detail: dotted(category, salePrice > 0 && money(salePrice), `stock ${quantityText(stockQuantity)}`),
  tag: 'Item',
  icon: 'product',
})

/**
 * Only a balance above zero is mentioned as udhaar.
 */
const customerSuggestion = ({ name, phone, balanceToGet }: Customer): Suggestion => ({
  text: name,
  detail: dotted(phone, balanceToGet > 0 && `udhaar ${money(balanceToGet)}`),
  tag: 'Customer',
  icon: 'customers',
})

/** The shop's goods and customers, offered where their names are typed. */
export const shopSuggestions = (shop: ShopController): SuggestionProvider =>
  suggestionsFrom(
    [['item'], () => shop.products.rows.map(productSuggestion)],
    [['party'], () => shop.customers.rows.map(customerSuggestion)],
  )
