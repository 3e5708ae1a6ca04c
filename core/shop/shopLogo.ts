import { docFamily } from '../database/documents/docFamily.ts'
import { text } from '../database/field.ts'
import type { ReceiptData } from '../receipts/receipt.ts'
import type { ShopController } from './ShopController.ts'

/** The picture on the shop's receipts and reports, as a data URL; empty for none. */
export const shopLogos = docFamily('profile', 'logo', { picture: text() })
export const shopLogoUid = 'logo'

/** The shop's own picture as a data URL. */
export const shopLogo = (shop: ShopController): string | undefined =>
  shop.docs.get(shopLogos, shopLogoUid)?.picture || undefined

/** A receipt without a logo of its own shows the shop's. */
export const withShopLogo = (shop: ShopController, receipt: ReceiptData): ReceiptData =>
  receipt.logo ? receipt : { ...receipt, logo: shopLogo(shop) }
