import { memoize } from '../database/memoize.ts'
import { nameKey } from '../formats/texts.ts'
import { moneyText } from '../receipts/receipt.ts'
import type { ListView } from '../shop/lists/RecordList.ts'
import type { ShopController } from '../shop/ShopController.ts'
import type { Product } from './product.ts'

/** Kept by product: a sale changes a few of 20,000. */
const keyOf = memoize(({ name }: Product) => nameKey(name))

/** The names that several products have, as a small and a large packet may. */
const sharedNames = memoize((products: ListView<Product>): ReadonlySet<string> => {
  const [seen, shared] = [new Set<string>(), new Set<string>()]
  for (const key of products.rows.map(keyOf)) (seen.has(key) ? shared : seen).add(key)
  return shared
})

/** A product's name where goods are counted, bought and ordered; with its price when another one has that name, too. */
export const nameApart = (shop: ShopController, { name, salePrice }: Pick<Product, 'name' | 'salePrice'>): string =>
  sharedNames(shop.products).has(nameKey(name))
    ? `${name} (${moneyText(shop.prefs.currencySymbol, salePrice, { exact: true })})`
    : name
