import { formatDate } from '#core/formats/dates.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import type { Command } from '#kit/command.ts'
import { WifiChip } from '#kit/menus/StatusChips.tsx'
import { TopBar } from '#kit/menus/TopBar.tsx'
import { openSearchPalette } from '#kit/shells/openSearchPalette.tsx'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { tileShortcuts } from '#kit/shortcuts/useCommandKeys.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { useEdition, useEditions } from '../Edition.ts'
import { useToday } from '../home/useToday.ts'
import { CloudSyncChip, useWifiState } from '../main/CloudSyncChip.tsx'
import { openMainDrawer } from '../main/MainDrawer.tsx'
import { useNewSale } from '../main/shellButtons.ts'
import type { ShellNavigation } from '../main/useShellNavigation.tsx'
import { drawerMenu } from '../menu/drawerMenu.ts'
import { useRecordOpeners } from '../menu/recordScreens.tsx'
import { desktopTiles } from '../menu/ShopMenus.ts'
import { useMenu, useShopMenus } from '../menu/useMenu.ts'
import { desktopShortcuts, usePageCommands } from './desktopCommands.ts'
import { paletteMenu } from './paletteMenu.ts'
import { searchPaletteResults } from './searchPaletteResults.ts'

interface Props {
  at: ShellNavigation
  side: readonly Command[]
}

export function DesktopTopBar({ at, side }: Props) {
  const tileKeys = useShortcutLabels(tileShortcuts)
  const labelOf = useShortcutLabels(desktopShortcuts)
  const [further] = useMenu().commands([useShopMenus().secondAction])
  const wifi = useWifiState()
  const sale = useNewSale()
  const search = usePalette(side)
  const isHome = at.tab === 'home' && !at.covered
  const pages = usePageCommands().map(({ id, open }) => [id, isHome ? open : undefined])
  useShortcuts(desktopShortcuts, { 'pc.search': search, ...Object.fromEntries(pages) })
  return (
    <TopBar
      leading={<Button size="small" icon="menu" iconOnly label="Menu" onPress={openMainDrawer} />}
      search={{ hint: 'Bill, customer, item ya menu', shortcut: labelOf('pc.search'), onOpen: search }}
      date={formatDate(useToday().start, 'd MMM yyyy')}
    >
      {wifi.linked !== undefined && <WifiChip wifi={wifi} />}
      <CloudSyncChip />
      {further && <Button size="small" icon={further.icon} label={further.label} onPress={further.open} />}
      {sale && (
        <Button
          kind="primary"
          size="small"
          icon="add"
          label={sale.label}
          end={isHome && <KeyCap keys={tileKeys('pc.f1')} light />}
          onPress={sale.open}
        />
      )}
    </TopBar>
  )
}

/** Opens the search over menus and records. */
function usePalette(side: readonly Command[]): () => void {
  const shop = useShopController()
  const { quickActions, overview, more } = desktopTiles(useShopMenus())
  const { commands } = useMenu()
  const openers = useRecordOpeners()
  const { search } = useEdition()
  const editions = useEditions()
  return () => {
    const drawer = drawerMenu(editions, kindOf(shop), shop.features, shop).flatMap((section) => section.commands)
    const menu = paletteMenu({ side, tiles: commands(quickActions), more: commands([...overview, ...more]), drawer })
    void openSearchPalette({
      title: 'Search',
      hint: 'Bill, customer, item ya menu',
      find: (text) => searchPaletteResults(shop, menu, openers, text, search),
      none: (text) => `"${text}" nahi mila`,
    })
  }
}
