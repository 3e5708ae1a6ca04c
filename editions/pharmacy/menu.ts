import { counterKeys } from '#editions/shopTemplate/counter/counterKeys.ts'
import { booksEntries, demoEntry } from '#editions/shopTemplate/menu.ts'
import { menuEntries, openEntry } from '#shell/menu/MenuEntry.ts'
import { pharmacyCalls } from './kind.ts'

const { dash, sale, pur, cust, ret, rep, set } = booksEntries

export const entries = menuEntries({
  dash: { ...dash, screen: async () => (await import('./home/PharmacyDashboard.tsx')).PharmacyDashboard },
  sale: { ...sale, screen: async () => (await import('./counter/CounterScreen.tsx')).CounterTab },
  bills: booksEntries.bills,
  meds: {
    icon: 'medicine_stock',
    label: 'Dawaiyan / Stock',
    screen: async () => (await import('./medicines/MedicinesScreen.tsx')).MedicinesScreen,
  },
  pur: { ...pur, screen: async () => (await import('./purchases/PurchaseForm.tsx')).PurchaseTab },
  exp: { icon: 'expiry', label: 'Expiry', screen: async () => (await import('./stock/ExpiryScreen.tsx')).ExpiryScreen },
  short: {
    icon: 'short_list',
    label: 'Short List',
    screen: async () => (await import('./stock/ShortListScreen.tsx')).ShortListScreen,
  },
  dist: {
    icon: 'distributor',
    label: 'Distributors',
    screen: async () => (await import('./parties/DistributorsScreen.tsx')).DistributorsScreen,
  },
  cust: { ...cust, screen: async () => (await import('./parties/CustomersScreen.tsx')).CustomersScreen },
  ret: { ...ret, label: 'Returns', screen: async () => (await import('./returns/ReturnsScreen.tsx')).ReturnsScreen },
  rep: { ...rep, screen: async () => (await import('./reports/PharmacyReportsScreen.tsx')).PharmacyReportsScreen },
  set: { ...set, screen: async () => (await import('./settings/PharmacySettingsScreen.tsx')).PharmacySettingsScreen },
  formula: {
    icon: 'formula',
    label: 'Formula se Search',
    screen: async () => (await import('./medicines/FormulaSearchScreen.tsx')).FormulaSearchScreen,
  },
  purchaseBills: {
    icon: 'purchase_list',
    label: 'Purchase Bills',
    switch: 'pur',
    screen: async () => (await import('./purchases/PurchaseBillsScreen.tsx')).PurchaseBillsScreen,
  },
  // Prescriptions are kept with their customers.
  parchi: { icon: 'prescription', label: 'Parchi', switch: 'cust', run: () => openEntry(cust) },
  demo: demoEntry('Shifa Medical Store ki misal: dawaiyan, distributors, customers aur bills ban jayen ge.', (shop) =>
    pharmacyCalls({ shop }).fillDemoShop(),
  ),
})

export const counterShortcuts = counterKeys('Medical store ka counter', {
  search: ['md.search', 'Dawai search'],
  party: ['md.cust', 'Customer'],
  formula: ['md.formula', 'Formula'],
  barcode: ['md.barcode', 'Barcode'],
  udhaar: ['md.udhaar', 'Udhaar'],
  disc: ['md.disc', 'Discount'],
  qty: ['md.qty', 'Tadaad'],
  unit: ['md.unit', 'Unit'],
  given: ['md.given', 'Cash diya'],
  hold: ['md.hold', 'Bill hold'],
  held: ['md.held', 'Ruke hue bills'],
  save: ['md.save', 'Save + Print'],
  wa: ['md.wa', 'WhatsApp'],
  clear: ['md.clear', 'Sab hatayein'],
})
