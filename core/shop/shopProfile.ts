import { docFamily } from '../database/documents/docFamily.ts'
import { upsertDoc } from '../database/documents/documents.ts'
import { integer, text } from '../database/field.ts'
import type { Tx } from '../database/Tx.ts'
import type { ShopController } from './ShopController.ts'

/** Who the account is. The business kind, once chosen, never changes. */
export const shopProfiles = docFamily(
  'profile',
  'main',
  {
    shopName: text(),
    ownerName: text(),
    mobile: text(),
    city: text(),
    email: text(),
    businessType: text(),
    createdAt: integer(),
  },
  { onRestore: 'revive' },
)

export type ShopProfile = ReturnType<typeof shopProfiles.read>

type NewProfile = Omit<ShopProfile, 'uid' | 'updatedAt'>

/**
 * Writes who the account is, and the header lines of its bills. The business kind is chosen once: a profile that has
 * one stays as it is, and one that the server already holds is never written over by a device that had none.
 */
export function saveProfile(tx: Tx, profile: NewProfile): void {
  const stored = tx.getDoc('profile', 'main')
  if (stored?.data.businessType) return
  upsertDoc(tx, shopProfiles.write(profile, 'main'), !stored)
  const name = profile.shopName.trim()
  if (!name) return
  tx.setPreference('business_name', name)
  if (profile.city.trim()) tx.setPreference('business_address', profile.city.trim())
  if (profile.mobile.trim()) tx.setPreference('business_phone', profile.mobile.trim())
}

/** Copies the shop's name from the profile to the receipt header, on a device where nobody has typed one. */
export async function fillReceiptHeader({ prefs, profile }: ShopController): Promise<void> {
  if (prefs.get('business_name') !== undefined || !profile?.shopName.trim()) return
  const { businessAddress, businessPhone } = prefs
  const { shopName, city, mobile } = profile
  await prefs.set({
    business_name: shopName.trim(),
    business_address: city.trim() || businessAddress,
    business_phone: mobile.trim() || businessPhone,
  })
}
