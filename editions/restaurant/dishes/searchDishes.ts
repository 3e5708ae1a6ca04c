import { searchKey } from '#core/formats/texts.ts'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import type { MenuItem } from './menuItem.ts'

export const dishTexts = ({ name, barcode }: MenuItem) => [name, barcode]

/** The dishes that a search finds. Enter takes the first: "naan" means "Garlic Naan" before "Malai Boti with Naan". */
export function searchDishes(items: readonly MenuItem[], text: string): MenuItem[] {
  const matches = matchesSearch(text)
  const typed = searchKey(text)
  const placeIn = (item: MenuItem) => {
    const at = searchKey(item.name).indexOf(typed)
    return at < 0 ? item.name.length : at
  }
  return items.filter((item) => matches(...dishTexts(item))).sort((a, b) => placeIn(a) - placeIn(b))
}
