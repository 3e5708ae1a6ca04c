import type { ShopController } from '#core/shop/ShopController.ts'
import { addDemo } from '#editions/shared/settings/demoActions.ts'
import { type MenuEntry, menuEntries } from '#shell/menu/MenuEntry.ts'

/**
 * The entries whose screens belong to the template. A kind spreads them into its own entries and changes words and icons
 * there; it keeps the ids, by which the template's screens lead to each other.
 */
export const booksEntries = menuEntries({
  dash: { icon: 'dashboard', label: 'Dashboard' },
  sale: {
    icon: 'sale',
    label: 'Nayi Sale',
    screen: async () => (await import('./counter/CounterScreen.tsx')).CounterTab,
  },
  quo: {
    icon: 'quotation',
    label: 'Quotations',
    screen: async () => (await import('./quotations/QuotationsScreen.tsx')).QuotationsScreen,
  },
  bills: {
    icon: 'sales_list',
    label: 'Sales / Bills',
    screen: async () => (await import('./bills/BillsScreen.tsx')).BillsScreen,
  },
  items: {
    icon: 'stocks',
    label: 'Stock / Items',
    screen: async () => (await import('./items/ItemsScreen.tsx')).ItemsScreen,
  },
  pur: {
    icon: 'purchase',
    label: 'Purchase',
    screen: async () => (await import('./purchases/PurchasesScreen.tsx')).PurchasesScreen,
  },
  cust: { icon: 'customers', label: 'Customers / Udhaar' },
  sup: {
    icon: 'suppliers',
    label: 'Suppliers',
    screen: async () => (await import('./parties/SuppliersScreen.tsx')).SuppliersScreen,
  },
  del: { icon: 'delivery', label: 'Delivery' },
  godam: {
    icon: 'warehouse',
    label: 'Godam',
    screen: async () => (await import('./stock/GodamScreen.tsx')).GodamScreen,
  },
  ret: {
    icon: 'return',
    label: 'Return',
    screen: async () => (await import('./returns/ReturnsScreen.tsx')).ReturnsScreen,
  },
  rep: { icon: 'reports', label: 'Reports' },
  set: { icon: 'settings', label: 'Settings' },
  demo: { icon: 'star', label: 'Demo data' },
})

/** The entry that fills an empty shop with the kind's example; `text` says what that is. */
export const demoEntry = (text: string, fill: (shop: ShopController) => Promise<unknown>): MenuEntry => ({
  ...booksEntries.demo,
  run: (shop) => addDemo(text, () => fill(shop)),
})
