import type { Edition } from '#shell/Edition.ts'
import { walletMenus } from './menus.ts'
import { walletSearch } from './search.ts'

export const walletShop: Edition = {
  home: async () => (await import('./home/WalletHome.tsx')).WalletHome,
  menus: walletMenus,
  search: walletSearch,
  sampleReceipt: async (shop) => (await import('./slips/sampleTransfer.ts')).sampleTransfer(shop),
}
