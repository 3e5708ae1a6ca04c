/*
 * Supplies the menu entries that the shell adds, as plain data in a fixed list. An entry carries
 * either a `screen` or a `run`. A `screen` is a function around a dynamic import, so its module is
 * asked for when that function is called and not when the menu is built.
 */
import type { ShopController } from '../../core/shop/ShopController.ts'
import { syncNow } from '../../core/sync/runs/sync.ts'
import { notice } from '../../kit/overlays/notice.ts'
import type { MenuEntry } from './MenuEntry.ts'

function tellAndSync(shop: ShopController): void {
  // The text is read before the new run starts, so the notice tells how the sync stood at the
  // press.
  notice(shop.sync.text)
  // Not awaited, so the menu entry is done at once while the run goes on.
  void syncNow(shop)
}

/** What the shell itself adds to the menus. */
export const shellMenu: readonly MenuEntry[] = [
  {
    id: 'settings',
    icon: 'settings',
    label: 'Settings',
    screen: async () => (await import('../settings/SettingsScreen.tsx')).SettingsScreen,
  },
  {
    id: 'support',
    icon: 'phone',
    label: 'Help / Support',
    screen: async () => (await import('../support/HelpSupportScreen.tsx')).HelpSupportScreen,
  },
  { id: 'cloudSync', icon: 'cloud', label: 'Cloud Sync', run: tellAndSync },
  {
    id: 'backup',
    icon: 'backup',
    label: 'Backup',
    screen: async () => (await import('../settings/BackupScreen.tsx')).BackupScreen,
  },
  {
    id: 'barcodes',
    icon: 'barcode',
    label: 'Barcodes',
    screen: async () => (await import('../../documents/labels/BarcodeTagsScreen.tsx')).BarcodeTagsScreen,
  },
  {
    id: 'printer',
    icon: 'printer',
    label: 'Printer',
    screen: async () => (await import('../../documents/print/PrinterSettingsScreen.tsx')).PrinterSettingsScreen,
  },
]
