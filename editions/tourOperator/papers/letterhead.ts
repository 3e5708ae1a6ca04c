import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { agencySettings } from '../access/settings.ts'

// Until the agency profile is saved, papers show what was typed at sign-up.

export const agencyDisplayName = (shop: ShopController): string =>
  settingsOf(shop, agencySettings).agency_name || shop.prefs.businessName

export const agencyAddressLine = (shop: ShopController): string =>
  settingsOf(shop, agencySettings).agency_address || shop.prefs.businessAddress

export const agencyPhoneLine = (shop: ShopController): string =>
  settingsOf(shop, agencySettings).agency_phone || shop.prefs.text('business_phone')

/** Its licence, website and e-mail, as far as they are typed in the settings. */
export function agencyOnlineLine(shop: ShopController, between = '  •  '): string {
  const { agency_license, agency_website, agency_email } = settingsOf(shop, agencySettings)
  return [agency_license && `License ${agency_license}`, agency_website, agency_email].filter(Boolean).join(between)
}
