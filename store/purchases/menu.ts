/*
 * Declares the purchase entries of the menu, keyed by name. Only the purchase report names a
 * screen to load; the others are plain data.
 */
import { menuEntries } from '../../shell/menu/MenuEntry.ts'

export const purchaseEntries = menuEntries({
  newPurchase: { icon: 'purchase', label: 'Purchase Bill (maal aaya)', switch: 'purchase', isNew: true },
  purchases: { icon: 'purchase_list', label: 'Purchase Bills', title: 'purchase_bills', switch: 'purchase_list' },
  purchaseReturn: { icon: 'return', label: 'Purchase Wapsi (maal wapas)', switch: 'purchase_return', isNew: true },
  stockIn: { icon: 'purchase', label: 'Add Purchasing (Stock In)', switch: 'purchase_in' },
  purchaseReport: {
    icon: 'purchase_list',
    label: 'Purchase Report',
    switch: 'purchase_rep',
    // This screen lives with the reports, and is imported when the entry asks for it.
    screen: async () => (await import('../reports/StockMovesScreen.tsx')).PurchaseReportScreen,
  },
})
