/*
 * Decides which tiles the home shows for a business type, in three groups: quick actions, an
 * overview and further tools. homeTiles chooses among constant sets, which are built by place when
 * the module loads and share tiles that recur. The wallet kind has two sets, one for its home and
 * one for the desktop view's dashboard; the other kinds get the same set in both places. A tile
 * only names an entry, so whether it appears and what it opens are settled later by the menu.
 */
import type { BusinessType } from '../../core/kinds.ts'
import type { FeatureIconKey } from '../../kit/icons/IconKey.ts'
import type { EntryId } from './EntryId.ts'

/** An entry where it stands in a menu, with the words used there. */
export interface MenuPlace {
  /**
   * Ties the tile to its entry. The same id may stand in several places with different icons and
   * labels.
   */
  id: EntryId
  icon: FeatureIconKey
  /**
   * The wording for this place, used until the server names the entry otherwise: 'Repairing'
   * becomes 'Karigar' when the switch 'mobile.repair' carries that label.
   */
  label: string
  isNew?: boolean
}

/**
 * The order within each group is the order in which its tiles are offered.
 */
interface HomeTileSet {
  quickActions: readonly MenuPlace[]
  overview: readonly MenuPlace[]
  more: readonly MenuPlace[]
}

/**
 * Passed as the last argument of place, so that a call reads isNew and not a bare true.
 */
const isNew = true
/**
 * The parameter isNew hides the constant above inside this function. Left out, it is false, so a
 * tile made here has a definite value although MenuPlace allows none.
 */
const place = (id: EntryId, icon: FeatureIconKey, label: string, isNew = false): MenuPlace => ({
  id,
  icon,
  label,
  isNew,
})

/**
 * Tiles from here to settings are named because more than one group or set uses them with the same
 * icon and words.
 */
const sales = place('counter', 'sale', 'Sales')
const parties = place('parties', 'parties', 'Parties')
const expense = place('expenses', 'expense', 'Expense')
const ledger = place('ledger', 'ledger', 'Ledger')
const lossProfit = place('profitLoss', 'profit', 'Loss/Profit')
const salesList = place('salesList', 'sales_list', 'Sales List')
const dueList = place('dueList', 'due_list', 'Due List')
const reports = place('reports', 'reports', 'Reports')
const settings = place('settings', 'settings', 'Settings')
/**
 * Kept by name and not as a list, because the sets order them differently: printer comes first of
 * the five in moreTools and last in both wallet sets.
 */
const forEveryShop = {
  wifi: place('wifiSync', 'wifi', 'WiFi Sync'),
  support: place('support', 'phone', 'Help / Support'),
  cloud: place('cloudSync', 'cloud', 'Cloud Sync'),
  backup: place('backup', 'backup', 'Backup'),
  printer: place('printer', 'printer', 'Printer'),
}

/**
 * The third group of the store, mobile and garments sets alike, so a tile added here appears in
 * all three.
 */
const moreTools: readonly MenuPlace[] = [
  place('topSelling', 'top', 'Top Selling'),
  place('rentals', 'rental', 'Rental'),
  place('barcodes', 'barcode', 'Barcodes'),
  forEveryShop.printer,
  forEveryShop.wifi,
  forEveryShop.support,
  forEveryShop.cloud,
  forEveryShop.backup,
  place('categories', 'categories', 'Categories'),
  place('customers', 'customers', 'Customers'),
  place('suppliers', 'suppliers', 'Suppliers'),
  settings,
]

/**
 * Serves each kind without a set of its own, such as 'general', and so must suit more than one
 * kind of shop.
 */
const store: HomeTileSet = {
  quickActions: [
    sales,
    place('newPurchase', 'purchase', 'Purchase Bill', isNew),
    place('newProduct', 'product', 'Product'),
    place('exchange', 'return', 'Return', isNew),
    place('dayClosing', 'closing', 'Closing', isNew),
    place('reorder', 'suppliers', 'Mangwana hai', isNew),
    place('expiry', 'warranty', 'Expiry', isNew),
    place('udhaarReminders', 'due_list', 'Udhaar Yaad', isNew),
    place('stockCount', 'stocks', 'Stock Ginti', isNew),
    place('bulkRates', 'rates', 'Rate Badlein'),
    parties,
    expense,
    ledger,
    lossProfit,
  ],
  overview: [
    salesList,
    dueList,
    place('purchases', 'purchase_list', 'Purchase Bills'),
    place('storeReports', 'reports', 'Store Reports', isNew),
    reports,
    place('productImport', 'product', 'Excel Import'),
  ],
  more: moreTools,
}

/**
 * Starts with mobileSale where the other shops have the counter. repairJobs stands here twice, as
 * 'Repairing' among the quick actions and as 'Repair Jobs' in the overview, so an id is not unique
 * across the groups of a set.
 */
const mobile: HomeTileSet = {
  quickActions: [
    place('mobileSale', 'phone', 'Mobile Sale'),
    place('newPhone', 'purchase', 'Purchase'),
    place('usedPhone', 'buy_balance', 'Purana Phone', isNew),
    place('accessories', 'accessories', 'Accessories'),
    place('repairJobs', 'repair', 'Repairing'),
    place('services', 'service', 'Service', isNew),
    place('imeiSearch', 'imei_search', 'IMEI Search'),
    place('warranty', 'warranty', 'Warranty'),
    place('mobileLoad', 'sim', 'Load / SIM'),
    place('installments', 'due_list', 'Qist', isNew),
    parties,
    expense,
    lossProfit,
  ],
  overview: [
    salesList,
    dueList,
    place('purchases', 'purchase_list', 'Purchase List'),
    place('repairJobs', 'repair', 'Repair Jobs'),
    place('mobileReports', 'reports', 'Mobile Reports'),
    place('imeiStock', 'stocks', 'IMEI Stock'),
  ],
  more: moreTools,
}

const garments: HomeTileSet = {
  quickActions: [
    sales,
    place('newPurchase', 'purchase', 'Purchase'),
    place('articles', 'shirt', 'Articles'),
    place('newArticle', 'size', 'Naya Article'),
    place('exchange', 'return', 'Exchange', isNew),
    place('offers', 'discount', 'Sale / Offer', isNew),
    place('creditNotes', 'wallet_green', 'Credit Note', isNew),
    place('priceTags', 'barcode', 'Price Tags'),
    parties,
    expense,
    place('stock', 'stocks', 'Stocks'),
    ledger,
    lossProfit,
  ],
  overview: [
    salesList,
    dueList,
    place('purchases', 'purchase_list', 'Purchase List'),
    place('garmentsReports', 'reports', 'Garments Reports', isNew),
    place('returnPolicy', 'closing', 'Return Policy'),
    reports,
  ],
  more: moreTools,
}

/**
 * The wallet's home. Commission, customers and cash wait in the third group here, whereas the
 * dashboard set below brings them forward.
 */
const wallet: HomeTileSet = {
  quickActions: [
    place('walletSale', 'cash_in', 'Sale / Bhejna'),
    place('walletBuy', 'cash_out', 'Buy / Lena'),
    place('walletTransfer', 'transfer', 'Bank Transfer'),
    place('walletBill', 'bill', 'Bill Payment'),
    place('walletLoad', 'load', 'Mobile Load'),
    place('walletBalance', 'buy_balance', 'Balance Khareed'),
    place('walletAccounts', 'bank', 'Accounts'),
    place('walletSelf', 'transfer', 'Apna Transfer'),
    place('walletRecovery', 'cash_in', 'Udhaar Wasooli'),
    place('walletExpense', 'expense', 'Kharcha'),
    place('walletCharges', 'rates', 'Charges Table'),
  ],
  overview: [
    place('walletTransactions', 'sales_list', 'Transactions'),
    place('walletClosing', 'closing', 'Daily Closing'),
    place('walletUdhaar', 'due_list', 'Udhaar'),
    place('walletProfit', 'profit', 'Munafa Report'),
    place('walletReports', 'reports', 'Reports'),
    place('walletLedger', 'ledger', 'Ledger'),
  ],
  more: [
    forEveryShop.wifi,
    forEveryShop.support,
    forEveryShop.cloud,
    forEveryShop.backup,
    forEveryShop.printer,
    place('walletCommission', 'profit', 'Commission Entry'),
    place('walletCustomers', 'customers', 'Customers'),
    place('walletCash', 'sell_balance', 'Cash Jama/Nikala'),
    settings,
  ],
}

/**
 * Has the same entries as the wallet set except settings, which the desktop side menu carries, but
 * groups them differently: walletSelf moves to the overview, and cash and commission become quick
 * actions. Some icons and labels differ too, so a new wallet tool must be added to both sets.
 */
const walletDashboardTiles: HomeTileSet = {
  quickActions: [
    place('walletSale', 'ep_send', 'Sale / Bhejna'),
    place('walletBuy', 'ep_cashout', 'Buy / Lena'),
    place('walletTransfer', 'transfer', 'Bank Transfer'),
    place('walletBill', 'bill', 'Bill Payment'),
    place('walletLoad', 'load', 'Mobile Load'),
    place('walletBalance', 'buy_balance', 'Balance Lo'),
    place('walletAccounts', 'bank', 'Accounts'),
    place('walletCash', 'sell_balance', 'Cash Jama'),
    place('walletCommission', 'commission', 'Commission'),
    place('walletRecovery', 'recovery', 'Wasooli'),
    place('walletExpense', 'expense', 'Kharcha'),
    place('walletCharges', 'ep_charges', 'Charges'),
  ],
  overview: [
    place('walletTransactions', 'transactions', 'Transactions'),
    place('walletSelf', 'transfer', 'Apna Transfer'),
    place('walletClosing', 'closing', 'Daily Closing'),
    place('walletUdhaar', 'due_list', 'Udhaar'),
    place('walletProfit', 'profit', 'Munafa Report'),
    place('walletReports', 'reports', 'Reports'),
    place('walletLedger', 'ledger', 'Ledger'),
    place('walletCustomers', 'customers', 'Customers'),
  ],
  more: [forEveryShop.wifi, forEveryShop.support, forEveryShop.cloud, forEveryShop.backup, forEveryShop.printer],
}

const ownTiles: Partial<Record<BusinessType, HomeTileSet>> = { mobile, garments, easypaisa: wallet }

/** The tools of a kind as its home shows them, on the desktop view's dashboard too. */
export function homeTiles(kind: BusinessType, onDesktop = false): HomeTileSet {
  // Has to come before the lookup, which would find the wallet set under 'easypaisa' and return it
  // for the dashboard too.
  if (kind === 'easypaisa' && onDesktop) return walletDashboardTiles
  // For 'computer' there is no key in ownTiles, so the store set is the answer.
  return ownTiles[kind] ?? store
}
