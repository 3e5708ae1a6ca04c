import { memoize } from '../database/memoize.ts'
import { type BusinessType, type Kind, kinds } from '../kinds.ts'
import {
  defaultProductFields,
  type ProductFieldKey,
  productFieldSwitches,
  productFieldSwitchesUid,
} from '../products/productFields.ts'
import {
  type ReturnPolicy,
  readReturnPolicy,
  returnPolicies,
  returnPolicyUid,
  unrestrictedPolicy,
} from '../sales/returns/returnPolicy.ts'
import type { ShopController } from './ShopController.ts'
import { fullCounterOff, readShopSettings, type ShopSettings, shopSettings, shopSettingsUid } from './shopSettings.ts'

const builtInSettings = readShopSettings()
const builtInPolicy = readReturnPolicy()

/** The account's kind; the general store until one is known. */
export const kindOf = (shop: ShopController): BusinessType => shop.businessKind ?? 'general'

/** What the shop's kind is called and what it can do. */
export const traitsOf = (shop: ShopController): Kind => kinds[kindOf(shop)]

const ofPlainCounter = memoize((settings: ShopSettings): ShopSettings => ({ ...settings, ...fullCounterOff }))

/** As they apply to the shop's kind: without a full counter its options are off, whatever is built in or stored. */
export function settingsOf(shop: ShopController): ShopSettings {
  const settings = shop.docs.get(shopSettings, shopSettingsUid) ?? builtInSettings
  return traitsOf(shop).hasFullCounter ? settings : ofPlainCounter(settings)
}

/** Kinds without a policy of their own take goods back without conditions. */
export const returnPolicyOf = (shop: ShopController): ReturnPolicy =>
  traitsOf(shop).hasReturnPolicy
    ? (shop.docs.get(returnPolicies, returnPolicyUid) ?? builtInPolicy)
    : unrestrictedPolicy

/** The switched-on optional fields of products and articles. */
export const productFieldsOf = (shop: ShopController): readonly string[] =>
  shop.docs.get(productFieldSwitches, productFieldSwitchesUid)?.on ?? defaultProductFields(kindOf(shop))

export const hasProductField = (shop: ShopController, key: ProductFieldKey): boolean =>
  productFieldsOf(shop).includes(key)
