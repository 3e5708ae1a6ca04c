import type { ShopController } from '#core/shop/ShopController.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import { useIsPhone } from '#kit/frame/widths.ts'

/** Whether the kind has a desktop view and the user has it switched on, however wide the window is. */
export const isDesktopViewOn = (shop: ShopController): boolean =>
  traitsOf(shop).hasDesktopView && shop.prefs.flag('pc_view_v1')

/** Whether the desktop view is what the user sees. */
export function useDesktopView(): boolean {
  const isOn = useShop(isDesktopViewOn)
  return !useIsPhone() && isOn
}
