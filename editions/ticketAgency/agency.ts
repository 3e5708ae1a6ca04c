import { dotted } from '#core/formats/texts.ts'
import { kinds } from '#core/kinds.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { letterheadOf, settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { useCurrentUser } from '#editions/shared/staff/StaffGate.tsx'
import { currentUser, hasRight, requireRight } from '#editions/shared/staff/staff.ts'
import type { ticketAgencyData } from './data.ts'
import { ledgerOf } from './ledger/AgencyLedger.ts'
import { agencyProfile } from './settings/profile.ts'
import { agencyStaff, isMd, type Right, seesProfit } from './staff/agencyUser.ts'

// How the agency's screens reach its operations, its books and the user at work.

export const agencyCalls = (shop: ShopController) => shop.calls<typeof ticketAgencyData>('airvane')

/** What the user at work may do and see; nothing while nobody is signed in. */
export function accessOf(shop: ShopController) {
  const user = currentUser(shop, agencyStaff)
  return {
    isMd: !!user && isMd(user),
    can: (right: Right) => hasRight(agencyStaff, user, right),
    seesProfit: seesProfit(shop),
  }
}

/** Ends the press with an error notice unless the user has the right. */
export const requirePermission = (shop: ShopController, right: Right) => requireRight(shop, agencyStaff, right)

/** All that a screen needs. It draws again when a record, the profile or the user changes. */
export function useAgency() {
  const shop = useShopController()
  const ledger = useShop(ledgerOf)
  const user = useCurrentUser(agencyStaff)
  return { shop, ledger, profile: ledger.records.profile, user, ...accessOf(shop) }
}

/** The company as its papers name it. What its profile leaves empty is taken from the sign-up. */
export function companyOf(shop: ShopController) {
  const { company, address, phones, email, licence, bank } = settingsOf(shop, agencyProfile)
  const name = company || shop.profile?.shopName || kinds.airvane.title
  const tagline = dotted(kinds.airvane.tagline, licence && `Licence ${licence}`)
  return { ...letterheadOf(shop, { shop: name, tagline, address, phone: phones }), email, licence, bank }
}
