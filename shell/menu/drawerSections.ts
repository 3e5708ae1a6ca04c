/*
 * Holds the drawer's contents as constant data: a section for each of four modules, and one of
 * store tools that belongs to no single module. A section is looked up by the module's name, and
 * its rows stand in array order under its title. The lookup gives undefined for a module without a
 * section here, such as 'computer', so a caller must allow for that. The store section is kept
 * apart because its switches take the name of the account's kind: its stock row has the switch
 * 'garments.stock' in a garments account and 'general.stock' in a general one.
 */
import type { MenuPlace } from './homeTiles.ts'

/** A row of the drawer. The server switches it off, or gives it another name, by `<module>.<key>`. */
interface DrawerRow extends MenuPlace {
  /**
   * The id leads to the entry while the key only names the switch, and the two often differ: the
   * row with the id repairJobs has the switch 'mobile.repair'. A key may recur in other modules,
   * because the module's name stands before it: 'closing' belongs to walletClosing under easypaisa
   * and to mobileClosing under mobile. Within one module it must be unique, or one switch would
   * act on two rows. Renaming a key cuts the row off from the switch that the server sends.
   */
  key: string
}

/**
 * A heading with its rows. A section whose rows are all switched off leaves the drawer together
 * with its heading, so the server can remove a whole module's section by switching off row after
 * row, and no separate switch for the section is needed here.
 */
export interface DrawerSection {
  /**
   * Stands as it is for the account's own kind. For a module that the server adds, the drawer puts
   * ' (add-on)' behind it, so a general account with the mobile module reads 'Mobile Shop
   * (add-on)'.
   */
  title: string
  /**
   * Switched-off rows are filtered out without reordering the rest, so the place in this array
   * decides the place in the drawer. An id may recur in another section with other words: exchange
   * is 'Exchange / Return' for garments and 'Return / Exchange' for the general store, and printer
   * stands under easypaisa as well as in the store section.
   */
  rows: readonly DrawerRow[]
}

/**
 * Lets a row be marked with the bare word isNew, which is shorthand for isNew: true. Rows without
 * it leave the optional property undefined. Setting this to false would unmark all rows of the
 * file at once.
 */
const isNew = true

/** By module: an account has that of its own kind, and those that the server adds. */
export const moduleSections: Readonly<Record<string, DrawerSection>> = {
  easypaisa: {
    title: 'EasyPaisa / JazzCash',
    rows: [
      { key: 'tx_new', id: 'walletSale', icon: 'cash_in', label: 'Nayi Transaction' },
      { key: 'accounts', id: 'walletAccounts', icon: 'bank', label: 'Accounts / Banks' },
      { key: 'transfer', id: 'walletSelf', icon: 'transfer', label: 'Apna Transfer', isNew },
      { key: 'rates', id: 'walletCharges', icon: 'rates', label: 'Charges Table' },
      { key: 'closing', id: 'walletClosing', icon: 'closing', label: 'Daily Closing' },
      { key: 'profit', id: 'walletProfit', icon: 'profit', label: 'Munafa Report' },
      { key: 'reports', id: 'walletReports', icon: 'reports', label: 'Reports (PDF / Excel)', isNew },
      { key: 'ledger', id: 'walletLedger', icon: 'ledger', label: 'Ledger (account statement)', isNew },
      { key: 'customers', id: 'walletUdhaar', icon: 'due_list', label: 'Udhaar / Customers' },
      { key: 'wasooli', id: 'walletRecovery', icon: 'cash_in', label: 'Udhaar Wasooli' },
      { key: 'commission', id: 'walletCommission', icon: 'profit', label: 'Company Commission' },
      { key: 'expense', id: 'walletExpense', icon: 'expense', label: 'Kharcha (Expense)' },
      { key: 'printer', id: 'printer', icon: 'printer', label: 'Printer' },
    ],
  },
  mobile: {
    title: 'Mobile Shop',
    rows: [
      { key: 'sale', id: 'mobileSale', icon: 'phone', label: 'Mobile Sale (IMEI)' },
      { key: 'imei', id: 'imeiStock', icon: 'stocks', label: 'Mobiles (IMEI Stock)' },
      { key: 'imei_search', id: 'imeiSearch', icon: 'imei_search', label: 'IMEI Search' },
      { key: 'repair', id: 'repairJobs', icon: 'repair', label: 'Repair Jobs', isNew },
      { key: 'service', id: 'services', icon: 'service', label: 'Services (Windows / Software)', isNew },
      { key: 'warranty', id: 'warranty', icon: 'warranty', label: 'Warranty' },
      { key: 'load', id: 'mobileLoad', icon: 'sim', label: 'Load / SIM' },
      { key: 'used', id: 'usedPhone', icon: 'buy_balance', label: 'Purana Phone Khareedein', isNew },
      { key: 'qist', id: 'installments', icon: 'due_list', label: 'Qist (Installments)', isNew },
      { key: 'reports', id: 'mobileReports', icon: 'reports', label: 'Mobile Reports', isNew },
      { key: 'bulk', id: 'phonePurchase', icon: 'purchase', label: 'Supplier se kai mobile (bill)', isNew },
      { key: 'count', id: 'imeiCount', icon: 'stocks', label: 'IMEI Ginti (stock check)', isNew },
      { key: 'import', id: 'phoneImport', icon: 'product', label: 'Excel se Mobiles', isNew },
      { key: 'block', id: 'imeiBlockList', icon: 'return', label: 'Block List (chori IMEI)', isNew },
      { key: 'closing', id: 'mobileClosing', icon: 'closing', label: 'Din Band (galla)', isNew },
      { key: 'more_reports', id: 'moreMobileReports', icon: 'reports', label: 'Mazeed Reports', isNew },
      { key: 'settings', id: 'mobileSettings', icon: 'printer', label: 'Mobile Shop Settings', isNew },
    ],
  },
  garments: {
    title: 'Garments',
    rows: [
      { key: 'articles', id: 'articles', icon: 'shirt', label: 'Articles (Size / Color)' },
      { key: 'article_new', id: 'newArticle', icon: 'size', label: 'Naya Article' },
      { key: 'exchange', id: 'exchange', icon: 'return', label: 'Exchange / Return', isNew },
      { key: 'offers', id: 'offers', icon: 'discount', label: 'Sale / Offers' },
      { key: 'creditnotes', id: 'creditNotes', icon: 'wallet_green', label: 'Credit Notes / Voucher', isNew },
      { key: 'policy', id: 'returnPolicy', icon: 'closing', label: 'Return Policy' },
      { key: 'reports', id: 'garmentsReports', icon: 'reports', label: 'Garments Reports', isNew },
      { key: 'purchase', id: 'newPurchase', icon: 'purchase', label: 'Purchase Bill (maal aaya)', isNew },
      { key: 'purchase_list', id: 'purchases', icon: 'purchase_list', label: 'Purchase Bills / Wapsi', isNew },
      { key: 'closing', id: 'dayClosing', icon: 'closing', label: 'Daily Closing (galla)', isNew },
      { key: 'udhaar_remind', id: 'udhaarReminders', icon: 'due_list', label: 'Udhaar Reminder & Limit', isNew },
      { key: 'count', id: 'stockCount', icon: 'stocks', label: 'Stock Ginti', isNew },
      { key: 'import', id: 'articleImport', icon: 'product', label: 'Excel se Articles', isNew },
      { key: 'bulkrate', id: 'bulkRates', icon: 'rates', label: 'Rate Badlein (sab)', isNew },
      {
        key: 'store_reports',
        id: 'storeReports',
        icon: 'reports',
        label: 'Salesman / Supplier / Udhaar Reports',
        isNew,
      },
    ],
  },
  general: {
    title: 'General Store',
    rows: [
      { key: 'purchase', id: 'newPurchase', icon: 'purchase', label: 'Purchase Bill (maal aaya)', isNew },
      { key: 'purchase_list', id: 'purchases', icon: 'purchase_list', label: 'Purchase Bills' },
      { key: 'purchase_return', id: 'purchaseReturn', icon: 'return', label: 'Purchase Wapsi (maal wapas)', isNew },
      { key: 'exchange', id: 'exchange', icon: 'return', label: 'Return / Exchange', isNew },
      { key: 'closing', id: 'dayClosing', icon: 'closing', label: 'Daily Closing (galla)', isNew },
      { key: 'udhaar_remind', id: 'udhaarReminders', icon: 'due_list', label: 'Udhaar Reminder & Limit', isNew },
      { key: 'reorder', id: 'reorder', icon: 'suppliers', label: 'Mangwana hai', isNew },
      { key: 'expiry', id: 'expiry', icon: 'warranty', label: 'Expiry', isNew },
      { key: 'count', id: 'stockCount', icon: 'stocks', label: 'Stock Ginti', isNew },
      { key: 'bulkedit', id: 'bulkEdit', icon: 'product', label: 'Bulk Edit + Shelf Tag', isNew },
      { key: 'bulkrate', id: 'bulkRates', icon: 'rates', label: 'Rate Badlein (sab)' },
      { key: 'import', id: 'productImport', icon: 'product', label: 'Excel se Products' },
      { key: 'reports', id: 'storeReports', icon: 'reports', label: 'Store Reports', isNew },
    ],
  },
}

/** What every shop that sells goods has; its switches go by the account's own kind. */
export const storeSection: DrawerSection = {
  title: 'POS Management',
  rows: [
    { key: 'pl', id: 'profitLoss', icon: 'profit', label: 'Profit & Loss' },
    { key: 'top', id: 'topSelling', icon: 'top', label: 'Top Selling', isNew },
    { key: 'stock', id: 'stock', icon: 'stocks', label: 'Stock Management' },
    { key: 'rental', id: 'rentals', icon: 'rental', label: 'Rental Booking', isNew },
    { key: 'barcode', id: 'barcodes', icon: 'barcode', label: 'Barcodes PDF Sheet', isNew },
    { key: 'expense', id: 'expenses', icon: 'expense', label: 'Expense Management' },
    { key: 'categories', id: 'categories', icon: 'categories', label: 'Product Categories' },
    { key: 'customers', id: 'customers', icon: 'customers', label: 'Customers Ledger (Udhaar)' },
    { key: 'suppliers', id: 'suppliers', icon: 'suppliers', label: 'Suppliers Ledger' },
    { key: 'purchase_in', id: 'stockIn', icon: 'purchase', label: 'Add Purchasing (Stock In)' },
    { key: 'purchase_rep', id: 'purchaseReport', icon: 'purchase_list', label: 'Purchase Report' },
    { key: 'printer', id: 'printer', icon: 'printer', label: 'Bluetooth Printer' },
  ],
}
