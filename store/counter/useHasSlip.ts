import { useShop } from '../../core/shop/useShop.ts'
import { useNarrowerThan } from '../../kit/frame/widths.ts'
import { isDesktopViewOn } from '../../shell/desktop/useDesktopView.ts'

/** Whether the bill's sum stands beside the counter: in the desktop view, where the window has room for it. */
export function useHasSlip(): boolean {
  const isWide = !useNarrowerThan(1100)
  return useShop(isDesktopViewOn) && isWide
}
