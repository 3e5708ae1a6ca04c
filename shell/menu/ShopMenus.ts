import type { ShortcutMenu } from '#kit/shortcuts/shortcuts.ts'
import type { MenuEntry } from './MenuEntry.ts'

/** The entries of higher folders that the shell's own homes and settings lead to. */
export type ShellLink =
  | 'counter'
  | 'counterSettings'
  | 'salesList'
  | 'creditNotes'
  | 'products'
  | 'reorder'
  | 'expiry'
  | 'customers'
  | 'suppliers'
  | 'udhaarReminders'
  | 'dayClosing'
  | 'profitLoss'

/** Where a figure, an alert or a reminder leads. */
export type EntryLink = MenuEntry | ShellLink

interface HomeTiles {
  quickActions: readonly MenuEntry[]
  overview: readonly MenuEntry[]
  more: readonly MenuEntry[]
}

interface DrawerSection {
  title: string
  rows: readonly MenuEntry[]
  /** the keys of these rows' screens, which come along when another kind gets them as an add-on module */
  shortcuts?: readonly ShortcutMenu[]
}

/**
 * Where the entries stand in the menus of a kind that works in the general shell. A menu with other words for an entry
 * says so in its place: `{ ...entries.dayClosing, label: 'Closing' }`.
 */
export interface ShopMenus {
  /** all that can be opened, also what no menu lists */
  entries: Readonly<Record<ShellLink, MenuEntry>>
  /** the pages beside the home that stay open while others are shown */
  tabs: readonly MenuEntry[]
  /** the raised button among the tabs, where it is not the counter */
  centreButton?: MenuEntry
  /** what the shop does most: the button that is always in reach */
  newSale: MenuEntry
  /** the button beside it in the desktop view */
  secondAction: MenuEntry
  /** where the chips of the desktop dashboard lead */
  dashboardPages: Readonly<Record<'stock' | 'khata' | 'reports', MenuEntry>>
  tiles: HomeTiles
  /** the tiles of the desktop dashboard, where they differ */
  desktopTiles?: HomeTiles
  /** the desktop view's side menu, after the dashboard */
  sideMenu: readonly MenuEntry[]
  /** the kind's own part of the drawer; other kinds can get it as an add-on module */
  ownSection?: DrawerSection
  /** the part of the drawer that all shops with goods have */
  commonSection?: DrawerSection
  /** the keys that the desktop view's foot bar shows while the counter is open */
  counterShortcuts?: ShortcutMenu
  /** the keys of the kind's screens, as the list of shortcuts shows them */
  shortcuts: readonly ShortcutMenu[]
}

export const desktopTiles = (menus: ShopMenus): HomeTiles => menus.desktopTiles ?? menus.tiles
