import { dotted } from '../../core/formats/texts.ts'
import type { Edition } from '../../shell/Edition.ts'
import { booksStore } from '../books/BooksStore.ts'
import { categoryOf } from '../books/items/item.ts'
import { tradeSuggestions } from '../books/suggestions.ts'
import { hardware } from './kind.ts'

export const hardwareShop: Edition = {
  home: async () => (await import('./HardwareShell.tsx')).HardwareShell,
  suggestions: (shop) =>
    tradeSuggestions(booksStore(shop, hardware), ({ brand, size, cat }) =>
      dotted(brand, size, categoryOf(hardware, cat).label),
    ),
}
