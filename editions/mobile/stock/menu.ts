import { menuEntries } from '../../../shell/menu/MenuEntry.ts'

export const stockEntries = menuEntries({
  newPhone: { icon: 'purchase', label: 'Purchase' },
  usedPhone: { icon: 'buy_balance', label: 'Purana Phone', switch: 'used', isNew: true },
  imeiStock: { icon: 'stocks', label: 'IMEI Stock', switch: 'imei' },
  imeiSearch: { icon: 'imei_search', label: 'IMEI Search', switch: 'imei_search' },
  imeiCount: { icon: 'stocks', label: 'IMEI Ginti (stock check)', switch: 'count', isNew: true },
  imeiBlockList: { icon: 'return', label: 'Block List (chori IMEI)', switch: 'block', isNew: true },
  phonePurchase: { icon: 'purchase', label: 'Supplier se kai mobile (bill)', switch: 'bulk', isNew: true },
  phoneImport: { icon: 'product', label: 'Excel se Mobiles', switch: 'import', isNew: true },
})
