/*
 * Answers whether the user at work may do something, and falls back on the Admin PIN when his own
 * rights are not enough. `permit` joins the two steps, and its result tells the caller which of
 * them let the user through. `switchStaffUser` ends the session so that another user can log in.
 */
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { askSecret, useCurrentUser } from '#editions/shared/staff/StaffGate.tsx'
import { inform, notice } from '#kit/overlays/notice.ts'
import { restaurantCalls } from '../calls.ts'
import {
  adminDigests,
  currentStaffUser,
  hasStaffPermission,
  type Permission,
  restaurantStaff,
  type StaffUser,
  staffUsers,
} from './staffUser.ts'

/** The user at work. Screens are shown only while there is one. */
export const useStaffUser = (): StaffUser | undefined => useCurrentUser(restaurantStaff)

export const usePermission = (key: Permission): boolean => hasStaffPermission(useStaffUser(), key)

export const wrongPin = 'PIN ghalat hai'

export const askAdminPin = (purpose: string, digests: readonly string[]): Promise<boolean> =>
  askSecret({ title: 'Admin PIN', purpose, digests, isPin: true, wrong: wrongPin })

export async function requireAdminPin(shop: ShopController, reason: string): Promise<boolean> {
  // An owner is not asked for a PIN. With nobody at work the role is undefined, and the PIN
  // decides.
  if (currentStaffUser(shop)?.role === 'owner') return true
  const digests = adminDigests(shop)
  // Without a digest no PIN could match, so the user gets a notice instead of a prompt.
  if (digests.length > 0) return askAdminPin(reason, digests)
  notice(`${reason}. Settings mein Admin PIN set karein.`, true)
  return false
}

/** The permission first, then the Admin PIN. None when the user may not; else `hasAdminPin` is for the operation. */
export async function permit(
  shop: ShopController,
  key: Permission,
  reason: string,
): Promise<{ hasAdminPin: boolean } | undefined> {
  // The user's own permission suffices, so `hasAdminPin` stays false and the operation can still
  // check that permission.
  if (hasStaffPermission(currentStaffUser(shop), key)) return { hasAdminPin: false }
  return (await requireAdminPin(shop, reason)) ? { hasAdminPin: true } : undefined
}

/**
 * `{ hasAdminPin: false }` is an object and so counts as true here; only undefined means no.
 */
export const confirmItemDelete = async (shop: ShopController): Promise<boolean> =>
  !!(await permit(shop, 'delete_item', 'Cashier item delete nahi kar sakta – Admin PIN zaroori'))

export async function switchStaffUser(shop: ShopController): Promise<void> {
  // With no active user there would be nobody to log in after the logout.
  if (shop.docs.of(staffUsers).rows.some(({ active }) => active)) accepted(await restaurantCalls(shop).logOut())
  else inform('Pehle Users & Roles mein staff (Cashier / Kitchen / Rider) banayein')
}
