import type { Edition } from '../../shell/Edition.ts'
import { shellMenu } from '../../shell/menu/shellMenu.ts'

export const walletShop: Edition = {
  unfinished: true,
  home: async () => (await import('./home/WalletHome.tsx')).WalletHome,
  entries: shellMenu,
  sampleReceipt: async (shop) => (await import('./slips/sampleTransfer.ts')).sampleTransfer(shop),
}
