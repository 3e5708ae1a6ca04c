import { productEntries } from '#editions/generalStore/products/menu.ts'
import { shortcutMenu } from '#kit/shortcuts/shortcuts.ts'
import { menuEntries, openEntry } from '#shell/menu/MenuEntry.ts'

export const saleEntries = menuEntries({
  mobileSale: {
    icon: 'phone',
    label: 'Mobile Sale',
    switch: 'sale',
    screen: async () => (await import('./MobileCounterScreen.tsx')).MobileCounterScreen,
  },
  accessories: { icon: 'accessories', label: 'Accessories', run: () => openEntry(productEntries.products) },
  warranty: {
    icon: 'warranty',
    label: 'Warranty',
    switch: 'warranty',
    screen: async () => (await import('../repairs/WarrantyScreen.tsx')).WarrantyScreen,
  },
  mobileLoad: {
    icon: 'sim',
    label: 'Load / SIM',
    switch: 'load',
    screen: async () => (await import('../loads/MobileLoadsScreen.tsx')).MobileLoadsScreen,
  },
  mobileSettings: {
    icon: 'printer',
    label: 'Mobile Shop Settings',
    switch: 'settings',
    isNew: true,
    run: async () => (await import('../settings/openMobileSettings.tsx')).openMobileSettings(),
  },
})

export const mobileSaleShortcuts = shortcutMenu('Mobile Sale', 'Mobile ka bill banate waqt', {
  'mob.help': ['Keyboard shortcuts', 'F1'],
  'mob.unit': ['Mobile (IMEI) chunein', 'Alt+M'],
  'mob.extra': ['Accessory chunein', 'Alt+A'],
  'mob.hold': ['Hold', 'Alt+H'],
  'mob.recall': ['Ruka hua bill kholein', 'Alt+R'],
  'mob.bill': ['Bill banayein', 'Ctrl+S'],
})
