import type { DocOf } from '#core/database/documents/docFamily.ts'
import { integer, looseDecimal, mapOf, strictFlag, text } from '#core/database/field.ts'
import { memoize } from '#core/database/memoize.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsDocument, settingsOf } from '#editions/shared/settings/settingsDocument.ts'

/** The shop's own switches. All but `on` count only while `on` is set: read them through `mobileFeatures`. */
export const mobileSettings = settingsDocument(
  'imei',
  {
    kind: text('meta'),
    on: strictFlag(true),
    saleCopies: integer(2),
    repairCopies: integer(2),
    shopProfit: strictFlag(false),
    privacy: strictFlag(true),
    photos: strictFlag(true),
    iqrarAsk: strictFlag(true),
    pattern: strictFlag(true),
    checklist: strictFlag(true),
    keys: strictFlag(true),
    /** so many phones from one seller raise an alert; 0 for never */
    sellerAlertCount: integer(2),
  },
  'mob_set',
)

export type MobileShopSettings = DocOf<typeof mobileSettings>

const switchedOff = {
  saleCopies: 1,
  repairCopies: 1,
  shopProfit: false,
  privacy: false,
  photos: false,
  iqrarAsk: false,
  pattern: false,
  checklist: false,
  keys: false,
  sellerAlertCount: 0,
}

const inEffect = memoize((settings: MobileShopSettings) => (settings.on ? settings : { ...settings, ...switchedOff }))

/** The switches as they apply now. */
export const mobileFeatures = (shop: ShopController): MobileShopSettings => inEffect(settingsOf(shop, mobileSettings))

export const mobileExtraFeaturesOn = (shop: ShopController): boolean => mobileFeatures(shop).on

/** The commission on a load, in percent by network. */
export const loadSettings = settingsDocument('imei', { kind: text('meta'), loadPct: mapOf(looseDecimal()) }, 'mob_cfg')
