import { useMemo } from 'react'
import type { Product } from '#core/products/product.ts'
import { variantOf } from '#core/products/variants.ts'
import { topSellerIds } from '#core/sales/topSellers.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import type { StripItem } from '#kit/counter/ItemStrip.tsx'
import { usePreparedSearch } from '../products/usePreparedSearch.ts'
import { askQuantity } from './lines/askQuantity.tsx'
import { addToBill, shelfCard, shelfProducts } from './shelf.ts'

interface Shelf {
  products: readonly Product[]
  cards: readonly StripItem[]
  pick: (key: StripItem['key']) => void
  hold: (key: StripItem['key']) => void
}

/** The products that the counter offers for what is typed, as cards to press. */
export function useShelf(query: string): Shelf {
  const shop = useShopController()
  const list = useShop((shop) => shop.products)
  const docs = useShop((shop) => shop.docs.masterVersion)
  const { lines, wholesaleMode } = useShop((shop) => shop.cart)
  const top = useShop(topSellerIds)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the shelf is read from the shop's lists
  const products = useMemo(() => shelfProducts(shop, query), [shop, query, list, docs, top])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the cards show what the cart has of each
  const cards = useMemo(
    () => products.map((product) => shelfCard(shop, product)),
    [shop, products, lines, wholesaleMode],
  )
  usePreparedSearch()
  const acts = useMemo(() => {
    const withProduct = (act: (product: Product) => unknown) => (key: StripItem['key']) => {
      const product = shop.products.get(Number(key))
      if (product) void act(product)
    }
    return {
      pick: withProduct((product) => addToBill(shop, product)),
      // the card of an article is no single product, so its size comes first
      hold: withProduct((product) => (variantOf(shop, product) ? addToBill : askQuantity)(shop, product)),
    }
  }, [shop])
  return { products, cards, ...acts }
}
