import { memoize } from '../database/memoize.ts'
import type { FamilyView } from '../shop/lists/FamilyList.ts'
import type { ListView } from '../shop/lists/RecordList.ts'
import type { ShopController } from '../shop/ShopController.ts'
import type { Product } from './product.ts'
import { extras, type ProductExtras } from './productExtras.ts'

/** The distinct names, sorted. Names that differ only in letter case keep the first spelling. */
export function differentNames(names: Iterable<string>): readonly string[] {
  const known = new Map<string, string>()
  for (const name of names) {
    const key = name.trim().toLowerCase()
    if (key && !known.has(key)) known.set(key, name.trim())
  }
  return [...known].sort(([a], [b]) => (a < b ? -1 : 1)).map(([, name]) => name)
}

const categories = memoize((products: ListView<Product>) =>
  differentNames(products.rows.map((product) => product.category)),
)
const brands = memoize((all: FamilyView<ProductExtras>) => differentNames(all.rows.map((one) => one.brand)))

export const productCategories = (shop: ShopController): readonly string[] => categories(shop.products)
export const productBrands = (shop: ShopController): readonly string[] => brands(shop.docs.of(extras))
