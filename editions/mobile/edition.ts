import type { Edition } from '../../shell/Edition.ts'
import { plainStore } from '../../store/edition.ts'
import { mobileMenus } from './menus.ts'

export const mobileShop: Edition = {
  ...plainStore,
  unfinished: true,
  home: async () => (await import('./home/MobileHome.tsx')).MobileHome,
  menus: mobileMenus,
  sampleItems: [
    ['Charger 25W', 1, 1200],
    ['Glass Protector', 2, 250],
    ['Handsfree', 1, 650],
  ],
}
