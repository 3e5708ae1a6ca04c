import { searchKey } from '#core/formats/texts.ts'
import { typedPieces } from '#editions/shared/counter/typedPieces.ts'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import type { MenuItem } from './menuItem.ts'

export const dishTexts = ({ name, barcode }: MenuItem) => [name, barcode]

/** Whether a dish is called by this number: 5 means "Deal 5", but neither "Deal 50" nor "Wings (5 pcs)". */
const isNumbered = ({ name }: MenuItem, number: number): boolean =>
  new RegExp(`(?<![\\p{L}\\d.])${number}(?![\\d.]|\\s*\\p{L})`, 'u').test(name)

/** Of the dishes that a typed number has found, those that are called by it. */
export function dishesNumbered(found: readonly MenuItem[], text: string): MenuItem[] {
  const number = typedPieces(text)
  return number === undefined ? [] : found.filter((item) => isNumbered(item, number))
}

/** The dishes that a search finds. Enter takes the first: "naan" means "Garlic Naan" before "Malai Boti with Naan". */
export function searchDishes(items: readonly MenuItem[], text: string): MenuItem[] {
  const matches = matchesSearch(text)
  const typed = searchKey(text)
  const number = typedPieces(text)
  const placeIn = (item: MenuItem) => {
    if (number !== undefined && isNumbered(item, number)) return -1
    const at = searchKey(item.name).indexOf(typed)
    return at < 0 ? item.name.length : at
  }
  return items.filter((item) => matches(...dishTexts(item))).sort((a, b) => placeIn(a) - placeIn(b))
}
