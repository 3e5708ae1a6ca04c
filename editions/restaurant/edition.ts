/*
 * Describes the restaurant to the shell: its home screen, which is imported when `home` is first
 * called, and the suggestions made from the dishes on the menu.
 */
import { dotted } from '#core/formats/texts.ts'
import { money } from '#kit/formats/money.ts'
import { type Suggestion, suggestionsFrom } from '#kit/suggestions/Suggestion.ts'
import type { Edition } from '#shell/Edition.ts'
import { type MenuItem, menuItems, startingPrice } from './dishes/menuItem.ts'

/**
 * With a starting price of 0 the detail gets no amount.
 */
function dishSuggestion(item: MenuItem): Suggestion {
  const price = startingPrice(item)
  return { text: item.name, detail: dotted(item.cat, price > 0 && money(price)), tag: 'Menu', icon: 'food' }
}

export const restaurant: Edition = {
  home: async () => (await import('./shell/RestaurantShell.tsx')).RestaurantShell,
  suggestions: (shop) => suggestionsFrom([['item'], () => shop.docs.of(menuItems).rows.map(dishSuggestion)]),
}
