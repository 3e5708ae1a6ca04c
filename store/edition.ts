import type { Edition } from '../shell/Edition.ts'
import { shellMenu } from '../shell/menu/shellMenu.ts'
import { closingMenu } from './closing/menu.ts'
import { counterMenu } from './counter/menu.ts'
import { khataMenu } from './khata/menu.ts'
import { productsMenu } from './products/menu.ts'

/** What every shop that sells from the product list has. Other kinds start from this and add their own. */
export const plainStore: Edition = {
  home: async () => (await import('./home/StoreHome.tsx')).PlainStoreHome,
  entries: [...shellMenu, ...counterMenu, ...productsMenu, ...khataMenu, ...closingMenu],
  records: {
    sale: async () => (await import('./bills/BillViewScreen.tsx')).BillViewScreen,
    product: async () => (await import('./products/ProductScreen.tsx')).ProductScreen,
    customer: async () => (await import('./khata/CustomerDetailScreen.tsx')).CustomerDetailScreen,
  },
}

export const generalStore: Edition = {
  ...plainStore,
  home: async () => (await import('./home/StoreHome.tsx')).GeneralStoreHome,
}
