import type { ShopController } from '../../shop/ShopController.ts'
import { currentProduct } from '../cart/cart.ts'
import { offers } from '../offers/offer.ts'
import type { ExchangeRecords } from './soldBill.ts'

/** What the exchange's screen reads, so that it shows what will be stored. */
export const recordsOnPage = (shop: ShopController): ExchangeRecords => ({
  doc: (family, uid) => shop.docs.get(family, uid),
  product: ({ productUid, productId }) => currentProduct(shop, productUid, productId),
  offers: () => shop.docs.of(offers).rows,
  now: Date.now(),
})
