import type { BusinessType } from '../kinds.ts'
import {
  defaultProductFields,
  type ProductFieldKey,
  productFieldSwitches,
  productFieldSwitchesUid,
} from '../products/productFields.ts'
import {
  openPolicy,
  type ReturnPolicy,
  readReturnPolicy,
  returnPolicies,
  returnPolicyUid,
} from '../sales/returns/returnPolicy.ts'
import type { ShopController } from './ShopController.ts'
import { readShopSettings, type ShopSettings, shopSettings, shopSettingsUid } from './shopSettings.ts'

const builtInSettings = readShopSettings()
const builtInPolicy = readReturnPolicy()

/** The account's kind; the general store until one is known. */
export const kindOf = (shop: ShopController): BusinessType => shop.businessKind ?? 'general'

export const settingsOf = (shop: ShopController): ShopSettings =>
  shop.docs.get(shopSettings, shopSettingsUid) ?? builtInSettings

/** The garment shop's own policy; other shops take goods back without conditions. */
export const returnPolicyOf = (shop: ShopController): ReturnPolicy =>
  kindOf(shop) === 'garments' ? (shop.docs.get(returnPolicies, returnPolicyUid) ?? builtInPolicy) : openPolicy

/** The switched-on optional fields of products and articles. */
export const productFieldsOf = (shop: ShopController): readonly string[] =>
  shop.docs.get(productFieldSwitches, productFieldSwitchesUid)?.on ?? defaultProductFields(kindOf(shop))

export const hasProductField = (shop: ShopController, key: ProductFieldKey): boolean =>
  productFieldsOf(shop).includes(key)
