import { amountText, rateText } from '#core/formats/numberText.ts'
import { compareSizes } from '#core/products/garmentSizes.ts'
import { extrasOf } from '#core/products/packsAndExtras.ts'
import type { Product } from '#core/products/product.ts'
import { variantOf } from '#core/products/variants.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Tag } from './Tag.ts'

/** The tags of products, each as often as `copiesOf` says. */
export const tagsOf = (
  shop: ShopController,
  products: readonly Product[],
  copiesOf: (product: Product) => number,
): Tag[] => {
  const tags = products.map((product) => {
    const variant = variantOf(shop, product)
    const extras = extrasOf(shop, product)
    return {
      name: variant?.article || product.name,
      variant: variant && { size: variant.size, color: variant.color },
      brand: extras?.brand ?? '',
      price: `${shop.prefs.currencySymbol} ${rateText(product.salePrice)}`,
      mrp: extras && extras.mrp > product.salePrice ? `MRP ${amountText(extras.mrp)}` : '',
      barcode: tagBarcode(product),
      copies: copiesOf(product),
    }
  })
  // as the pieces hang: S, M, L, XL
  const hung = Map.groupBy(tags, ({ name, variant }) => `${name}|${variant?.color}`)
  return [...hung.values()].flatMap((group) =>
    group.sort((a, b) => compareSizes(a.variant?.size ?? '', b.variant?.size ?? '')),
  )
}

/** A product without a barcode gets one that no manufacturer uses. */
export const tagBarcode = ({ barcode, id }: Pick<Product, 'barcode' | 'id'>): string => barcode.trim() || `000000${id}`
