import { money } from '../../kit/formats/money.ts'
import type { Edition } from '../../shell/Edition.ts'
import { menuItems, startingPrice } from './dishes/menuItem.ts'

export const restaurant: Edition = {
  home: async () => (await import('./shell/RestaurantShell.tsx')).RestaurantShell,
  suggestions: (shop) => (kinds) =>
    kinds.size > 0 && !kinds.has('item')
      ? []
      : shop.docs.of(menuItems).rows.map((item) => ({
          text: item.name,
          detail: [item.cat, money(startingPrice(item))].filter(Boolean).join(' • '),
          tag: 'Menu',
          icon: 'food',
        })),
}
