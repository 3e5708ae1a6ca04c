import { quantityOrNothing, quantityText } from '#core/formats/numberText.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { Product } from '#core/products/product.ts'
import { rateOf } from '#core/products/productRates.ts'
import { findProducts, productTexts } from '#core/products/productSearch.ts'
import { articleProducts, variantOf } from '#core/products/variants.ts'
import { noteScanned, quickAdd } from '#core/sales/cart/cart.ts'
import type { CartLine } from '#core/sales/cart/cartLine.ts'
import { topSellerIds } from '#core/sales/topSellers.ts'
import type { ImeiRecord } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import type { StripItem } from '#kit/counter/ItemStrip.tsx'
import type { SearchedTexts } from '#kit/formats/matchesSearch.ts'
import { notice } from '#kit/overlays/notice.ts'
import { askVariant } from '../garments/articles/askVariant.ts'

/** The limit on cards shown. Nobody looks through more; typing another letter narrows the search. */
const CARDS = 60
/** An article has many products but one card. */
const OF_ARTICLES = 20 * CARDS

/** What the counter offers for a typed text: products, in a garment shop whole articles. */
export function shelfProducts(shop: ShopController, typed: string): Product[] {
  if (traitsOf(shop).hasVariants) return oneOfEachArticle(shop, findProducts(shop, typed, OF_ARTICLES)).slice(0, CARDS)
  if (typed.trim()) return findProducts(shop, typed, CARDS)
  const top = topSellerIds(shop).flatMap((id) => shop.products.get(id) ?? [])
  return [...new Set([...top, ...findProducts(shop, '', CARDS)])].slice(0, CARDS)
}

/** By what the counter finds a product: an article by its own name. */
export const shelfTexts = (shop: ShopController, product: Product): SearchedTexts => [
  variantOf(shop, product)?.article,
  ...productTexts(shop, product),
]

function oneOfEachArticle(shop: ShopController, products: readonly Product[]): Product[] {
  const seen = new Set<string>()
  return products.filter((product) => {
    const article = variantOf(shop, product)?.article.trim()
    if (!article) return true
    const isNew = !seen.has(article)
    seen.add(article)
    return isNew
  })
}

/** A product's card; an article's shows all its sizes and colours together. */
export function shelfCard(shop: ShopController, product: Product): StripItem {
  const article = traitsOf(shop).hasVariants ? variantOf(shop, product)?.article : undefined
  const members = article ? articleProducts(shop, article) : [{ product, variant: undefined }]
  const ids = new Set(members.map((member) => member.product.id))
  const sum = (quantities: number[]) => roundTo3Decimals(sumOf(quantities, (one) => one))
  const onBill = sum(shop.cart.lines.filter((line) => ids.has(line.product.id)).map((line) => line.quantity))
  const stock = sum(members.map((member) => member.product.stockQuantity))
  const sizes = new Set(members.map(({ variant }) => variant?.size)).size
  return {
    key: product.id,
    name: article ?? product.name,
    photo: members.find((member) => member.product.imageUrl)?.product.imageUrl ?? '',
    rate: rateOf(product, shop.cart.wholesaleMode),
    detail: product.isRental
      ? 'Rental'
      : article
        ? `${quantityText(stock)} pcs • ${sizes} size`
        : quantityText(stock, product.unit),
    isOut: !product.isRental && stock <= 0,
    onBill: quantityOrNothing(onBill),
    isTop: !article && topSellerIds(shop).includes(product.id),
  }
}

/** Each phone or laptop is sold once: when it is scanned again, the user is told that it is there. */
export function isScanned(lines: readonly CartLine[], { uid }: ImeiRecord): boolean {
  const isThere = lines.some(({ scanned }) => scanned?.includes(uid))
  if (isThere) notice('Ye mobile bill par pehle se hai', true)
  return isThere
}

/**
 * Adds one unit to the cart, with sound and animation. For a garment article the user first picks the size. `scanned` is the
 * phone or laptop that it is.
 */
export async function addToBill(shop: ShopController, product: Product, scanned?: ImeiRecord): Promise<boolean> {
  const article = traitsOf(shop).hasVariants ? variantOf(shop, product)?.article : undefined
  const chosen = article ? await askVariant(shop, article) : product
  if (!chosen || !quickAdd(shop, chosen)) return false
  if (scanned) noteScanned(shop, chosen.id, scanned.uid)
  if (!shop.prefs.sounds) shop.ports.playBeep()
  shop.ports.feedback({ kind: 'addedToCart', title: 'Cart mein add', detail: chosen.name })
  return true
}
