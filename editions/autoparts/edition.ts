import { dotted } from '#core/formats/texts.ts'
import { booksStore } from '#editions/shopTemplate/BooksStore.ts'
import { tradeSuggestions } from '#editions/shopTemplate/suggestions.ts'
import type { Edition } from '#shell/Edition.ts'
import { autoParts } from './kind.ts'

export const autoPartsShop: Edition = {
  home: async () => (await import('./AutoPartsShell.tsx')).AutoPartsShell,
  suggestions: (shop) =>
    tradeSuggestions(booksStore(shop, autoParts), (part) =>
      dotted(autoParts.itemNumbers(part)[0], part.brand, part.size),
    ),
}
