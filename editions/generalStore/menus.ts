/*
 * Arranges the shop's pages into tabs, dashboard tiles, side menu and drawer sections, and sets
 * the keyboard shortcuts. The feature folders define the entries; here they are joined into one
 * table and placed by key, so a page can appear in several spots. Where a spot needs another
 * label, icon or badge, the entry is spread into a new object, which leaves the shared one
 * unchanged. generalMenus spreads storeMenus, adds a section and replaces the shortcuts, so its
 * list has to name formShortcuts again.
 */
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import type { ShopMenus } from '#shell/menu/ShopMenus.ts'
import { shellEntries } from '#shell/menu/shellEntries.ts'
import { billEntries } from './bills/menu.ts'
import { checkoutShortcuts } from './checkout/menu.ts'
import { closingEntries } from './closing/menu.ts'
import { counterEntries, counterShortcuts } from './counter/menu.ts'
import { khataEntries } from './khata/menu.ts'
import { offerEntries } from './offers/menu.ts'
import { productEntries } from './products/menu.ts'
import { purchaseEntries } from './purchases/menu.ts'
import { reportEntries } from './reports/menu.ts'

/**
 * One flat table for the feature menus. Keys must be unique across them: on a clash the later
 * spread wins without a word, and the earlier page can no longer be reached through this table.
 * The menus below refer to entries by property, so a key that is removed or renamed in a feature
 * folder shows up as a type error here. Changing an entry in its own folder changes each place
 * that uses it as it is, while places that override a label keep their own wording, such as
 * 'Udhaar Yaad' for udhaarReminders.
 */
const entries = {
  ...shellEntries,
  ...counterEntries,
  ...billEntries,
  ...offerEntries,
  ...productEntries,
  ...purchaseEntries,
  ...khataEntries,
  ...closingEntries,
  ...reportEntries,
}

/** The menus of a shop that sells from a product list. Other kinds start from these and replace what differs. */
export const storeMenus = {
  entries,
  tabs: [entries.products, entries.counter, entries.reports, entries.settings],
  newSale: { ...entries.counter, label: 'Naya Bill' },
  secondAction: { ...entries.exchange, label: 'Bill wapsi' },
  dashboardPages: { stock: entries.products, khata: entries.customers, reports: entries.reports },
  tiles: {
    quickActions: [
      entries.counter,
      { ...entries.newPurchase, label: 'Purchase Bill' },
      entries.newProduct,
      { ...entries.exchange, label: 'Return' },
      { ...entries.dayClosing, label: 'Closing' },
      entries.reorder,
      entries.expiry,
      { ...entries.udhaarReminders, label: 'Udhaar Yaad' },
      entries.stockCount,
      { ...entries.bulkRates, label: 'Rate Badlein' },
      entries.parties,
      { ...entries.expenses, sub: 'new' },
      entries.ledger,
      entries.profitLoss,
    ],
    overview: [
      entries.salesList,
      entries.dueList,
      entries.purchases,
      entries.storeReports,
      entries.reports,
      entries.productImport,
    ],
    more: [
      entries.topSelling,
      entries.rentals,
      entries.barcodes,
      entries.printer,
      entries.wifiSync,
      entries.support,
      entries.cloudSync,
      entries.backup,
      entries.categories,
      entries.customers,
      entries.suppliers,
      entries.settings,
    ],
  },
  sideMenu: [
    entries.counter,
    entries.products,
    { ...entries.purchases, icon: 'purchase' },
    entries.stock,
    entries.customers,
    entries.suppliers,
    entries.expenses,
    entries.dayClosing,
    entries.reports,
    entries.settings,
  ],
  commonSection: {
    title: 'POS Management',
    rows: [
      { ...entries.profitLoss, label: 'Profit & Loss' },
      { ...entries.topSelling, isNew: true },
      { ...entries.stock, label: 'Stock Management' },
      { ...entries.rentals, label: 'Rental Booking', isNew: true },
      { ...entries.barcodes, label: 'Barcodes PDF Sheet', isNew: true },
      { ...entries.expenses, label: 'Expense Management' },
      { ...entries.categories, label: 'Product Categories' },
      { ...entries.customers, label: 'Customers Ledger (Udhaar)' },
      { ...entries.suppliers, label: 'Suppliers Ledger' },
      entries.stockIn,
      entries.purchaseReport,
      { ...entries.printer, label: 'Bluetooth Printer' },
    ],
  },
  shortcuts: [formShortcuts],
} satisfies ShopMenus

/** The general store adds its own part of the drawer, and the keys of the full counter. */
export const generalMenus: ShopMenus = {
  ...storeMenus,
  ownSection: {
    title: 'General Store',
    rows: [
      entries.newPurchase,
      entries.purchases,
      entries.purchaseReturn,
      { ...entries.exchange, label: 'Return / Exchange' },
      entries.dayClosing,
      entries.udhaarReminders,
      entries.reorder,
      entries.expiry,
      entries.stockCount,
      entries.bulkEdit,
      entries.bulkRates,
      { ...entries.productImport, label: 'Excel se Products' },
      entries.storeReports,
    ],
  },
  counterShortcuts,
  shortcuts: [counterShortcuts, checkoutShortcuts, formShortcuts],
}
