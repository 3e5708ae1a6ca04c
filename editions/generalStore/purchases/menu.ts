import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const purchaseEntries = menuEntries({
  newPurchase: {
    icon: 'purchase',
    label: 'Purchase Bill (maal aaya)',
    switch: 'purchase',
    isNew: true,
    screen: async () => (await import('./PurchaseBillScreen.tsx')).PurchaseBillScreen,
  },
  purchases: {
    icon: 'purchase_list',
    label: 'Purchase Bills',
    title: 'purchase_bills',
    switch: 'purchase_list',
    screen: async () => (await import('./PurchaseBillsScreen.tsx')).PurchaseBillsScreen,
  },
  purchaseReturn: {
    icon: 'return',
    label: 'Purchase Wapsi (maal wapas)',
    switch: 'purchase_return',
    isNew: true,
    screen: async () => (await import('./PurchaseBillScreen.tsx')).PurchaseReturnScreen,
  },
  stockIn: {
    icon: 'purchase',
    label: 'Add Purchasing (Stock In)',
    switch: 'purchase_in',
    screen: async () => (await import('./PurchaseBillScreen.tsx')).PurchaseBillScreen,
  },
  purchaseReport: {
    icon: 'purchase_list',
    label: 'Purchase Report',
    switch: 'purchase_rep',
    screen: async () => (await import('../reports/StoreReportsScreen.tsx')).PurchaseReportScreen,
  },
})
