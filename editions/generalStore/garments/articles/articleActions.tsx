import { articleProducts } from '#core/products/variants.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { ArticleHistoryScreen } from '../stock/ArticleHistoryScreen.tsx'
import { ArticleStockInScreen } from '../stock/ArticleStockInScreen.tsx'

export const openStockIn = (article: string) => openPage(<ArticleStockInScreen article={article} />)

export const openHistory = (article: string) => openPage(<ArticleHistoryScreen article={article} />)

export async function openTags(shop: ShopController, article: string): Promise<void> {
  const { BarcodeTagsScreen } = await import('#documents/labels/BarcodeTagsScreen.tsx')
  void openPage(<BarcodeTagsScreen productIds={articleProducts(shop, article).map(({ product }) => product.id)} />)
}
