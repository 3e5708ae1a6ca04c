import { defineData } from '#core/database/operations.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { chargesTables } from '#editions/shared/wallet/chargesTable.ts'
import { walletClosings } from '#editions/shared/wallet/walletClosing.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { walletAccounts } from './accounts/walletAccount.ts'
import { bringBackAccounts, walletOperations } from './book/operations.ts'

/** What the database worker gets from the wallet shop. */
export const walletData = defineData({
  name: 'wallet',
  operations: [walletOperations],
  families: [chargesTables, walletAccounts, walletClosings, walletTxs],
  afterPull: [bringBackAccounts],
})

export const walletCalls = (shop: ShopController) => shop.calls<typeof walletData>('wallet')
