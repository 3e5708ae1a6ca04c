import { shortcutMenu } from '../../../kit/keyboard/shortcuts.ts'
import { menuEntries } from '../../../shell/menu/MenuEntry.ts'

export const saleEntries = menuEntries({
  mobileSale: { icon: 'phone', label: 'Mobile Sale', switch: 'sale' },
  accessories: { icon: 'accessories', label: 'Accessories' },
  warranty: { icon: 'warranty', label: 'Warranty', switch: 'warranty' },
  mobileLoad: { icon: 'sim', label: 'Load / SIM', switch: 'load' },
  mobileSettings: { icon: 'printer', label: 'Mobile Shop Settings', switch: 'settings', isNew: true },
})

export const mobileSaleShortcuts = shortcutMenu('Mobile Sale', 'Mobile ka bill banate waqt', {
  'mob.help': ['Keyboard shortcuts', 'F1'],
  'mob.unit': ['Mobile (IMEI) chunein', 'Alt+M'],
  'mob.extra': ['Accessory chunein', 'Alt+A'],
  'mob.hold': ['Hold', 'Alt+H'],
  'mob.recall': ['Ruka hua bill kholein', 'Alt+R'],
  'mob.bill': ['Bill banayein', 'Ctrl+S'],
})
