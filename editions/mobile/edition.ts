import { plainStore } from '#editions/generalStore/edition.ts'
import type { Edition } from '#shell/Edition.ts'
import { loadProfit, phoneCash } from './closing/mobileDay.ts'
import { mobileMenus } from './menus.ts'
import { buildShopRecordBlock } from './sale/shopCopy.ts'
import { mobileFeatures } from './settings/mobileSettings.ts'

export const mobileShop: Edition = {
  ...plainStore,
  home: async () => (await import('./home/MobileHome.tsx')).MobileHome,
  menus: mobileMenus,
  shopCopy: buildShopRecordBlock,
  loadCommission: loadProfit,
  ownCash: [phoneCash],
  closingPage: async () => (await import('./closing/MobileDayClosingScreen.tsx')).MobileDayClosingScreen,
  hidesUnitCost: (shop) => mobileFeatures(shop).privacy,
  sampleItems: [
    ['Charger 25W', 1, 1200],
    ['Glass Protector', 2, 250],
    ['Handsfree', 1, 650],
  ],
}
