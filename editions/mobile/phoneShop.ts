import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import { type ImeiRecord, imeiUnits, unitNumberKey } from '#core/serials/imeiRecord.ts'
import { checkImeiRules, type ImeiCheck, unitNumberWord, usesSerials } from '#core/serials/imeiRules.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import type { mobileData } from './data.ts'

/** The mobile shop's operations. */
export const mobileCalls = (shop: ShopController) => shop.calls<typeof mobileData>('mobile')

/** Whether the shop knows its units by serial numbers: a computer shop with this module as an add-on. */
export const hasSerials = (shop: ShopController): boolean => usesSerials(kindOf(shop))

/** "IMEI", or "Serial #". */
export const numberWord = (shop: ShopController): string => unitNumberWord(hasSerials(shop))

/** "IMEI 356789012345678" */
export const unitNumberText = (shop: ShopController, unit: Pick<ImeiRecord, 'imei'>): string =>
  `${numberWord(shop)} ${unit.imei}`

/** The units that have one of these numbers, the newest first. */
export const unitsNumbered = (shop: ShopController, ...numbers: string[]): ImeiRecord[] =>
  numbers.map(unitNumberKey).flatMap((key) => (key ? shop.docs.of(imeiUnits).where('number', key) : []))

/** Whether what was paid for a unit did not pass through the drawer. */
export const isPaidByBank = (shop: ShopController, { pbId }: Pick<ImeiRecord, 'pbId'>): boolean =>
  shop.docs.get(purchaseBills, pbId)?.method === 'bank'

/** A number can only be checked against all units. */
export const allUnitsLoaded = (shop: ShopController) => shop.until(() => shop.docs.loaded(imeiUnits))

/** Why a unit with these numbers cannot come into stock; empty when it can. */
export const imeiProblem = (shop: ShopController, check: Omit<ImeiCheck, 'serials'>): string =>
  checkImeiRules({ ...check, serials: hasSerials(shop) }, unitsNumbered(shop, check.imei, check.imei2 ?? ''))

export const shopName = (shop: ShopController): string => shop.prefs.businessName || 'Mobile Shop'
