/*
 * Declares the print shop's menu, the button for a new order and the shortcuts of the order
 * editor. Most entries lead to a screen whose module is imported when the entry asks for it; two
 * run an action instead. The button opens the same entry as the menu does, so both start an order
 * the same way.
 */
import type { PageAction } from '#kit/frame/Page.tsx'
import { shortcutMenu } from '#kit/shortcuts/shortcuts.ts'
import { menuEntries, openEntry } from '#shell/menu/MenuEntry.ts'
import { PrintKhata } from './khata/PrintKhata.ts'

/**
 * The keys serve as names elsewhere: "receive" refers to "pay" through its switch, and
 * newOrderAction uses "new". Rename them together.
 */
export const entries = menuEntries({
  dash: {
    icon: 'dashboard',
    label: 'Dashboard',
    // The import stays inside the function so that the page's code loads on demand. It also avoids
    // an import cycle at load time: JobsBoard, for one, imports newOrderAction from this module.
    screen: async () => (await import('./home/PrintDashboard.tsx')).PrintDashboard,
  },
  jobs: { icon: 'jobs', label: 'Jobs Board', screen: async () => (await import('./orders/JobsBoard.tsx')).JobsBoard },
  bills: {
    icon: 'sales_list',
    label: 'Bills',
    screen: async () => (await import('./bills/PrintBillsScreen.tsx')).PrintBillsScreen,
  },
  cust: {
    icon: 'customers',
    label: 'Customers',
    screen: async () => (await import('./khata/PrintCustomersScreen.tsx')).PrintCustomersScreen,
  },
  pay: {
    icon: 'payments',
    label: 'Payments',
    screen: async () => (await import('./payments/PrintPaymentsScreen.tsx')).PrintPaymentsScreen,
  },
  rates: {
    icon: 'rates',
    label: 'Rate List',
    screen: async () => (await import('./rates/PrintRateListScreen.tsx')).PrintRateListScreen,
  },
  stock: {
    icon: 'stocks',
    label: 'Material Stock',
    screen: async () => (await import('./materials/PrintStockScreen.tsx')).PrintStockScreen,
  },
  exp: {
    icon: 'expense',
    label: 'Kharcha',
    screen: async () => (await import('./expenses/PrintExpensesScreen.tsx')).PrintExpensesScreen,
  },
  calc: {
    icon: 'calculator',
    label: 'Calculator',
    screen: async () => (await import('./editor/SizeRateCalculator.tsx')).SizeRateCalculator,
  },
  rep: {
    icon: 'reports',
    label: 'Reports',
    screen: async () => (await import('./reports/PrintReportsScreen.tsx')).PrintReportsScreen,
  },
  staff: {
    icon: 'staff',
    label: 'Staff',
    screen: async () => (await import('./staff/PrintStaffScreen.tsx')).PrintStaffScreen,
  },
  set: {
    icon: 'settings',
    label: 'Settings',
    screen: async () => (await import('./settings/PrintSettingsScreen.tsx')).PrintSettingsScreen,
  },
  new: {
    icon: 'add',
    label: 'Naya Order',
    run: async () => (await import('./editor/PrintOrderEditor.tsx')).openNewOrder(),
  },
  receive: {
    icon: 'cash_in',
    label: 'Payment Lein',
    switch: 'pay',
    // Hooks can't be used here, as this is no component, so the khata is built from the shop that
    // is handed in. No customer is passed, unlike on an order's page, where the customer is known.
    run: async (shop) => (await import('./payments/takePayment.tsx')).takePayment(new PrintKhata(shop)),
  },
})

export const newOrderAction: PageAction = {
  label: 'Naya Order',
  icon: 'add',
  kind: 'primary',
  run: () => openEntry(entries.new),
}

/**
 * Each id stands with its label and its key.
 */
export const orderShortcuts = shortcutMenu('Order', 'Naya order aur order edit', {
  'xk.line': ['Line add', 'F2'],
  'xk.save': ['Order save', 'Ctrl+S'],
})
