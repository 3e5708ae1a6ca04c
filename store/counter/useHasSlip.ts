import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { useNarrowerThan } from '../../kit/frame/widths.ts'
import { desktopViewApplies } from '../../shell/desktop/desktopViewApplies.ts'

/** Whether the bill's sum stands beside the counter: in the desktop view, where the window has room for it. */
export function useHasSlip(): boolean {
  const isWide = !useNarrowerThan(1100)
  return useShop((shop) => desktopViewApplies(kindOf(shop), shop.prefs.flag('pc_view_v1'))) && isWide
}
