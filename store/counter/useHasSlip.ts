import { useShop } from '../../core/shop/useShop.ts'
import { useNarrowerThan } from '../../kit/frame/widths.ts'
import { isDesktopViewOn } from '../../shell/desktop/useDesktopView.ts'

/** Whether the side panel is shown: in the desktop view, when the window is wide enough. */
export function useHasSlip(): boolean {
  const isWide = !useNarrowerThan(1100)
  return useShop(isDesktopViewOn) && isWide
}
