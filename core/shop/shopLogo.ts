import type { ReceiptData } from '../records/receipt.ts'
import { shopLogos, shopLogoUid } from '../records/shopLogo.ts'
import type { ShopController } from './ShopController.ts'

/** The shop's own picture as a data address. */
export const shopLogo = (shop: ShopController): string | undefined =>
  shop.docs.get(shopLogos, shopLogoUid)?.picture || undefined

/** A receipt without a logo of its own shows the shop's. */
export const withShopLogo = (shop: ShopController, receipt: ReceiptData): ReceiptData =>
  receipt.logo ? receipt : { ...receipt, logo: shopLogo(shop) }
