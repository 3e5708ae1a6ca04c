import { docFamily } from './docFamily.ts'
import { integer, text } from './field.ts'

/** Who the account is. The business kind, once chosen, never changes. */
export const shopProfiles = docFamily('profile', 'main', {
  shopName: text(),
  ownerName: text(),
  mobile: text(),
  city: text(),
  email: text(),
  businessType: text(),
  createdAt: integer(),
})

export type ShopProfile = ReturnType<typeof shopProfiles.read>
