import { type DocOf, docFamily } from '../database/documents/docFamily.ts'
import { decimal, text } from '../database/field.ts'
import { memoize } from '../database/memoize.ts'
import type { FamilyView } from '../shop/lists/FamilyList.ts'
import type { ShopController } from '../shop/ShopController.ts'
import type { Product } from './product.ts'

/** Ties a product to its garment article, size and colour; the document's key is the product's uid. */
export const garmentVariants = docFamily(
  'variants',
  '',
  {
    article: text(),
    size: text(),
    color: text(),
    /** the rate of its product when that was deleted: an exchange still compares with it */
    lastPrice: decimal(),
  },
  { onRestore: 'overwrite' },
)

export type GarmentVariant = Omit<DocOf<typeof garmentVariants>, 'updatedAt' | 'lastPrice'>

export const variantName = (article: string, color: string, size: string): string =>
  [article, color, size].filter(Boolean).join(' - ')

/** One colour and size of an article, whatever the letter case. */
export const combinationKey = (color: string, size: string): string => `${color}|${size}`.toLowerCase()

/** The article, size and colour of a product; none when it is no garment. */
export const variantOf = (shop: ShopController, product: Pick<Product, 'uid'>): GarmentVariant | undefined =>
  product.uid ? shop.docs.get(garmentVariants, product.uid) : undefined

export interface ArticleProduct {
  product: Product
  variant: GarmentVariant
}

const byArticle = memoize((variants: FamilyView<GarmentVariant>) =>
  Map.groupBy(variants.rows, (variant) => variant.article.trim()),
)

/** An article's products, oldest first. */
export const articleProducts = (shop: ShopController, article: string): ArticleProduct[] =>
  (byArticle(shop.docs.of(garmentVariants)).get(article.trim()) ?? [])
    .flatMap((variant) => {
      const product = shop.products.byUid(variant.uid)
      return product ? [{ product, variant }] : []
    })
    .sort((a, b) => a.product.id - b.product.id)

/** All articles that have products, by name. */
export const articleNames = (shop: ShopController): string[] =>
  [...byArticle(shop.docs.of(garmentVariants))]
    .filter(([, variants]) => variants.some((variant) => shop.products.byUid(variant.uid)))
    .map(([article]) => article)
    .sort()
