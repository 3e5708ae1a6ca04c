import type { ShopController } from './ShopController.ts'

/** Bills carry the shop's name on every device of the account, also on one where nobody typed it. */
export async function fillHeader({ prefs, profile }: ShopController): Promise<void> {
  if (prefs.text('business_name') || !profile?.shopName.trim()) return
  const { businessAddress, businessPhone, currencySymbol } = prefs
  const { shopName, city, mobile } = profile
  await prefs.saveBusinessProfile(
    shopName.trim(),
    city.trim() || businessAddress,
    mobile.trim() || businessPhone,
    currencySymbol,
  )
}
