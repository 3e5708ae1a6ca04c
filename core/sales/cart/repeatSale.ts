import { roundMoney, roundTo3Decimals } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { isLooseUnit } from '../../products/looseUnit.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { ownRate } from '../estimates/cartEstimates.ts'
import { replaceCart } from '../held/holdAndResume.ts'
import { currentProduct } from './cart.ts'

/** Puts the goods of a stored bill into the cart again; gives the number of items whose product is gone. */
export async function loadSaleIntoCart(shop: ShopController, saleId: number): Promise<number> {
  const items = shop.saleItems.where('saleId', saleId)
  const byProduct = Map.groupBy(items, (item) => currentProduct(shop, item.productUid, item.productId))
  const lines = [...byProduct].flatMap(([product, sold]) => {
    if (!product) return []
    const weighed = roundTo3Decimals(sumOf(sold, (item) => item.quantity))
    const total = roundMoney(sumOf(sold, (item) => item.totalPrice))
    // an exchange bill can hold a product twice
    const rate = sold.length === 1 ? sold[0].salePrice : roundMoney(total / (weighed || 1))
    // what was asked for by money costs that again
    const isForMoney = sold.length === 1 && isLooseUnit(product.unit) && roundMoney(rate * weighed) !== total
    const quantity = isForMoney ? total / rate : weighed
    return [{ product, quantity, wholesale: false, rate: ownRate(rate, product.salePrice) }]
  })
  await replaceCart(shop, { lines })
  return byProduct.get(undefined)?.length ?? 0
}
