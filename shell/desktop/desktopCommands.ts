import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import type { Command } from '#kit/command.ts'
import { shortcutMenu, useShortcutList } from '#kit/shortcuts/shortcuts.ts'
import { tileName, tileShortcuts } from '#kit/shortcuts/useCommandKeys.ts'
import { uiText } from '#kit/texts/uiText.ts'
import { useEditions } from '../Edition.ts'
import { openHome } from '../main/shellButtons.ts'
import { shortcutMenusOf } from '../menu/drawerMenu.ts'
import { withTitle } from '../menu/MenuEntry.ts'
import { desktopTiles } from '../menu/ShopMenus.ts'
import { useMenu, useShopMenus } from '../menu/useMenu.ts'

export const desktopShortcuts = {
  ...shortcutMenu('Desktop view', 'Har screen par, aur dashboard par', {
    'pc.search': ['Search', 'Ctrl+K'],
    'pc.home': ['Dashboard', 'Alt+D'],
    'pc.tsale': ['Nayi sale', 'Alt+N'],
    'pc.stock': ['Stock', 'Alt+S'],
    'pc.khata': ['Khata', 'Alt+K'],
    'pc.reports': ['Reports', 'Alt+R'],
  }),
  inShell: true,
}

interface DashboardPage {
  /** the id of its shortcut */
  id: (typeof desktopShortcuts.actions)[number]['id']
  label: string
  open: () => void
}

/** The rows of the side menu, the dashboard first. */
export function useSideCommands(): Command[] {
  const language = useShop(({ prefs }) => prefs.language)
  const rows = useShopMenus().sideMenu.map((entry) => withTitle(entry, language))
  const dashboard = { id: 'home', icon: 'dashboard', label: uiText('dashboard', language), open: openHome }
  return [dashboard, ...useMenu().commands(rows)]
}

/** The dashboard's tiles, in the order of their function keys. */
export const useTileCommands = (): Command[] => useMenu().commands(desktopTiles(useShopMenus()).quickActions)

/** The dashboard's page chips. */
export function usePageCommands(): DashboardPage[] {
  const { newSale, dashboardPages } = useShopMenus()
  const { opener } = useMenu()
  const pages = [
    ['pc.home', 'Home', openHome],
    ['pc.tsale', 'Sale', opener(newSale)],
    ['pc.stock', 'Stock', opener(dashboardPages.stock)],
    ['pc.khata', 'Khata', opener(dashboardPages.khata)],
    ['pc.reports', 'Reports', opener(dashboardPages.reports)],
  ] as const
  return pages.flatMap(([id, label, open]) => (open ? { id, label, open } : []))
}

/** Hands the kit the shortcuts that this shop has, its tiles by their names. */
export function useShopShortcuts(desktop: boolean): void {
  const features = useShop((shop) => shop.features)
  const shortcuts = shortcutMenusOf(useEditions(), useShop(kindOf), features)
  const pages = usePageCommands()
  const tiles = useTileCommands()
  useShortcutList(desktop ? [desktopShortcuts, tileShortcuts, ...shortcuts] : shortcuts, (action, menu) => {
    if (menu === tileShortcuts) return tileName(tiles, action)
    const isMissing =
      menu === desktopShortcuts && action.id !== 'pc.search' && !pages.some(({ id }) => id === action.id)
    return isMissing ? undefined : action.label
  })
}
