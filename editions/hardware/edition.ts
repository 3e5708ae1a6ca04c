/*
 * Describes the hardware shop to the shell: its home screen is imported only when `home` is
 * called, and suggestions label an item with its brand, size and category.
 */
import { dotted } from '#core/formats/texts.ts'
import { booksStore } from '#editions/shopTemplate/BooksStore.ts'
import { categoryOf } from '#editions/shopTemplate/items/item.ts'
import { tradeSuggestions } from '#editions/shopTemplate/suggestions.ts'
import type { Edition } from '#shell/Edition.ts'
import { hardware } from './kind.ts'

export const hardwareShop: Edition = {
  home: async () => (await import('./HardwareShell.tsx')).HardwareShell,
  suggestions: (shop) =>
    tradeSuggestions(booksStore(shop, hardware), ({ brand, size, cat }) =>
      dotted(brand, size, categoryOf(hardware, cat).label),
    ),
}
