import { quantityText } from '#core/formats/numberText.ts'
import type { Product } from '#core/products/product.ts'
import { productInfoLine } from '#core/sales/cart/productInfoLine.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { Text } from '#kit/typography/Text.tsx'

/** Whether the shop wants to see rates and stock of an item while it sells. */
export const showsItemInfo = (shop: ShopController): boolean => settingsOf(shop).infoPatti

/** An item's rates and stock, or only its stock when the shop has switched the rates off. */
export function ItemInfo({ product: added }: { product: Product }) {
  const shop = useShopController()
  // another counter may have sold some since the item was added
  const product = useShop(({ products }) => products.get(added.id)) ?? added
  const stock = product.isRental ? 'Rental' : quantityText(product.stockQuantity, product.unit)
  return (
    <Card flat space="small">
      <Text size="label">{showsItemInfo(shop) ? productInfoLine(shop, product) : `Stock: ${stock}`}</Text>
    </Card>
  )
}
