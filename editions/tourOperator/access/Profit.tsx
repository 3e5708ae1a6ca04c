import type { ReactNode } from 'react'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop } from '#core/shop/useShop.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { useShared } from '#kit/sharedValue.ts'
import { currentAgencyUser, isAdmin } from './agencyUser.ts'
import { isAgencyFeatureOn } from './features.ts'
import { agencySettings } from './settings.ts'
import { mdPasswordKey, staffSession } from './staffSession.ts'

/** Whether the user at work may see cost and profit: on a screen, on a paper or in a file. */
export function isCostVisible(shop: ShopController): boolean {
  const user = currentAgencyUser(shop)
  if (!user) return false
  const { md_pass } = settingsOf(shop, agencySettings)
  const isGuarded = isAgencyFeatureOn(shop, 'tk_md') && md_pass !== ''
  return !isGuarded || isAdmin(user) || staffSession.get().costVisibleTo === mdPasswordKey(user, md_pass)
}

export function useCostVisible(): boolean {
  useShared(staffSession)
  return useShop(isCostVisible)
}

/** Stands in the place of a figure that the user may not see. */
export const hiddenFigure = '••••'

/** A cost or a profit on a screen. */
export const Profit = ({ children }: { children: ReactNode }): ReactNode => (useCostVisible() ? children : hiddenFigure)
