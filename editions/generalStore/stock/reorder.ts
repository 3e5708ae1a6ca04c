import type { Supplier } from '#core/khata/party.ts'
import { extrasOf } from '#core/products/packsAndExtras.ts'
import type { Product } from '#core/products/product.ts'
import { lowStockProducts } from '#core/products/stock/stockFigures.ts'
import { lastPurchaseByProduct } from '#core/purchases/lastPurchaseByProduct.ts'
import type { ShopController } from '#core/shop/ShopController.ts'

export interface ReorderGroup {
  supplier: Supplier | undefined
  products: Product[]
}

/** What is low on stock, by the supplier it last came from; what has none comes last. */
export function reorderGroups(shop: ShopController): ReorderGroup[] {
  const last = lastPurchaseByProduct(shop)
  const supplierOf = ({ uid }: Product) => shop.suppliers.byUid(last.get(uid)?.supplierUid ?? '')
  return [...Map.groupBy(lowStockProducts(shop), supplierOf)]
    .map(([supplier, products]) => ({ supplier, products }))
    .sort((a, b) => (a.supplier && b.supplier ? a.supplier.name.localeCompare(b.supplier.name) : a.supplier ? -1 : 1))
}

/** Up to the product's maximum stock; without one as much as last time, else up to twice its alert. */
export function suggestedQuantity(shop: ShopController, product: Product): number {
  const stock = Math.max(0, product.stockQuantity)
  const most = extrasOf(shop, product)?.maxStock ?? 0
  const lastTime = lastPurchaseByProduct(shop).get(product.uid)?.quantity
  return Math.max(1, Math.ceil(most > 0 ? most - stock : lastTime || 2 * product.lowStockAlert - stock))
}

export function reorderText(
  shop: ShopController,
  supplier: Supplier | undefined,
  goods: readonly { product: Product; quantity: number }[],
): string {
  const lines = goods.map(({ product, quantity }) => `- ${product.name}: ${quantity} ${product.unit}\n`)
  const shopName = shop.prefs.businessName
  return `Assalam o Alaikum${supplier ? ` ${supplier.name}` : ''},\n${shopName ? `${shopName} ka` : 'Hamara'} order:\n\n${lines.join('')}\nShukriya`
}
