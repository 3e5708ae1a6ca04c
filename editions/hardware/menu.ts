import { counterKeys } from '#editions/shopTemplate/counter/counterKeys.ts'
import { booksEntries, demoEntry } from '#editions/shopTemplate/menu.ts'
import { menuEntries } from '#shell/menu/MenuEntry.ts'
import { hardwareDb } from './kind.ts'

export const entries = menuEntries({
  ...booksEntries,
  dash: { ...booksEntries.dash, screen: async () => (await import('./home/HardwareDashboard.tsx')).HardwareDashboard },
  rep: {
    ...booksEntries.rep,
    screen: async () => (await import('./reports/HardwareReportsScreen.tsx')).HardwareReportsScreen,
  },
  set: {
    ...booksEntries.set,
    screen: async () => (await import('./settings/HardwareSettingsScreen.tsx')).HardwareSettingsScreen,
  },
  items: { ...booksEntries.items, icon: 'bricks' },
  cust: {
    ...booksEntries.cust,
    icon: 'thekedar',
    label: 'Thekedar / Udhaar',
    screen: async () => (await import('./khata/ThekedarKhataScreen.tsx')).ThekedarKhataScreen,
  },
  rate: {
    icon: 'rate_board',
    label: 'Aaj ka Rate',
    screen: async () => (await import('./rates/HardwareRateChangeScreen.tsx')).HardwareRateChangeScreen,
  },
  shade: {
    icon: 'paint_shade',
    label: 'Paint Shade',
    screen: async () => (await import('./shades/PaintShadeScreen.tsx')).PaintShadeScreen,
  },
  exp: {
    icon: 'expense',
    label: 'Kharche',
    screen: async () => (await import('./expenses/HardwareExpensesScreen.tsx')).HardwareExpensesScreen,
  },
  close: {
    icon: 'closing',
    label: 'Day Closing',
    screen: async () => (await import('./closing/HardwareDayClosingScreen.tsx')).HardwareDayClosingScreen,
  },
  calc: {
    icon: 'calculator',
    label: 'Maal Calculator',
    screen: async () => (await import('./calculator/MaterialCalculatorScreen.tsx')).MaterialCalculatorScreen,
  },
  del: {
    ...booksEntries.del,
    screen: async () => (await import('./deliveries/DeliveriesScreen.tsx')).DeliveriesScreen,
  },
  demo: demoEntry(
    'Bismillah Hardware & Paint ki misal: items, thekedar, supplier, quotation aur bills ban jayen ge.',
    (shop) => hardwareDb(shop).loadHardwareDemo(),
  ),
})

export const counterShortcuts = counterKeys('Hardware ka counter', {
  search: ['hw.search', 'Item search'],
  party: ['hw.party', 'Customer'],
  rate: ['hw.rate', 'Rate'],
  udhaar: ['hw.udhaar', 'Udhaar'],
  delivery: ['hw.delivery', 'Delivery'],
  disc: ['hw.disc', 'Discount'],
  qty: ['hw.qty', 'Miqdar'],
  unit: ['hw.unit', 'Unit'],
  given: ['hw.given', 'Cash diya'],
  hold: ['hw.hold', 'Bill hold'],
  held: ['hw.held', 'Ruke hue bills'],
  save: ['hw.save', 'Save + Print'],
  wa: ['hw.wa', 'WhatsApp'],
  quote: ['hw.quote', 'Quotation'],
  clear: ['hw.clear', 'Sab hatayein'],
})
