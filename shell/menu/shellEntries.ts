/*
 * Declares the entries that do not depend on a business type. Six of them open a screen, whose
 * module is imported only when its function is called, so building the menu does not load those
 * pages. The seventh, cloudSync, acts on the shop directly.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { notice } from '#kit/overlays/notice.ts'
import { menuEntries } from './MenuEntry.ts'

function tellAndSync(shop: ShopController): void {
  // Comes first, so the user reads the state of the sync as it was before this run.
  notice(shop.sync.text)
  // The run is not awaited, so the press returns at once and its outcome is not reported here.
  void syncNow(shop)
}

/** What every kind has: the pages of the shell and of the folders below it. */
export const shellEntries = menuEntries({
  settings: {
    icon: 'settings',
    label: 'Settings',
    title: 'settings',
    screen: async () => (await import('../settings/SettingsScreen.tsx')).SettingsScreen,
  },
  support: {
    icon: 'phone',
    label: 'Help / Support',
    screen: async () => (await import('../support/HelpSupportScreen.tsx')).HelpSupportScreen,
  },
  cloudSync: { icon: 'cloud', label: 'Cloud Sync', run: tellAndSync },
  backup: {
    icon: 'backup',
    label: 'Backup',
    screen: async () => (await import('../settings/BackupScreen.tsx')).BackupScreen,
  },
  barcodes: {
    icon: 'barcode',
    label: 'Barcodes',
    switch: 'barcode',
    screen: async () => (await import('#documents/labels/BarcodeTagsScreen.tsx')).BarcodeTagsScreen,
  },
  printer: {
    icon: 'printer',
    label: 'Printer',
    switch: 'printer',
    screen: async () => (await import('#documents/print/PrinterSettingsScreen.tsx')).PrinterSettingsScreen,
  },
  wifiSync: {
    icon: 'wifi',
    label: 'WiFi Sync',
    screen: async () => (await import('#lan/screens/WifiSyncScreen.tsx')).WifiSyncScreen,
  },
})
