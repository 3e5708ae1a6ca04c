import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, strictFlag, whenMissing, within } from '#core/database/field.ts'
import { usualThanks } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { letterheadOf, nameList, profileFields, settingsDocument } from '#editions/shared/settings/settingsDocument.ts'
import { type StaffSource, staffReader } from '#editions/shared/staff/staff.ts'

/** Every choice that holds for the whole restaurant. The server reads it for the guests' page. */
export const restaurantSettings = settingsDocument('qd_cfg', {
  ...profileFields,
  tagline: whenMissing('Restaurant • Fast Food', looseText()),
  logo: looseText(),
  ntn: looseText(),
  wifiName: looseText(),
  wifiPass: looseText(),
  social: looseText(),
  designPrint: strictFlag(true),
  billFooter: whenMissing(usualThanks, looseText()),
  autoPrintKot: strictFlag(),
  autoPrintBill: strictFlag(),
  paperMm: within(50, 90, looseDecimal(80)),
  taxPct: within(0, 100, looseDecimal()),
  deliveryCharge: looseDecimal(),
  overdueMin: looseInteger(15),
  adminPin: looseText(),
  qrKey: looseText(),
  kitchen: strictFlag(true),
  qrOrders: strictFlag(true),
  riders: strictFlag(true),
  inventory: strictFlag(),
  purchasing: strictFlag(),
  readySound: strictFlag(true),
  cats: nameList(['Deals', 'Burgers', 'Pizza', 'Rice', 'Karahi', 'BBQ', 'Tandoor', 'Sides', 'Wraps', 'Drinks']),
  stations: nameList(['Kitchen', 'Fry', 'Grill', 'Tandoor', 'Drinks']),
  sections: nameList(['Indoor', 'Outdoor']),
  expCats: nameList(['Gas', 'Bijli', 'Salary', 'Rent', 'Sabzi', 'Packing', 'Repair', 'Fuel', 'Other']),
})

export type RestaurantSettings = DocOf<typeof restaurantSettings>

export const restaurantSettingsOf = (source: StaffSource): RestaurantSettings =>
  staffReader(source).settings(restaurantSettings)

/** Who the restaurant is on its papers. */
export function restaurantHead(shop: ShopController) {
  const settings = restaurantSettingsOf(shop)
  return { ...letterheadOf(shop, settings), tagline: settings.tagline, logo: settings.logo || shopLogo(shop) }
}

export const paperClass = ({ paperMm }: RestaurantSettings) => (paperMm <= 62 ? '58mm' : '80mm')

/** The names of a settings list followed by those that only records carry, each once. */
export const withOthers = (listed: readonly string[], used: readonly string[]): string[] =>
  [...new Set([...listed, ...used])].filter(Boolean)
