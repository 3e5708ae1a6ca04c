/*
 * Gathers the stock, prices, rack and variant details of one product into a single line of text,
 * for the customer now in the cart. The last rate comes from a scan over the product's sale items,
 * each looked up to its sale so that returned bills and other buyers can be left out.
 */
import { quantityText } from '../../formats/numberText.ts'
import { sameName } from '../../formats/texts.ts'
import { buyerNow } from '../../khata/customerNamed.ts'
import { extrasOf } from '../../products/packsAndExtras.ts'
import type { Product } from '../../products/product.ts'
import { variantOf } from '../../products/variants.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { isWalkInName } from '../sale.ts'

/** What this customer paid for a product last; for a walk-in, what anybody paid. */
function lastRateForCustomer(shop: ShopController, product: Product, customer: string): number | undefined {
  const isAnyone = isWalkInName(customer)
  let latest = Number.NEGATIVE_INFINITY
  let rate: number | undefined
  for (const item of shop.saleItems.where('productId', product.id)) {
    const sale = shop.sales.get(item.saleId)
    // Items may come in any order, so the newest timestamp so far decides. On a tie, as with two
    // lines of one bill, the first one met stays.
    if (!sale || sale.isReturned || sale.timestamp <= latest) continue
    if (!isAnyone && !sameName(buyerNow(shop, sale).customerName, customer)) continue
    latest = sale.timestamp
    rate = item.salePrice
  }
  return rate
}

/** What the cashier may want to know of an item before giving a price. */
export function productInfoLine(shop: ShopController, product: Product): string {
  const extras = extrasOf(shop, product)
  const variant = variantOf(shop, product)
  const last = lastRateForCustomer(shop, product, shop.cart.customer)
  const stock = product.isRental ? 'Rental' : quantityText(product.stockQuantity, product.unit)
  const parts = [
    `Stock ${stock}`,
    `Khareed ${shop.prefs.currencySymbol} ${quantityText(product.purchasePrice)}`,
    `Sale ${quantityText(product.salePrice)}`,
    product.wholesalePrice > 0 && `WS ${quantityText(product.wholesalePrice)}`,
    extras && extras.mrp > 0 && `MRP ${quantityText(extras.mrp)}`,
    last !== undefined && `Pichli ${quantityText(last)}`,
    extras?.rack && `Rack ${extras.rack}`,
    variant && [variant.size, variant.color, extras?.season, extras?.design].filter(Boolean).join(' / '),
  ]
  // Drops the parts that came out false, undefined or empty. A last rate of 0 still shows, because
  // it was tested against undefined.
  return parts.filter(Boolean).join('  •  ')
}
