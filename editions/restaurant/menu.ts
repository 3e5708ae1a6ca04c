import { shortcutMenu } from '#kit/shortcuts/shortcuts.ts'
import { menuEntries } from '#shell/menu/MenuEntry.ts'

/** The sections of the workspace, in the order of the menu. The right of each is a key of `sectionVisibleFor`. */
export const sections = menuEntries({
  dash: {
    icon: 'dashboard',
    label: 'Dashboard',
    right: 'dash',
    screen: async () => (await import('./reports/RestaurantDashboard.tsx')).RestaurantDashboard,
  },
  pos: {
    icon: 'sale',
    label: 'POS / New Order',
    right: 'pos',
    screen: async () => (await import('./counter/NewOrderScreen.tsx')).NewOrderScreen,
  },
  billing: {
    icon: 'sales_list',
    label: 'Billing / Orders',
    right: 'billing',
    screen: async () => (await import('./bills/BillingListScreen.tsx')).BillingListScreen,
  },
  kds: {
    icon: 'kitchen',
    label: 'Kitchen Display',
    right: 'kds',
    screen: async () => (await import('./kitchen/KitchenDisplayScreen.tsx')).KitchenDisplayScreen,
  },
  qr: {
    icon: 'qr',
    label: 'Table Orders (QR)',
    right: 'qr',
    screen: async () => (await import('./qr/QrOrdersScreen.tsx')).QrOrdersScreen,
  },
  // The shell's own page of tiles has the id `menu`.
  dishes: {
    icon: 'food',
    label: 'Menu',
    switch: 'menu',
    right: 'menu',
    screen: async () => (await import('./dishes/MenuScreen.tsx')).MenuScreen,
  },
  tables: {
    icon: 'table',
    label: 'Tables & QR',
    right: 'tables',
    screen: async () => (await import('./tables/TablesScreen.tsx')).TablesScreen,
  },
  inventory: {
    icon: 'stocks',
    label: 'Inventory',
    right: 'inventory',
    screen: async () => (await import('./stock/InventoryScreen.tsx')).InventoryScreen,
  },
  purchasing: {
    icon: 'purchase',
    label: 'Purchasing',
    right: 'purchasing',
    screen: async () => (await import('./stock/PurchasesScreen.tsx')).PurchasesScreen,
  },
  expenses: {
    icon: 'expense',
    label: 'Expenses',
    right: 'expenses',
    screen: async () => (await import('./expenses/RestaurantExpensesScreen.tsx')).RestaurantExpensesScreen,
  },
  reports: {
    icon: 'reports',
    label: 'Reports',
    right: 'reports',
    screen: async () => (await import('./reports/ReportsScreen.tsx')).ReportsScreen,
  },
  users: {
    icon: 'staff',
    label: 'Users & Roles',
    right: 'users',
    screen: async () => (await import('./staff/UsersRolesScreen.tsx')).UsersRolesScreen,
  },
  riders: {
    icon: 'rider',
    label: 'Riders',
    right: 'riders',
    screen: async () => (await import('./riders/DeliveriesBoard.tsx')).DeliveriesBoard,
  },
  settings: {
    icon: 'settings',
    label: 'Settings',
    right: 'settings',
    screen: async () => (await import('./settings/RestaurantSettingsScreen.tsx')).RestaurantSettingsScreen,
  },
})

export const orderShortcuts = shortcutMenu('Restaurant order', 'POS / New Order', {
  'qd.search': ['Item search', 'F2'],
  'qd.custom': ['Custom item', 'F4'],
  'qd.table': ['Table chunein', 'F6'],
  'qd.kot': ['Send + KOT print', 'F8'],
  'qd.send': ['Send to Kitchen', 'F9'],
})
