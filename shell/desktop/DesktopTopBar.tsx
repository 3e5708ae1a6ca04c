import { formatDate } from '../../core/formats/dates.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { Button } from '../../kit/buttons/Button.tsx'
import type { Command } from '../../kit/command.ts'
import { KeyCap } from '../../kit/keyboard/KeyCap.tsx'
import { useShortcutLabels } from '../../kit/keyboard/shortcuts.ts'
import { useShortcuts } from '../../kit/keyboard/useShortcuts.ts'
import { TopBar } from '../../kit/menus/TopBar.tsx'
import { openSearchPalette } from '../../kit/shells/openSearchPalette.tsx'
import { useEdition } from '../Edition.ts'
import { useToday } from '../home/useToday.ts'
import { CloudSyncChip } from '../main/CloudSyncChip.tsx'
import { useNewSale } from '../main/useNewSale.ts'
import type { ShellNavigation } from '../main/useShellNavigation.tsx'
import { homeTiles, type MenuPlace } from '../menu/homeTiles.ts'
import { useMenu } from '../menu/useMenu.ts'
import { useRecordOpeners } from '../menu/useRecordOpeners.tsx'
import { paletteMenu } from './paletteMenu.ts'
import { searchPaletteResults } from './searchPaletteResults.ts'
import { usePageCommands } from './usePageCommands.ts'

interface Props {
  at: ShellNavigation
  side: readonly Command[]
}

/** The step besides a sale that should never be far away. */
const second: Record<'store' | 'wallet', MenuPlace> = {
  store: { id: 'exchange', icon: 'return', label: 'Bill wapsi' },
  wallet: { id: 'walletRecovery', icon: 'recovery', label: 'Wasooli' },
}

export function DesktopTopBar({ at, side }: Props) {
  const isWallet = useShop(kindOf) === 'easypaisa'
  const labelOf = useShortcutLabels()
  const [further] = useMenu().commands([second[isWallet ? 'wallet' : 'store']])
  const sale = useNewSale()
  const search = usePalette(side)
  const isHome = at.tab === 'home' && !at.covered
  const pages = usePageCommands().map(({ id, open }) => [id, isHome ? open : undefined])
  useShortcuts({ 'pc.search': search, ...Object.fromEntries(pages) })
  return (
    <TopBar
      search={{ hint: 'Bill, customer, item ya menu', shortcut: labelOf('pc.search'), onOpen: search }}
      date={formatDate(useToday().start, 'd MMM yyyy')}
    >
      <CloudSyncChip />
      {further && <Button size="small" icon={further.icon} label={further.label} onPress={further.open} />}
      {sale && (
        <Button
          kind="primary"
          size="small"
          icon="add"
          label={sale.label}
          end={isHome && <KeyCap keys={labelOf('pc.f1')} light />}
          onPress={sale.open}
        />
      )}
    </TopBar>
  )
}

/** Opens the search over menus and records. */
function usePalette(side: readonly Command[]): () => void {
  const shop = useShopController()
  const kind = useShop(kindOf)
  const { commands } = useMenu()
  const openers = useRecordOpeners()
  const { search } = useEdition()
  return () => {
    const { quickActions, overview, more } = homeTiles(kind, true)
    const menu = paletteMenu({ side, tiles: commands(quickActions), more: commands([...overview, ...more]) })
    void openSearchPalette({
      title: 'Search',
      hint: 'Bill, customer, item ya menu',
      find: (text) => searchPaletteResults(shop, menu, openers, text, search),
      none: (text) => `"${text}" nahi mila`,
    })
  }
}
