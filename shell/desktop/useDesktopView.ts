import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { useNarrowerThan } from '../../kit/frame/widths.ts'
import { desktopViewApplies } from './desktopViewApplies.ts'

/** Whether the desktop view is what the user sees. */
export function useDesktopView(): boolean {
  const isOn = useShop((shop) => desktopViewApplies(kindOf(shop), shop.prefs.flag('pc_view_v1')))
  return !useNarrowerThan(900) && isOn
}
