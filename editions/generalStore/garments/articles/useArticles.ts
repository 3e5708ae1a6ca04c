import { useMemo } from 'react'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { Product } from '#core/products/product.ts'
import { lowStockProducts } from '#core/products/stock/stockFigures.ts'
import { type ArticleProduct, articleProducts, garmentVariants } from '#core/products/variants.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'

/** An article's products as they are now; none once it is deleted or renamed. */
export function useArticle(article: string): ArticleProduct[] {
  const shop = useShopController()
  useShop((shop) => shop.products)
  useDocs(garmentVariants)
  return articleProducts(shop, article)
}

/** The sizes and colours whose stock is at or below their alert. */
export function useLowVariants(): readonly Product[] {
  const low = useShop(lowStockProducts)
  const variants = useDocs(garmentVariants)
  return useMemo(() => low.filter(({ uid }) => variants.get(uid)), [low, variants])
}

export const piecesOf = (variants: readonly ArticleProduct[]): number =>
  roundTo3Decimals(sumOf(variants, ({ product }) => product.stockQuantity))

export const photoOf = (variants: readonly ArticleProduct[]): string =>
  variants.find(({ product }) => product.imageUrl)?.product.imageUrl ?? ''
