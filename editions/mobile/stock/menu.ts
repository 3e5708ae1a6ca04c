import { menuEntries } from '#shell/menu/MenuEntry.ts'
import { mobileExtraFeaturesOn } from '../settings/mobileSettings.ts'

export const stockEntries = menuEntries({
  newPhone: {
    icon: 'purchase',
    label: 'Purchase',
    screen: async () => (await import('../intake/PhoneIntakeScreen.tsx')).PhoneIntakeScreen,
  },
  usedPhone: {
    icon: 'buy_balance',
    label: 'Purana Phone',
    switch: 'used',
    isNew: true,
    screen: async () => (await import('../intake/PhoneIntakeScreen.tsx')).UsedPhoneScreen,
  },
  imeiStock: {
    icon: 'stocks',
    label: 'IMEI Stock',
    switch: 'imei',
    screen: async () => (await import('./ImeiStockScreen.tsx')).ImeiStockScreen,
  },
  imeiSearch: {
    icon: 'imei_search',
    label: 'IMEI Search',
    switch: 'imei_search',
    screen: async () => (await import('./ImeiStockScreen.tsx')).ImeiSearchScreen,
  },
  imeiCount: {
    icon: 'stocks',
    label: 'IMEI Ginti (stock check)',
    switch: 'count',
    isNew: true,
    when: mobileExtraFeaturesOn,
    screen: async () => (await import('./ImeiCountScreen.tsx')).ImeiCountScreen,
  },
  imeiBlockList: {
    icon: 'return',
    label: 'Block List (chori IMEI)',
    switch: 'block',
    isNew: true,
    when: mobileExtraFeaturesOn,
    screen: async () => (await import('./BlockListScreen.tsx')).BlockListScreen,
  },
  phonePurchase: {
    icon: 'purchase',
    label: 'Supplier se kai mobile (bill)',
    switch: 'bulk',
    isNew: true,
    when: mobileExtraFeaturesOn,
    screen: async () => (await import('../intake/BulkImeiEntryScreen.tsx')).BulkImeiEntryScreen,
  },
  phoneImport: {
    icon: 'product',
    label: 'Excel se Mobiles',
    switch: 'import',
    isNew: true,
    when: mobileExtraFeaturesOn,
    screen: async () => (await import('../intake/MobilesImportScreen.tsx')).MobilesImportScreen,
  },
})
