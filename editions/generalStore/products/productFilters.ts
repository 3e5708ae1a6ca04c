import type { Product } from '#core/products/product.ts'
import { isLowOnStock } from '#core/products/stock/stockFigures.ts'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'

/** A list's filter by a name that products carry, such as category or brand. Letter case does not count. */
export function nameFilter(
  label: string,
  names: readonly string[],
  nameOf: (product: Product) => string,
  allLabel: string,
): ListFilter<Product> {
  const choices = names.map((name) => {
    const value = name.toLowerCase()
    return { value, label: name, keeps: (product: Product) => nameOf(product).trim().toLowerCase() === value }
  })
  return { label, choices: [{ value: '', label: allLabel }, ...choices] }
}

export const categoryFilter = (categories: readonly string[], allLabel = 'All'): ListFilter<Product> =>
  nameFilter('Category', categories, (product) => product.category, allLabel)

/** The same as a dropdown, which names what it filters by. */
export const asDropdown = (filter: ListFilter<Product>): ListFilter<Product> => ({
  ...filter,
  form: 'dropdown',
  choices: filter.choices.map((choice) => ({ ...choice, label: `${filter.label}: ${choice.label}` })),
})

export const isRunningLow = (product: Product): boolean => isLowOnStock(product) && product.stockQuantity > 0
export const isSoldOut = (product: Product): boolean => !product.isRental && product.stockQuantity <= 0
