import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import type { MenuItem } from './menuItem.ts'

/** The dishes that a search finds. Enter takes the first: "naan" means "Garlic Naan" before "Malai Boti with Naan". */
export function searchDishes(items: readonly MenuItem[], text: string): MenuItem[] {
  const matches = matchesSearch(text)
  const typed = text.trim().toLowerCase()
  const placeIn = ({ name }: MenuItem) => {
    const at = name.toLowerCase().indexOf(typed)
    return at < 0 ? name.length : at
  }
  return items.filter(({ name, barcode }) => matches(name, barcode)).sort((a, b) => placeIn(a) - placeIn(b))
}
