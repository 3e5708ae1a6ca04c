import type { Edition } from '#shell/Edition.ts'
import { generalMenus, storeMenus } from './menus.ts'

/** What every shop that sells from the product list has. Other kinds start from this and add their own. */
export const plainStore: Edition = {
  home: async () => (await import('./home/StoreHome.tsx')).PlainStoreHome,
  menus: storeMenus,
  closingPage: async () => (await import('./closing/DayClosingScreen.tsx')).DayClosingScreen,
  records: {
    sale: async () => (await import('./bills/BillViewScreen.tsx')).BillViewScreen,
    product: async () => (await import('./products/ProductScreen.tsx')).ProductScreen,
    customer: async () => (await import('./khata/CustomerDetailScreen.tsx')).CustomerDetailScreen,
    supplier: async () => (await import('./suppliers/SupplierDetailScreen.tsx')).SupplierDetailScreen,
  },
}

export const generalStore: Edition = {
  ...plainStore,
  home: async () => (await import('./home/StoreHome.tsx')).GeneralStoreHome,
  menus: generalMenus,
}
