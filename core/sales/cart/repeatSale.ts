import { roundMoney, roundTo3Decimals } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { ownRate } from '../estimates/cartEstimates.ts'
import { replaceCart } from '../held/holdAndResume.ts'
import type { SaleItem } from '../sale.ts'
import { currentProduct } from './cart.ts'

/** Puts the goods of a stored bill into the cart again; gives the number of items whose product is gone. */
export async function loadSaleIntoCart(shop: ShopController, saleId: number): Promise<number> {
  const items = shop.saleItems.where('saleId', saleId)
  const byProduct = Map.groupBy(items, (item) => currentProduct(shop, item.productUid, item.productId))
  const lines = [...byProduct].flatMap(([product, sold]) => {
    if (!product) return []
    const quantity = roundTo3Decimals(sumOf(sold, (item) => item.quantity))
    return [{ product, quantity, wholesale: false, rate: ownRate(rateOf(sold, quantity), product.salePrice) }]
  })
  await replaceCart(shop, { lines })
  return byProduct.get(undefined)?.length ?? 0
}

/** An exchange bill can hold a product twice; the merged line gets the rate that keeps their total. */
function rateOf(sold: readonly SaleItem[], quantity: number): number {
  if (sold.length === 1) return sold[0].salePrice
  return roundMoney(sumOf(sold, (item) => item.totalPrice) / (quantity || 1))
}
