import { type GarmentVariant, garmentVariants } from '../records/garmentVariant.ts'
import type { Product } from '../records/product.ts'
import { madeOnce } from './madeOnce.ts'
import type { ShopController } from './ShopController.ts'

/** The article, size and colour of a product; none when it is no garment. */
export const variantOf = (shop: ShopController, product: Pick<Product, 'uid'>): GarmentVariant | undefined =>
  product.uid ? shop.docs.get(garmentVariants, product.uid) : undefined

export interface ArticleProduct {
  product: Product
  variant: GarmentVariant
}

const byArticle = madeOnce((variants: readonly GarmentVariant[]) =>
  Map.groupBy(variants, (variant) => variant.article.trim()),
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
