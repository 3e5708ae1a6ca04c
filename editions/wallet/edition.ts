import type { Edition } from '../../shell/Edition.ts'
import { walletMenus } from './menus.ts'

export const walletShop: Edition = {
  unfinished: true,
  home: async () => (await import('./home/WalletHome.tsx')).WalletHome,
  menus: walletMenus,
  sampleReceipt: async (shop) => (await import('./slips/sampleTransfer.ts')).sampleTransfer(shop),
}
